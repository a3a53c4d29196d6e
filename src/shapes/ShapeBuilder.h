#pragma once

#include "model/elements/SlabShapeElement.h"
#include "model/outline/ShapeBuilderException.h"
#include "shapes/Fix.h"

#include <stop_token>

namespace vardel {

class DrawingEntity;

// Which open ends of a page are reported.
enum class ContiguousBreakMode { DefaultOnly, NonDefaultOnly, AllElements };

struct BuildOptions {
    bool isTemplateLayout = false; // pieces are laid out as drawn, without sawing allowance
    ContiguousBreakMode contiguousBreaksToCheck = ContiguousBreakMode::AllElements;
    bool ignoreErrors = false; // leave out what cannot be built
    bool shouldLogErrors = true;
    bool removeElementsWithDefaultEdgeStyle = true; // else they form pieces after all others
    bool removeAnnotations = true, removeReferences = true;
    bool keepFinishedOutlinesForBacksplash = false;
    bool isCNCSawPage = false; // its seams are left as they are
};

// What a build needs to know beside the page.
struct BuildContext {
    const EdgeStyleSetEntity &styles;
    QUuid drawing = {};
    std::stop_token stop = {};
};

// What ended a build.
struct BuildError : ShapeProblem {
    QUuid drawing = {};
    QString drawingName = {};

    QString toString() const { return drawingName + ": " + error; }
};

// A place to mark on the page that keeps nothing from being built.
struct DisplayError {
    enum Type {
        ElementIsPoint,
        ContiguousBreak,
        OverlappingElements,
        OverlaidElements,
        UndershootingSeam,
        OvershootingSeam,
        UndershootingMiter,
        OvershootingMiter
    };
    Type type = ElementIsPoint;
    QString errorDescription = "Description needed";
    Points points = {};
    ElementList elements = {}; // that are there
};

struct BuildResult {
    std::vector<BuildError> errors; // one at most
    std::vector<Fix> fixes;
    std::vector<std::shared_ptr<SlabShapeElement>> shapes;
    std::vector<ElementList>
        sources; // for each shape the elements that it was made of, with the page's identities
    std::vector<DisplayError> errorsToDisplay;
};

class BuildCancelled : public std::exception
{
public:
    const char *what() const noexcept override { return "Cancelled"; }
};

// Turns the loose lines, arcs, cutouts and seams of a page into closed pieces of stone. The page is not
// changed. Throws BuildCancelled when it is asked to stop; every other failure is an error of the result.
BuildResult buildShapes(const ElementList &page, const BuildOptions &options, const BuildContext &context);

// The pieces of a drawing, none of a drawing for reference.
BuildResult buildShapesFromDrawing(
    const DrawingEntity &drawing, const EdgeStyleSetEntity &styles, BuildOptions options = {},
    std::stop_token stop = {});

// As much as can be built of any drawing; never throws.
BuildResult buildShapesForDrawingAdornments(
    const DrawingEntity &drawing, const EdgeStyleSetEntity &styles,
    bool removeElementsWithDefaultEdgeStyle = true, std::stop_token stop = {});

} // namespace vardel
