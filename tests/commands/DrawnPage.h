/*
 * Gives tests an open job with a blank page, and short calls to draw on it and to drive commands.
 * A test puts elements on the page with draw, drawPiece or write, begins a command with start and
 * feeds it points with tap. Then it reads the elements left, the texts of the preview or the
 * popups, which all come from the one OpenJob.
 */
#pragma once

#include "core/Units.h"
#include "model/elements/DropInElement.h"
#include "model/elements/LineElement.h"
#include "model/elements/Lists.h"
#include "model/elements/TextElement.h"
#include "model/entities/EdgeStyleSetEntity.h"
#include "render/DisplayList.h"
#include "session/OpenJob.h"

#include <QTest>

namespace vardel {

// A page with pieces on it, and a user who taps and waits.
class DrawnPage : public testing::Test
{
protected:
    DrawnPage()
    {
        open.job().edgeStyleSet = std::make_shared<EdgeStyleSetEntity>(EdgeStyleSetEntity::builtIn());
        open.job().showDrawing(open.job().createBlankDrawing());
    }
    DrawingContext &page() const { return open.page(); }
    DesignCommand &command() const { return *open.session->commands.current(); }
    // Uses the result of the search at once, so the name must be in the built-in set.
    int style(const char *name) const { return open.job().edgeStyleSet->findByName(name)->styleId; }

    template <class T> std::shared_ptr<T> add(std::shared_ptr<T> element)
    {
        // The element is finalized before the page takes it, and the change is reported last, when
        // the page is finalized too.
        element->finalizeGeometry();
        page().entity.addElement(element);
        page().entity.finalizeForRendering();
        page().geometryChanged();
        return element;
    }
    ElementPtr draw(Point start, Point end, const char *edgeStyle = "Eased And Polished")
    {
        const auto line = std::make_shared<LineElement>(start, end);
        line->edgeStyle = style(edgeStyle);
        return add(line);
    }
    ElementList drawPiece(std::initializer_list<Point> corners)
    {
        ElementList lines;
        // The last corner is joined to the first: corners a, b, c give the lines a-b, b-c and c-a.
        for (auto corner = corners.begin(); corner != corners.end(); ++corner)
            lines.push_back(draw(*corner, corner + 1 == corners.end() ? *corners.begin() : corner[1]));
        return lines;
    }
    std::shared_ptr<TextElement> write(const char *text, Point start, float fontSize = 2)
    {
        const auto label = std::make_shared<TextElement>();
        label->setStart(start);
        label->text = text;
        label->setTextFontSize(fontSize);
        label->setWidthHeight(4, 2);
        return add(label);
    }

    void start(const char *type, const QVariantMap &settings = {})
    {
        open.start(type);
        // The reset needs a running command, hence the start before it. The second start begins
        // anew after the reset, and only then come the settings of the test.
        command().resetSettingsToDefaults();
        open.start(type);
        for (auto it = settings.begin(); it != settings.end(); ++it)
            command().setSetting(it.key(), it.value());
    }
    void tap(std::initializer_list<Point> points)
    {
        for (const Point point : points) {
            // When the wait fails, ASSERT returns from tap only, and the calling test goes on.
            ASSERT_TRUE(QTest::qWaitFor([this] { return page().isAdorned(); }));
            command().onPagePointClicked(point);
        }
    }

    ElementList live(ElementType type) const
    {
        ElementList elements;
        for (const ElementPtr &element : page().entity.elements)
            if (!element->isDeleted && element->type() == type)
                elements.push_back(element);
        return elements;
    }
    QStringList shownTexts() const // by the preview of the running command
    {
        DisplayList list;
        command().preview(list);
        QStringList texts;
        for (const DisplayList::Label &label : list.labels)
            texts << label.text;
        return texts;
    }
    QString length(float centimeters) const { return open.session->units().formatWithUnit(centimeters); }
    // Empties the popups while reading them, so a second call tells only of those that came since
    // the first.
    bool isRefused() { return !std::exchange(open.designer.popups, {}).isEmpty(); }
    bool undo() { return page().undoRedo.undo(); }
    bool redo() { return page().undoRedo.redo(); }

    OpenJob open;
};

} // namespace vardel
