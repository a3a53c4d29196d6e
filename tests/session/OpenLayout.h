#pragma once

#include "session/LayoutContext.h"
#include "session/OpenJob.h"
#include "shapes/Page.h"

#include <QTest>

namespace vardel {

// An open job with the built-in edge styles, whose layout knows the stone "Grey", with slabs of 381 x 190.5.
class OpenLayout : public OpenJob
{
public:
    using Slab = LayoutEntity::Slab;
    using Shape = LayoutEntity::Shape;

    OpenLayout()
    {
        EXPECT_EQ(
            company.db.execute(
                "update entity set attributes = @Styles where id = @Id",
                {{"@Styles", EdgeStyleSetEntity::builtIn().attributes()}, {"@Id", company.stylesId}}),
            1);
        reopen();
        SlabProduct grey;
        grey.productUuid = "grey";
        grey.name = "Grey";
        grey.thickness = "2 cm";
        grey.width = 381, grey.height = 190.5;
        layout().entity.addSlabProduct(grey);
        designer.slabProduct = "grey";
    }

    LayoutContext &layout() const { return *job().layouts().active(); }
    std::vector<Slab> &slabs() const { return layout().entity.slabs; }
    std::shared_ptr<DrawingContext> addPage(const ElementList &elements) const
    {
        const auto page = job().createBlankDrawing();
        page->entity.elements = elements;
        page->entity.finalizeForRendering();
        page->save();
        return page;
    }

    // Lets a command of this type do its work, until pieces can be edited again.
    template <class Command> bool run()
    {
        session->commands.createCommand(Command::kRow.type, true);
        return QTest::qWaitFor([this] {
            const auto current = session->commands.current();
            return current && current->type() == "ShapeEditCommand";
        });
    }
    template <class Command> bool tap(const Slab &slab)
    {
        HitResult hit;
        hit.element = slab;
        designer.hits = {hit};
        session->commands.createCommand(Command::kRow.type, true)->onPagePointClicked({0, 0});
        const auto current = session->commands.current(); // none on an empty layout
        return current && current->type() == "ShapeEditCommand";
    }

    // The pieces on each slab by its number: "1: 3, 2: 0"
    std::string print() const
    {
        QStringList texts;
        for (const Slab &slab : slabs())
            if (!slab->isDeleted)
                texts << QString("%1: %2").arg(slab->slabSequence).arg(slab->shapes.size());
        return texts.join(", ").toStdString();
    }
};

} // namespace vardel
