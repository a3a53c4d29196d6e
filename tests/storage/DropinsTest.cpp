/*
 * Checks how drop-ins are stored in folders, searched, marked as favorites and removed, and how
 * old ones are read. SetUp inserts the root folder as a raw row and creates the folder Sinks below
 * it. The tests add drop-ins through newDropin and compare the lists as joined names, which shows
 * content, order and deletion at once.
 */
#include "storage/Dropins.h"

#include "StoredCompany.h"
#include "model/elements/DropInElement.h"
#include "model/elements/EllipseElement.h"
#include "model/elements/LineElement.h"
#include "model/entities/DropinEntity.h"

using namespace vardel;

namespace {

class DropinsTest : public testing::Test
{
protected:
    void SetUp() override
    {
        const QUuid rootId = QUuid::createUuid();
        company.insert(1003, rootId, {company.companyId}, R"({"name":"Library"})");
        root = dropinFolders::queryRoot(store, company.companyId, {EntityType::ContainerDropins})->front();
        ASSERT_TRUE(dropinFolders::update(store, root)); // its name was in the attributes only
        sinks.name = "Sinks";
        ASSERT_TRUE(dropinFolders::create(store, root, sinks));
    }
    // The drop-in is returned after its creation, so callers can use its id. It holds a single
    // line, which a test counts after reading it back.
    DropinEntity newDropin(const QString &name, const DropinFolderEntity &folder, bool favorite = false)
    {
        DropinEntity dropin;
        dropin.name = name;
        dropin.favorite = favorite;
        const auto element = std::make_shared<DropInElement>();
        element->elements()->push_back(std::make_shared<LineElement>(Point{0, 0}, Point{40, 0}));
        dropin.dropInElement = element;
        const Response<> made = dropins::create(store, folder, dropin);
        EXPECT_TRUE(made) << made.message.toStdString();
        return dropin;
    }
    // Keeps the order of the query and puts deleted ones in parentheses. The response is used
    // unchecked, so the query must have succeeded.
    static std::string names(const Response<std::vector<DropinEntity>> &dropins)
    {
        QStringList names;
        for (const DropinEntity &dropin : *dropins)
            names << (dropin.isDeleted() ? "(" + dropin.name + ")" : dropin.name);
        return names.join(", ").toStdString();
    }

    StoredCompany company;
    Store &store = company.store;
    DropinFolderEntity root, sinks;
};

TEST_F(DropinsTest, AreBrowsedSearchedAndMarked)
{
    const DropinEntity oval = newDropin("Oval 50%", sinks, true);
    newDropin("Apron", sinks);
    newDropin("Cooktop", root, true);
    EXPECT_EQ(dropins::get(store, oval.id)->dropInElement->elements()->size(), 1u);
    EXPECT_EQ(dropinFolders::query(store, root.id)->front().name, "Sinks");

    EXPECT_EQ(names(dropins::query(store, sinks.id)), "Apron, Oval 50%");
    EXPECT_EQ(names(dropins::queryFavorites(store)), "Cooktop, Oval 50%");
    // The sign is a wildcard in SQL's like and would match every name there; the search has to
    // take it literally. Empty text matches all, folders included.
    EXPECT_EQ(names(dropins::querySearch(store, "%")), "Oval 50%");
    EXPECT_EQ(names(dropins::querySearch(store, "")), "Apron, Cooktop, Library, Oval 50%, Sinks");

    ASSERT_TRUE(dropins::remove(store, oval.id));
    EXPECT_EQ(names(dropins::query(store, sinks.id)), "Apron, (Oval 50%)");
    EXPECT_EQ(*dropins::queryCount(store, sinks.id), 1);
    ASSERT_TRUE(dropinFolders::remove(store, sinks.id));
    // Removing the folder also marked Apron, which was still in it, as deleted. The list goes on
    // showing deleted drop-ins, but the count leaves them out.
    EXPECT_EQ(names(dropins::query(store, sinks.id)), "(Apron), (Oval 50%)");
    EXPECT_EQ(*dropins::queryCount(store, root.id), 1);
}

TEST_F(DropinsTest, OldEllipsesTakeTheStyleOfTheirArcs)
{
    const QUuid id = QUuid::createUuid();
    // The ellipse itself has style 2 and its single arc style 7, so the checks can tell which of
    // them wins.
    company.insert(
        403, id, {company.companyId, root.id},
        R"({"name":"Basin","dropInElement":{"type":"DropIn","origin":{"x":0.0,"y":0.0},"elements":[
            {"type":"Ellipse","origin":{"x":0.0,"y":0.0},"width":30.0,"height":20.0,"edgeStyle":2,"elements":[
                {"type":"Arc","origin":{"x":0.0,"y":0.0},"radius":5.0,"edgeStyle":7}]}]}})");
    const Response<DropinEntity> basin = dropins::get(store, id);
    ASSERT_TRUE(basin) << basin.message.toStdString();
    const Element &ellipse = *basin->dropInElement->elements()->front();
    EXPECT_EQ(ellipse.edgeStyle, 7);
    // One arc was stored and more than three come back, so they are made anew on reading and must
    // all take over style 7.
    EXPECT_GT(ellipse.elements()->size(), 3u);
    for (const ElementPtr &arc : *ellipse.elements())
        EXPECT_EQ(arc->edgeStyle, 7);
}

TEST_F(DropinsTest, BelongInFolders)
{
    DropinFolderEntity folder(EntityType::ContainerWork);
    folder.name = "Work";
    EXPECT_FALSE(dropinFolders::create(store, root, folder));
    DropinEntity dropin;
    // This folder was refused above and is not stored, so nothing can be put into it.
    EXPECT_FALSE(dropins::create(store, folder, dropin));
    dropin.dropInElement = nullptr;
    // The root is a proper folder, which leaves the absent element as the reason to refuse.
    EXPECT_FALSE(dropins::create(store, root, dropin));
    folder = DropinFolderEntity();
    EXPECT_FALSE(dropinFolders::create(store, root, folder)); // without a name
}

} // namespace
