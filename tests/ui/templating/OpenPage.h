#pragma once

#include "model/elements/DropInElement.h"
#include "model/elements/LineElement.h"
#include "model/entities/DropinEntity.h"
#include "model/entities/EdgeStyleSetEntity.h"
#include "session/DrawingContext.h"
#include "session/JobContext.h"
#include "session/SessionContext.h"
#include "storage/Dropins.h"
#include "ui/PageWindow.h"
#include "ui/templating/TemplatingPageModel.h"

namespace vardel {

// A stored job on the templating page, with the replayed heads in reach.
class OpenPage : public PageWindow
{
public:
    explicit OpenPage(QSize size = {1600, 1000})
    {
        const QUuid styles = QUuid::createUuid();
        company.insert(301, styles, {company.companyId}, EdgeStyleSetEntity::builtIn().attributes());
        hardware.setupDebugMocks(SOURCE_DIR "/assets/devices");
        hardware.startDebugMockDiscovery();
        shell.openJob(add("Kitchen", "A-104", styles).toString());

        open("TemplatingPage", size);
        page = ui().item("TemplatingPage")->property("page").value<TemplatingPageModel *>();
        EXPECT_TRUE(QTest::qWaitFor([this] { return page->isOpen(); }));
    }

    // Stores rectangles of 50 x 36 as drop-ins.
    std::vector<DropinEntity> storeDropIns(const QStringList &names)
    {
        company.insert(1003, QUuid::createUuid(), {company.companyId}, R"({"name":"Library"})");
        auto folder
            = dropinFolders::queryRoot(company.store, company.companyId, {EntityType::ContainerDropins})
                  ->front();
        folder.name = "Library";
        EXPECT_TRUE(dropinFolders::update(company.store, folder));
        std::vector<DropinEntity> stored;
        for (const QString &name : names) {
            DropinEntity &dropIn = stored.emplace_back();
            dropIn.name = name;
            const auto element = std::make_shared<DropInElement>();
            const Point corners[] = {{0, 0}, {50, 0}, {50, -36}, {0, -36}};
            for (int i = 0; i < 4; ++i)
                element->elements()->push_back(
                    std::make_shared<LineElement>(corners[i], corners[(i + 1) % 4]));
            dropIn.dropInElement = element;
            EXPECT_TRUE(dropins::create(company.store, folder, dropIn));
        }
        return stored;
    }

    TemplatingPageModel *page = nullptr;
};

} // namespace vardel
