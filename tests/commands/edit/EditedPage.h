/*
 * Gives the edit command tests a job with the built-in edge styles and an empty drawing, together
 * with the steps to work on it. A test draws through the add methods, starts a command, clicks
 * through it and compares one text of rounded lengths. Drawing and clicking both end in a wait for
 * the session, so the next step meets a page at rest. Starting a command, undo and redo do not
 * wait, and a test that needs rest after them has to call for it.
 */
#pragma once

#include "core/ExpectPoint.h"
#include "core/TextOf.h"
#include "model/elements/DropInElement.h"
#include "model/elements/LineElement.h"
#include "model/entities/EdgeStyleSetEntity.h"
#include "session/OpenJob.h"

#include <QTest>

namespace vardel {

// A blank page on which one draws, taps and reads off lengths.
class EditedPage : public testing::Test
{
protected:
    EditedPage()
    {
        open.job().edgeStyleSet = std::make_shared<EdgeStyleSetEntity>(EdgeStyleSetEntity::builtIn());
        open.job().showDrawing(open.job().createBlankDrawing());
    }

    ElementPtr add(const ElementPtr &element, const char *style = "Eased And Polished")
    {
        // The name has to be in the built-in set, because the entry found is dereferenced at once.
        element->setEdgeStyle(open.job().edgeStyleSet->findByName(style)->styleId);
        element->finalizeGeometry();
        open.page().entity.addElement(element);
        settle();
        return element;
    }
    ElementPtr addLine(Point from, Point to) { return add(std::make_shared<LineElement>(from, to)); }
    void addRectangle() // 100 wide and 60 high
    {
        const Point corners[] = {{0, 0}, {100, 0}, {100, 60}, {0, 60}};
        for (int i = 0; i < 4; ++i)
            addLine(corners[i], corners[(i + 1) % 4]);
    }
    std::shared_ptr<DropInElement> addSink(const ElementList &members)
    {
        const auto sink = std::make_shared<DropInElement>();
        *sink->elements() = members;
        // The members have to be in the sink before this call. They reach the page only through
        // the sink, not as elements of their own.
        sink->finalizeDropInCreation();
        add(sink);
        return sink;
    }

    void settle() // until the page's edges are known and no worker is busy for a command
    {
        open.page().geometryChanged();
        wait();
    }
    void wait()
    {
        // A timeout is reported as a failure but does not end the test, so mismatches after it may
        // be mere consequences.
        EXPECT_TRUE(
            QTest::qWaitFor([this] { return !open.session->isBusy() && open.page().isAdorned(); }, 6000));
    }

    std::shared_ptr<DesignCommand> command() const { return open.session->commands.current(); }
    void start(const char *type, const char *setting = nullptr, float value = 0)
    {
        open.start(type);
        if (setting)
            command()->setSetting(setting, value);
    }
    void tap(std::initializer_list<Point> places)
    {
        for (const Point place : places) {
            command()->onPagePointClicked(place);
            wait();
        }
    }
    bool undo() { return open.page().undoRedo.undo(); }
    bool redo() { return open.page().undoRedo.redo(); }

    // Of all that is seen, also in sinks, the shortest first; what has no length by its kind.
    std::string lengths() const
    {
        std::vector<double> found;
        std::string others;
        const auto read = [&](const auto &self, const ElementList &elements) -> void {
            for (const ElementPtr &element : elements) {
                // Skipping a deleted sink skips its members too, whatever their own flags say.
                if (element->isDeleted)
                    continue;
                if (element->isLinear())
                    found.push_back(std::round(element->linearLength() * 100) / 100);
                else if (element->type() == ElementType::DropIn)
                    self(self, *element->elements());
                else
                    others += std::string(" ") + nameOf(element->type());
            }
        };
        read(read, open.page().entity.elements);
        std::ranges::sort(found);
        QStringList texts;
        for (const double length : found)
            texts << QString::number(length);
        return texts.join(' ').toStdString() + others;
    }
    // What the user was told since the last time.
    QString told()
    {
        const QStringList popups = std::exchange(open.designer.popups, {});
        // Cuts off everything up to the first colon and blank, so only the message itself is
        // compared with textOf.
        return popups.isEmpty() ? QString() : popups.join('|').section(": ", 1);
    }

    OpenJob open;
};

} // namespace vardel
