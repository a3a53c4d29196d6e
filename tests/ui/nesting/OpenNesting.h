#pragma once

#include "session/DrawingContext.h"
#include "session/JobContext.h"
#include "session/LayoutContext.h"
#include "session/SessionContext.h"
#include "shapes/Page.h"
#include "shapes/SlabBuilder.h"
#include "ui/PageWindow.h"
#include "ui/nesting/NestingPageModel.h"

namespace vardel {

// A stored job on the nesting page.
class OpenNesting : public PageWindow
{
public:
    explicit OpenNesting(QSize size = {1600, 1000})
    {
        const QUuid styles = QUuid::createUuid();
        company.insert(301, styles, {company.companyId}, EdgeStyleSetEntity::builtIn().attributes());
        shell.openJob(add("Miller kitchen", "A-104", styles).toString());
        open("NestingPage", size);
        page = ui().item("NestingPage")->property("page").value<NestingPageModel *>();
        EXPECT_TRUE(QTest::qWaitFor([this] { return page->isOpen(); }));
        openedJob = page->session();
    }

    JobContext &job() { return *page->session()->job; }
    LayoutContext &layout() { return *page->layout(); }

    // Makes a page of each drawing and lays their pieces on grey slabs of 320 x 160.
    void nest(const std::vector<std::pair<QString, ElementList>> &drawings)
    {
        SlabProduct grey;
        grey.productUuid = "grey";
        grey.name = grey.description = "Grey";
        grey.material = "Quartz";
        grey.thickness = "3 cm";
        grey.width = 320, grey.height = 160;
        grey.workMargin = {2.54f, 2.54f, 2.54f, 2.54f};
        layout().entity.addSlabProduct(grey);
        SlabShapes shapes;
        std::vector<DrawingEntity> pages;
        for (const auto &[name, elements] : drawings) {
            DrawingEntity drawing;
            drawing.name = name;
            drawing.elements = elements;
            drawing.finalizeForRendering();
            const auto added = job().addDrawing(std::move(drawing), true);
            const BuildResult built = buildShapesFromDrawing(added->entity, *job().edgeStyleSet, {});
            shapes.insert(shapes.end(), built.shapes.begin(), built.shapes.end());
            pages.push_back(added->entity);
        }
        (void)layoutShapesOnSlab(layout().entity, grey, shapes, {pages, *job().edgeStyleSet});
        for (const auto &slab : layout().entity.slabs)
            slab->completeShapeSetup(*job().edgeStyleSet);
        layout().processLayoutChange(LayoutChange::CreateLayout);
        layout().updateValidation();
        layout().save(LayoutChange::CreateLayout);
        layout().updateThumbnail();
    }

    NestingPageModel *page = nullptr;
};

} // namespace vardel
