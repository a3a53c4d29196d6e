/*
 * Stores one drop-in folder for the company and reads it back as an entity before a test begins.
 * Drop-ins that addDropIn creates therefore have a stored parent. The store and the screen belong
 * to the same open page: shown reads the text of an item there, and confirm waits for the wanted
 * label before it clicks.
 */
#pragma once

#include "model/elements/DropInElement.h"
#include "model/elements/LineElement.h"
#include "model/entities/DropinEntity.h"
#include "storage/Dropins.h"
#include "ui/templating/OpenPage.h"

namespace vardel {

// A templating page of a company that keeps drop-ins in one folder
class DropInLibrary : public testing::Test
{
protected:
    DropInLibrary()
    {
        const QUuid id = QUuid::createUuid();
        open.company.insert(1003, id, {open.company.companyId}, R"({"name":"Library"})");
        library = dropinFolders::queryRoot(
                      open.company.store, open.company.companyId, {EntityType::ContainerDropins})
                      ->front();
        library.name = "Library";
        EXPECT_TRUE(dropinFolders::update(open.company.store, library));
    }

    static ElementList rectangle(float width, float height)
    {
        const Point corners[] = {{0, 0}, {width, 0}, {width, -height}, {0, -height}};
        ElementList sides;
        // For 50 by 36, the modulo joins the last corner (0, -36) back to (0, 0), which closes the
        // outline.
        for (int i = 0; i < 4; ++i)
            sides.push_back(std::make_shared<LineElement>(corners[i], corners[(i + 1) % 4]));
        return sides;
    }
    DropinEntity addDropIn(const QString &name)
    {
        DropinEntity dropIn;
        dropIn.name = name;
        const auto element = std::make_shared<DropInElement>();
        *element->elements() = rectangle(50, 36);
        dropIn.dropInElement = element;
        EXPECT_TRUE(dropins::create(open.company.store, library, dropIn));
        return dropIn;
    }

    QString shown(const char *name)
    {
        const QQuickItem *item = open.ui().item(name);
        return item ? item->property("text").toString() : "nothing";
    }
    void confirm(const char *button) // of the dialog in front
    {
        // A failed assertion leaves only this function; the test that called it goes on.
        ASSERT_TRUE(QTest::qWaitFor([&] { return shown("confirm") == button; }));
        open.ui().click("confirm");
    }

    OpenPage open;
    DropinFolderEntity library;
};

} // namespace vardel
