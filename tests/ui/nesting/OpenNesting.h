/*
 * Opens the nesting page on a job of its own, so that a test can lay pieces on slabs and work with
 * the mouse. The constructor stores an edge style set and a job, waits for the page and gives the
 * layout its slabs. After it come addPiece for the pieces, then start, which works out and saves
 * the layout before a command runs on it. boxOf and at then tell where a piece lies in the window.
 */
#pragma once

#include "model/entities/EdgeStyleSetEntity.h"
#include "session/JobContext.h"
#include "session/LayoutCommand.h"
#include "session/LayoutContext.h"
#include "session/SessionContext.h"
#include "shapes/Page.h"
#include "ui/PageWindow.h"
#include "ui/nesting/NestingPageModel.h"
#include "ui/nesting/NestingSurface.h"

namespace vardel {

// A stored job on the nesting page. Its slabs are 300 by 150 centimetres, of which the outer two are not
// used.
class OpenNesting : public PageWindow
{
public:
    using Shape = LayoutEntity::Shape;

    explicit OpenNesting(int slabs = 2, QSize size = {1280, 800})
        : PageWindow("crud", true)
    {
        const QUuid styles = QUuid::createUuid();
        // The job below refers to this set by its id, so the set is stored first.
        company.insert(301, styles, {company.companyId}, EdgeStyleSetEntity::builtIn().attributes());
        shell.openJob(add("Kitchen", "A-104", styles).toString());
        open("NestingPage", size);
        page = ui().item("NestingPage")->property("page").value<NestingPageModel *>();
        // EXPECT, because gtest's ASSERT returns and cannot stand in a constructor.
        EXPECT_TRUE(QTest::qWaitFor([this] { return page->isOpen(); }));
        openedJob = page->session();
        canvas = qobject_cast<NestingSurface *>(ui().item("canvas"));
        ui().click("cancel"); // it asks what is to be nested on the empty layout
        EXPECT_TRUE(ui().waitGone("cancel"));

        SlabProduct grey;
        grey.productUuid = "grey";
        grey.name = "Grey";
        grey.width = 300, grey.height = 150;
        grey.workMargin = Rect(2, 2, 2, 2);
        layout().addSlabProduct(grey);
        for (int i = 0; i < slabs; ++i)
            layout().addSlab(SlabElement::createSlabForProduct(grey));
    }

    LayoutEntity &layout() const { return page->layout()->entity; }
    // On a slab, counted from its corner, or on none (-1)
    Shape addPiece(int slab, float x, float y, float width, float height)
    {
        const auto shape = std::make_shared<SlabShapeElement>();
        // A piece of 100 by 50 at (10, 20) reaches to (110, 70), in both outlines alike.
        shape->finishedOutline = rectangle(x, y, x + width, y + height);
        shape->unfinishedOutline = rectangle(x, y, x + width, y + height);
        shape->completeShapeSetup(*page->session()->job->edgeStyleSet);
        if (slab < 0)
            layout().unassignedSlabShapes.push_back(shape);
        else
            layout().slabs[slab]->assignShapeToSlab(shape);
        return shape;
    }
    // Once slabs and pieces are there
    void start(const char *command)
    {
        // The command comes last, so that it begins on a layout that is worked out, saved and in
        // view.
        page->layout()->processLayoutChange(LayoutChange::CreateLayout);
        page->layout()->save(LayoutChange::CreateLayout);
        canvas->bestFit();
        session().commands.createCommand(command, true);
    }

    SessionContext &session() const { return *page->session(); }
    template <class Command = LayoutCommand> std::shared_ptr<Command> running() const
    {
        // Null when the running command is of another type.
        return std::dynamic_pointer_cast<Command>(page->running());
    }
    Rect boxOf(const Shape &shape) const { return page->scene()->boxOf(*shape); }
    // Holds for the present viewport only: ask again after zooming or moving. The result is
    // rounded to whole pixels.
    QPoint at(Point point) const { return canvas->mapToScene(canvas->viewport().toCanvas(point)).toPoint(); }
    QPoint at(const Shape &shape) const { return at(boxOf(shape).center()); }

    NestingPageModel *page = nullptr;
    NestingSurface *canvas = nullptr;
};

} // namespace vardel
