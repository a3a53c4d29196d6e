#pragma once

#include "render/PaperRoom.h"
#include "render/PaperText.h"

namespace vardel {

// The length of a side between two points of the paper
struct PaperLength {
    QLineF side;
    QPointF outward; // of length 1: where it stands beside its side; null: on the line
    QString text;
    double position = 0.5; // of its number between the ends, as wanted
    bool isAskedFor = false; // by the user: told however short it is
    QSizeF size = {}; // of the number; found out
};

struct PlacedLength {
    std::vector<QLineF> rules; // from end to end, and a tick at either
    PaperText font;
    QString text;
    QPointF center;
    QSizeF digits;
    double angle = 0;
};

// The one rule for lengths on all paper: each stands beside its side, outside, or further out, but never
// behind another edge. Only those of a cut-out stand inside it. Where nothing is free, one of two equal sides
// is enough, others stand inside their piece, and then numbers cover lines of other lengths, then edges, but
// never another text. What has no place even so is left out.
std::vector<PlacedLength> placeLengths(
    std::vector<PaperLength> lengths, const PaperText &font, PaperRoom &room);

// Of a text along the direction, readable from below or from the right
double readableAngle(QPointF direction);

// What the length of an upright side needs beside it, where it may stand level
double roomBeside(const PaperText &font, const QString &length);

} // namespace vardel
