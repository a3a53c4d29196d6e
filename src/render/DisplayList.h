#pragma once

#include "core/Rect.h"

#include <QString>
#include <algorithm>
#include <iterator>
#include <vector>

namespace vardel {

// The look in which an element is drawn.
enum class DrawingStyle {
    Normal,
    Selected,
    Changed,
    Added,
    Highlighted,
    Issue,
    Error,
    Ghosted,
    Rollover,
    Emphasized,
    SelectedFromHighlights,
    Running, // being drawn, or just measured
    Differing, // from the other version of the page
    Plain, // one colour for all edge styles
    Guide, // what pieces line up with: the edge that moves, and the one that stays
    GuideAhead
};

// What one layer shows, in page centimetres: plain data that a worker paints while the drawing goes on
// changing.
struct DisplayList {
    struct Line {
        Point start, end;
        int edgeStyle = 0;
        DrawingStyle style = DrawingStyle::Normal;
    };
    struct Arc {
        Point center;
        float radius = 0, startAngle = 0, sweep = 0; // radians, counter-clockwise
        int edgeStyle = 0;
        DrawingStyle style = DrawingStyle::Normal;
    };
    enum class Mark {
        Reference,
        Snap,
        Captured, // a measured point of the page
        Capturing, // one of the running command, with its letter
        LastCaptured, // the newest
        Origin,
        Calibration,
        Break
    };
    struct Marker {
        Point at;
        Mark mark = Mark::Reference;
        DrawingStyle style = DrawingStyle::Normal;
        QString letter;
    };
    enum class Tag {
        Length, // on its edge, on the ground's colour
        RunningLength, // of what is being drawn or was just measured
        Note, // second text without a ground: angles, radii
        Radius, // the same for a circle, which it lies in or beside; `at` is the centre, `span` the width
        EdgeName, // beside its edge, on the edge's colour
        Text, // of the page: turned as it lies there, in the colour of its edge style
        Watermark // large and faint, over what is for reference
    };
    struct Label {
        Point at;
        QString text;
        float angle = 0; // radians of the line it belongs to; never upside down
        Tag tag = Tag::Length;
        float height = 0; // of the letters in page centimetres; 0: the same at every zoom
        // Labels that only help have the length of their line: they move or stay away where there is no room.
        float span = 0;
        Point aside = {}; // on the side of the line to which it may move
        int edgeStyle = 0;
        DrawingStyle style = DrawingStyle::Normal;
        float fromZoom = 0; // smaller ones show it not
        bool isRepeated = false; // above a layer that has it too: only where it lies on its line
    };
    struct Corner { // the angle between two lines
        Point at, end1, end2;
        QString text;
    };
    struct Fill {
        enum Kind {
            Stone,
            Cutout,
            Slab,
            TemplateSlab, // just as large as its piece
            SplashSlab, // with rows for backsplashes
            WorkArea,
            SplashRoom, // free in such a row
            Rollover,
            Marquee,
            VisualAid,
            Chosen, // pieces on slabs, above their stone
            Overlapping,
            OffSlab,
            Faulty,
            SeamedTop // whose pieces lie apart: one colour for all of them
        } kind
            = Stone;
        Points outline;
        int number = 0; // of the seamed top
    };
    struct Caption {
        enum Place { Above, Inside, Over } place = Above; // inside only where there is room
        Rect box;
        QString text;
        Fill::Kind slab = Fill::Slab; // a sign before the name tells the other kinds
    };

    struct Extent { // a size between two ticks
        enum Place {
            Beside, // an overall size, a little left of the way from start to end
            Pinned, // right between its ends
            Across // a round thing; the figure stays off the middle, where that of the other way passes
        };
        Point start, end;
        QString text;
        Place place = Beside;
        DrawingStyle style = DrawingStyle::Normal;
    };
    struct Angle { // pinned to the page: an arc with arrows at both ends
        Arc arc;
        QString text;
    };

    std::vector<Fill> fills; // drawn in this order
    std::vector<Line> lines;
    std::vector<Arc> arcs;
    std::vector<Marker> markers;
    std::vector<Label> labels;
    std::vector<Corner> corners;
    std::vector<Extent> extents;
    std::vector<Angle> angles;
    std::vector<Caption> captions;

    bool isEmpty() const
    {
        bool isEmpty = true;
        forEachKind([&](auto items) { isEmpty = isEmpty && (this->*items).empty(); });
        return isEmpty;
    }
    void append(const DisplayList &more)
    {
        forEachKind([&](auto items) {
            (this->*items).insert((this->*items).end(), (more.*items).begin(), (more.*items).end());
        });
    }
    void append(DisplayList &&more)
    {
        forEachKind([&](auto items) { std::ranges::move(more.*items, std::back_inserter(this->*items)); });
    }

private:
    template <class F> static void forEachKind(F f)
    {
        using List = DisplayList;
        f(&List::fills), f(&List::lines), f(&List::arcs), f(&List::markers), f(&List::labels);
        f(&List::corners), f(&List::extents), f(&List::angles), f(&List::captions);
    }
};

} // namespace vardel
