#pragma once

#include "commands/base/PieceAtSeams.h"

#include <QSet>

// What lies in a piece of stone without being one of its sides, and goes where it goes: texts and notes,
// lines for reference, openings, and lengths that were measured along it.
namespace vardel {

bool liesIn(const Polygon &piece, const Element &element);
// Loose lines that hang together lie in it as a whole or not at all.
QSet<QUuid> contentsOf(const Polygon &piece, const ElementList &elements);

enum class LengthOf { Piece, Others, Both };
// On whose stone the length ends. It may lie some way beside what it measures.
LengthOf ownerOf(
    const Element &length, const std::vector<Piece> &pieces, std::size_t piece, const ElementList &seams);

} // namespace vardel
