/*
 * Turns one page of an export job into a DXF text. The constructor of PageWriter sets the offset
 * and prepares the layers; write() then walks the tree of elements, hands the shapes to the
 * DxfWriter and has it finish the text. A layer is found by the id of an edge style and made when
 * that id is first met. The names of edge styles left out are gathered on the way, so that list is
 * complete only after write().
 */
#include "exchange/dxf/PageDxf.h"

#include "adornments/Adornments.h"
#include "core/TextOf.h"
#include "exchange/ExportJob.h"
#include "exchange/dxf/DxfLayers.h"
#include "exchange/dxf/DxfWriter.h"
#include "model/edges/EdgeStyleLabel.h"
#include "model/elements/AnnotationAngleMeasurementElement.h"
#include "model/elements/ArcElement.h"
#include "model/elements/TextElement.h"

#include <QHash>

namespace vardel {

namespace {

QList<float> dashesOf(const EdgeStroke &stroke)
{
    // Dashes are positive and gaps negative, as DxfWriter::addLayer() writes them.
    static const QHash<QString, QList<float>> known{
        {"dot", {0.1f, -0.4f}},
        {"dot2", {0.1f, -0.2f}},
        {"dotx2", {0.1f, -0.8f}},
        {"dashed", {0.4f, -0.2f}},
        {"dashed2", {0.2f, -0.2f}},
        {"dashedx2", {0.8f, -0.4f}},
        {"dashdot", {0.4f, -0.2f, 0.1f, -0.2f}},
        {"dashdot2", {0.2f, -0.2f, 0.1f, -0.2f}},
        {"dashdotx2", {0.8f, -0.4f, 0.1f, -0.4f}},
        {"center", {0.8f, -0.2f, 0.2f, -0.2f}},
        {"center2", {0.8f, -0.2f, 0.2f, -0.2f}},
        {"centerx2", {1.6f, -0.4f, 0.4f, -0.4f}},
        {"divide", {0.4f, -0.2f, 0.1f, -0.2f, 0.1f, -0.2f}},
        {"divide2", {0.2f, -0.2f, 0.1f, -0.2f}},
        {"dividex2", {0.8f, -0.4f, 0.1f, -0.2f, 0.1f, -0.4f}},
        {"phantom", {1.2f, -0.4f, 0.4f, -0.4f, 0.4f, -0.4f}},
        {"phantom2", {0.6f, -0.2f, 0.2f, -0.2f, 0.2f, -0.2f}},
        {"phantomx2", {2.4f, -0.8f, 0.8f, -0.8f, 0.8f, -0.8f}}};
    // An unknown name gives an empty list, and so a line type without dashes.
    return stroke.style == "custom" || stroke.style == "pattern" ? stroke.pattern : known.value(stroke.style);
}

// Whether the page was drawn from its axes on. Else it is moved there.
bool touchesAxes(const ElementList &elements)
{
    return std::ranges::any_of(elements, [](const ElementPtr &element) {
        if (element->isDeleted)
            return false;
        switch (element->type()) {
        case ElementType::Line:
        case ElementType::Arc:
            return element->start().hasZeroZero() || element->mid().hasZeroZero()
                || element->end().hasZeroZero();
        case ElementType::Ellipse:
        case ElementType::ReferencePoint:
            return element->origin().hasZeroZero();
        case ElementType::DropIn:
            // What lies in a drop-in counts like the page's own elements. Texts and dimensions
            // fall to the default and don't count.
            return touchesAxes(*element->elements());
        default:
            return false;
        }
    });
}

class PageWriter
{
public:
    PageWriter(const ExportJob &job, const DrawingEntity &page)
        : _job(job)
        , _writer(job.options.units)
    {
        // Has to be set before any shape is written, as points are converted at once. A box with
        // left 12 and top 30 brings the point (12, 30) to zero.
        if (!touchesAxes(page.elements))
            _writer.offset = {-page.boundingBox().left, -page.boundingBox().top};
        const std::vector<int> used = page.getAllElementEdgeStyles();
        // Going through the styles rather than the elements puts the layers in the order of the
        // styles.
        for (const EdgeStyle &style : job.styles->styles()) {
            if (std::ranges::find(used, style.styleId) != used.end())
                layerOf(style.styleId);
        }
        const std::pair<const char *, int> fixed[] = {
            {dxfLayers::kConstruction, 6},   {dxfLayers::kDimensions, 0}, {dxfLayers::kText, 0},
            {dxfLayers::kUnknown, 6},        {"adornment_diagram", 6},    {"adornment_reference", 6},
            {"adornment_angles", 0},         {"adornment_dimensions", 0}, {"adornment_radius", 0},
            {"adornment_area", 0},           {"adornment_linear", 0},     {"adornment_slablayoutborder", 0},
            {dxfLayers::kEdgeStyleLabels, 0}};
        // These come after the layers of the styles. The first layer of a name counts, so a style
        // whose layer has one of these names keeps its color.
        for (const auto &[name, color] : fixed)
            _writer.addLayer(name, color);
    }

    QByteArray write(const DrawingEntity &page)
    {
        add(page.elements);
        if (_job.options.shown.edgeStyleLabels) {
            for (const auto &label : _job.adornmentsOf(page, true).allEdgeStyleLabels()) {
                if (label->isValid())
                    _writer.addText(
                        label->text, label->start, 5, label->angle, dxfLayers::kEdgeStyleLabels,
                        DxfWriter::Anchor::Center);
            }
        }
        // Each hidden edge has added an entry, so a style can be there many times.
        hidden.removeDuplicates();
        return _writer.finish();
    }

    QStringList hidden; // edges that the user has hidden on the screen

private:
    QString layerOf(int edgeStyle)
    {
        // The fallback is stored first and stays if no style is found, so an id is looked up only
        // once.
        const auto [name, isNew] = _layers.try_emplace(edgeStyle, dxfLayers::kUnknown);
        const EdgeStyle *style = isNew ? _job.styles->getEdgeStyle(edgeStyle) : nullptr;
        if (style) {
            name->second = layerNameOf(*style);
            const EdgeStroke &stroke = style->rendering.stroke;
            // The mask keeps the color within 0 to 255: 263 would become 7.
            _writer.addLayer(
                name->second, style->export_.dxfColorIndex & 0xff, stroke.style, dashesOf(stroke));
        }
        return name->second;
    }

    void add(const ElementList &elements)
    {
        for (const ElementPtr &element : elements)
            if (!element->isDeleted && element->isValid())
                add(*element);
    }

    // Also notes the style of an edge that is left out, so it is to be asked only about edges that
    // would otherwise be written. An id without a style is left out without a note.
    bool isShowing(const Element &edge)
    {
        if (_job.options.shown.isEdgeStyleShowing(edge.edgeStyle))
            return true;
        const EdgeStyle *style = _job.styles->getEdgeStyle(edge.edgeStyle);
        if (style && !style->is(kReference)) // somebody may cut by this file
            hidden << textOf("Export_HiddenEdges").arg(style->name);
        return false;
    }

    // Expects an element that is valid and not deleted; the overload for lists sorts out the
    // others.
    void add(const Element &element)
    {
        const ElementList *children = element.elements();
        switch (element.type()) {
        case ElementType::Line:
            if (isShowing(element))
                _writer.addLine(element.start(), element.end(), layerOf(element.edgeStyle));
            break;
        case ElementType::Arc:
            if (isShowing(element))
                _writer.addArc(*as<ArcElement>(&element), layerOf(element.edgeStyle));
            break;
        case ElementType::Ellipse: // shown or hidden as a whole
            // The style of the first part decides. The parts then go through the cases for lines
            // and arcs, which choose their layers.
            if (!children->empty() && isShowing(*children->front()))
                add(*children);
            break;
        case ElementType::Text: {
            // Texts, like reference points and measurements, are written without asking
            // isShowing().
            const auto &text = *as<TextElement>(&element);
            _writer.addText(
                text.text, text.start(), text.textFontSize(), text.angle, layerOf(text.edgeStyle),
                DxfWriter::Anchor::Top);
            break;
        }
        case ElementType::ReferencePoint:
            _writer.addPoint(element.origin(), layerOf(element.edgeStyle));
            break;
        case ElementType::AnnotationLineMeasurement:
            // The text is formatted here in the job's units, while the points go over unconverted,
            // since the writer scales them itself.
            _writer.addLengthDimension(
                element.start(), element.end(),
                _job.options.units.formatWithUnit(float(element.start().distance(element.end()))),
                dxfLayers::kDimensions);
            break;
        case ElementType::AnnotationAngleMeasurement: {
            const float sweep = as<AnnotationAngleMeasurementElement>(&element)->sweep();
            _writer.addAngleDimension(
                element, sweep, _job.options.units.formatAngle(sweep), dxfLayers::kDimensions);
            break;
        }
        // Containers such as drop-ins are opened; an element without children is passed over.
        default:
            if (children)
                add(*children);
        }
    }

    // Kept by reference, so the job has to outlive this object.
    const ExportJob &_job;
    DxfWriter _writer;
    std::unordered_map<int, QString> _layers;
};

} // namespace

ExportedFile pageDxf(const ExportJob &job, std::size_t page)
{
    const DrawingEntity &drawing = job.pages.at(page);
    PageWriter writer(job, drawing);
    // Has to run before the list of hidden edges is read for the result.
    QByteArray content = writer.write(drawing);
    return {std::move(content), writer.hidden};
}

} // namespace vardel
