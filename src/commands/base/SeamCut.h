#pragma once

#include "commands/base/OpeningCut.h"
#include "model/entities/DrawingEntity.h"
#include "model/entities/EdgeStyleSetEntity.h"

#include <QSet>

namespace vardel {

// A page cut apart at some of its seams, worked out on copies. They carry the identities of the page's
// elements; what a cut has made has none there.
class SeamCut
{
public:
    SeamCut() = default;
    SeamCut(const ElementList &page, const EdgeStyleSetEntity &styles, const ElementList &seams);

    // The closed piece that the first seam bounds, from that seam on; empty when there is none.
    const ElementList &piece() const { return _piece; }
    const ElementList &elements() const { return _elements; }
    // What lies in the piece without being its outline: sinks, cut-outs, texts, and lengths measured along
    // it. Loose lines that hang together lie in it as a whole or not at all.
    QSet<QUuid> contents(const ElementList &page) const;
    const OpeningCut::Halves &halves() const { return _halves; } // of openings across the seams
    bool partsEndsOf(const Element &length) const { return reachOf(length).piece && reachOf(length).rest; }
    bool isShortened(const Element &element) const { return _shortened.contains(element.uuid); }
    bool isPartOfSeam(const Element &element) const { return _partsOfSeams.contains(element.uuid); }
    bool isReplaced(const Element &element) const { return _replaced.contains(element.uuid); }
    // Made of the side of a top that was drawn as a whole outline: what lies beside it has its own.
    bool isOwnSeam(const Element &element) const { return _ownSeams.contains(element.uuid); }
    // Whether the seam is an edge for what lies on its other side, too.
    bool dividesOutline(const Element &seam) const;

private:
    struct Reach {
        bool piece = false, rest = false;
    };
    struct Outline {
        QSet<QUuid> sides;
        Polygon polygon;
        ElementList seams; // in place of its sides along the chosen ones
    };
    std::vector<Outline> takeCommonSides(std::size_t &taken);
    bool findPiece();
    void ungroupAtSeams(const ElementList &page);
    void dropPartsOutside(const ElementPtr &seam);
    ElementList outlineAround(const Element &seam) const;
    void cutAt(const Element &seam, ElementList &bounds);
    void cutEllipses(const ElementList &seams);
    void cutOpenings(const ElementList &page, const std::vector<OpeningCut> &besides);
    Reach reachOf(const Element &length) const; // on which stone it ends
    bool isWithin(const Element &element) const;
    bool isSeam(const Element &element) const;
    bool isBlocked(const Element &element) const;
    bool leadsRoundOpening() const;
    bool walkOn(Point at, Point target, int &attempts);

    const EdgeStyleSetEntity *_styles = nullptr;
    ElementList _elements, _bounds, _foreignSeams, _piece;
    ElementList _within; // the parts of a seam that lie in the stone, where it also leads past it
    QSet<QUuid> _shortened, _partsOfSeams, _replaced, _ownSeams;
    QSet<QUuid> _otherOutlines, _otherTops; // the sides of what was drawn as a whole, and along the seams
    bool _isNarrow = true; // the piece, wherever possible
    Polygon _polygon; // of the piece
    ElementList _seams; // that bound it, as lines and arcs
    OpeningCut::Halves _halves;
};

bool isSeam(const Element &element, const EdgeStyleSetEntity &styles);

} // namespace vardel
