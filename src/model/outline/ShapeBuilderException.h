#pragma once

#include "model/elements/Element.h"

#include <stdexcept>

namespace vardel {

enum class ShapeBuildStatus {
    ValueNotSet,
    Success,
    FilletElements,
    IncompleteShape,
    GapInOutline,
    GapInCompletedOutline,
    TooFewElements,
    MultipleGeometries,
    SeamContainsInvalidElement,
    SimpleSeamContainsArc,
    EuroSeamContainsWrongElements,
    MaxValue
};

// What keeps a page from becoming closed pieces of stone, and where.
struct ShapeProblem {
    QString error = {}; // key of the text that the user reads
    QString detailedError = {}; // for the log
    ShapeBuildStatus status = ShapeBuildStatus::ValueNotSet;
    ElementList elements = {}, badElements = {};
    Points locations = {};
    bool messageIsDismissable = true;
    int messageTimeout = 8; // seconds
};

class ShapeBuilderException : public std::runtime_error
{
public:
    explicit ShapeBuilderException(ShapeProblem problem)
        : std::runtime_error(problem.error.toStdString())
        , problem(std::move(problem))
    {
    }
    const ShapeProblem problem;
};

// The ends of lines and arcs, to be marked on the page.
Points buildPointListForErrorMessages(const ElementList &elements);

} // namespace vardel
