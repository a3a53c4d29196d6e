#pragma once

#include "commands/base/Openings.h"
#include "commands/base/PulledPiece.h"

#include <map>

namespace vardel {

// A page from which a piece is to be pulled off
struct SeamedPage {
    ElementList elements; // with the members of groups that hold stone
    std::vector<std::pair<ElementPtr, ElementList>> groups; // these, and their members
    const BuildContext &context;
    BuildOptions options;
    BuiltPage built;
    std::size_t piece;
    QSet<QUuid> seams; // that part it from all others
    Point way;
};

// One attempt at pulling the piece off.
class Separation
{
public:
    // Keeps most: openings as they were drawn, where they can stay, and together what hangs together at other
    // seams.
    Separation(const SeamedPage &page, bool keepsMost);

    // Null when the page cannot be built without what stays.
    std::optional<PulledPiece> result();

private:
    // What is left of a line of the page, or a new line, on the way round a piece
    struct Run {
        ElementPtr line; // null: a new one
        ElementPtr side; // as it was built
        Point from, to;

        bool goesOn(const ElementPtr &next, const Element &nextSide) const;
    };
    // A line of the page as a side of a piece
    struct Part {
        std::size_t piece;
        Segment place;
        int edgeStyle; // as it was built
    };

    bool canStay(const Opening &opening) const;
    ElementList partsBetweenStone(const Element &seam) const;
    void collectLines(const ElementList &elements, const ElementPtr &container);
    ElementPtr lineOf(const ElementPtr &side) const
    {
        return _lineOf.value(side->drawnAs);
    } // null: a new one
    std::vector<Run> runsOf(std::size_t piece) const;
    float reachBeside(const Run &run, const Run &other) const;
    Segment placeOf(const Run &run, const Run &before, const Run &after) const;
    std::vector<bool> findPiecesToClose() const;
    void addOutline(std::size_t piece);
    void shareLines();
    void dropCoveredLines();
    void dissolve(const Element &container);
    void addRest(const Element &container, ElementList taken, ElementList left);
    void regroup();
    void moveStray(const Element &line);
    bool leadsThroughOpening(const Element &seam) const;
    void trimSeam(const Element &seam);
    void moveContents();
    bool isLost(const Element &hole) const;
    bool holdsSide(const ElementList &lines) const; // of some piece
    bool isLeftInGap(const ElementPtr &element) const;

    const SeamedPage &_page;
    const BuildContext &_context;
    const Piece &_was; // the piece before
    const bool _keepsMost;
    QSet<QUuid> _chosen; // seams at which the page parts
    ElementList _seams; // their lines

    std::vector<Opening> _openings, _kept; // to become parts of outlines, and to stay as they are
    QSet<QUuid> _sidesOfOpenings;
    BuiltPage _built;
    std::size_t _piece = 0;
    ElementList _lines; // and arcs of the page, also in containers
    QHash<QUuid, ElementPtr> _lineOf, _containers; // by their identities: themselves, and in what they lie
    std::map<ElementPtr, std::vector<Part>> _parts;
    QSet<QUuid> _used; // lines that are sides of some piece
    std::vector<Polygon> _gaps; // left by openings that have become parts of outlines
    PulledPiece _result;
};

} // namespace vardel
