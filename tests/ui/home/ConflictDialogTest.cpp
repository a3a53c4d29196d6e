/*
 * Drives the conflict dialog of the home window over a job whose local and cloud versions both
 * changed, then checks what it shows and what the database holds afterwards. A ConflictedHome
 * stores rows as the local version and turns copies of them into the cloud's version. Most tests
 * call show and openDialog next, make decisions through the Ui helper and read the store back. The
 * comparison tests call compareVersions directly, with no window shown. Rows have to be stored
 * before their cloud version is made, and the versions before the dialog opens.
 */
#include "core/JsonText.h"
#include "model/elements/EllipseElement.h"
#include "model/elements/LineElement.h"
#include "model/entities/DrawingEntity.h"
#include "model/entities/EdgeStyleSetEntity.h"
#include "model/entities/JobDetailsEntity.h"
#include "model/entities/LayoutEntity.h"
#include "model/entities/PhotoEntity.h"
#include "storage/Conflicts.h"
#include "storage/Drawings.h"
#include "storage/HeldJob.h"
#include "storage/JobDetails.h"
#include "storage/Layouts.h"
#include "storage/LoadedJob.h"
#include "storage/Photos.h"
#include "ui/home/HomeWindow.h"
#include "ui/home/conflicts/ConflictPreview.h"

#include <QBuffer>

using namespace vardel;

namespace {

// Joins each point to the next and the last to the first, so n points give n lines. Points are
// multiplied by 2.54: {72, 64} becomes {182.88, 162.56}. Needs one style per point, as both lists
// advance together, and names that the built-in set has, as the lookup is dereferenced.
ElementList outline(std::initializer_list<Point> inches, std::initializer_list<const char *> styles)
{
    ElementList lines;
    auto style = styles.begin();
    for (auto from = inches.begin(); from != inches.end(); ++from, ++style) {
        // After the last point there is no from[1], so the closing line ends at the first point.
        const Point to = from + 1 == inches.end() ? *inches.begin() : from[1];
        lines.push_back(std::make_shared<LineElement>(
            Point{from->x * 2.54f, from->y * 2.54f}, Point{to.x * 2.54f, to.y * 2.54f}));
        lines.back()->edgeStyle = EdgeStyleSetEntity::builtIn().findByName(*style)->styleId;
    }
    return lines;
}

// A job of which everything was changed here and in the cloud.
class ConflictedHome : public HomeWindow
{
public:
    ConflictedHome()
    {
        // The job's set is filled with the built-in attributes, so the style ids that outline puts
        // on lines also occur in the set that the job uses.
        const QUuid styles = QUuid::createUuid();
        company.insert(301, styles, {company.companyId}, EdgeStyleSetEntity::builtIn().attributes());
        id = add("Petrov kitchen", "A-104", styles);
        job = *jobs::get(company.store, id);
    }

    // Stores the row as it was changed here, then what became of it in the cloud.
    template <class Kind> void changeInCloud(Kind row, const std::function<void(Kind &)> &change)
    {
        // The conflict row starts as a full copy of the stored row, so columns that the update
        // leaves alone agree in both. An unstored row would copy nothing, and the update would
        // then match 0 rows instead of 1. A failed ASSERT leaves only this method, not the calling
        // test.
        ASSERT_TRUE(
            db().execute("insert into conflict select * from entity where id = @Id", {{"@Id", row.id}}));
        // Only the conflict table is written from the changed row; the entity table goes on
        // holding the local version.
        change(row);
        // A later time, another editor and a new revision make the copy pass for a change made
        // elsewhere. The null local_revision replaces what was copied from the local row.
        ASSERT_EQ(
            db().execute(
                "update conflict set name = @Name, attributes = @Attributes, status = @Status, "
                "updated_at = updated_at + 11000000000, updated_by_name = 'J. Moss', revision = @Revision, "
                "local_revision = @None where id = @Id",
                {{"@Id", row.id},
                 {"@Name", row.name},
                 {"@Attributes", row.attributes()},
                 {"@Status", int(row.status)},
                 {"@Revision", QUuid::createUuid()},
                 {"@None", QUuid()}}),
            1);
        // Comes last, so that the job's summary is worked out with the conflict row already in its
        // final state.
        ASSERT_TRUE(jobs::updateSummary(company.store, id));
    }

    // Stores an L-shaped page in inches: one leg lies between y 44 and 64 and is as long as width,
    // the other is 20 wide and 64 high. With 72 the right side runs from (72, 64) to (72, 44). A
    // width above 20 is needed for the L.
    DrawingEntity addPage(const QString &name, float width)
    {
        DrawingEntity page;
        page.name = name;
        page.elements = outline(
            {{0, 64}, {width, 64}, {width, 44}, {20, 44}, {20, 0}, {0, 0}},
            {"Eased And Polished", "Eased And Polished", "Eased And Polished", "Eased And Polished",
             "Eased And Polished", "Unfinished"});
        // ASSERT macros return without a value, so helpers that return an entity have to use
        // EXPECT.
        EXPECT_TRUE(drawings::create(company.store, job, page));
        return page;
    }
    // Changes only the page in memory, so it belongs inside the change given to changeInCloud. The
    // outline becomes 6 inches longer than that of a page added with 72, and the page ends with
    // seven elements: six lines and the ellipse.
    void addSink(DrawingEntity &page)
    {
        // Not scaled like the points of an outline: 130 / 2.54 is about 51 and 137 / 2.54 about
        // 54, which lies in the long leg, between 44 and 64 inches up.
        const auto sink = std::make_shared<EllipseElement>(Point{130, 137}, 0, 46, 30);
        sink->edgeStyle = EdgeStyleSetEntity::builtIn().findByName("Cut Out - No Offset")->styleId;
        sink->createArcElements();
        page.elements = outline(
            {{0, 64}, {78, 64}, {78, 44}, {20, 44}, {20, 0}, {0, 0}},
            {"Eased And Polished", "Eased And Polished", "Eased And Polished", "Eased And Polished",
             "Eased And Polished", "Unfinished"});
        page.elements.push_back(sink);
    }

    // Needs a stored page, since every piece refers to the job's first drawing. Two slabs carry
    // two pieces each, and the cloud's version differs from the returned one in the place of a
    // single piece.
    LayoutEntity addLayout()
    {
        LayoutEntity layout;
        layout.name = "Layout 1";
        for (int i = 0; i < 2; ++i) {
            const auto slab = std::make_shared<SlabElement>();
            slab->width = 320, slab->height = 160, slab->slabSequence = i + 1;
            for (int k = 0; k < 2; ++k) {
                const auto piece = std::make_shared<SlabShapeElement>();
                // Each outline comes from its own call, so the two have equal but separate lines.
                for (ElementList *list : {&piece->finishedOutline, &piece->unfinishedOutline})
                    *list = outline(
                        {{2, 55}, {70, 55}, {70, 30}, {2, 30}},
                        {"Eased And Polished", "Eased And Polished", "Eased And Polished", "Unfinished"});
                piece->jobDrawingUuid = jobs::load(company.store, id)->drawings[0].id;
                // A piece reaches from 76.2 to 139.7 in y (30 to 55 inches). The second one moves
                // down by 68 to 8.2 to 71.7, which leaves 4.5 between them.
                piece->offset(k * 4.f, k * -68.f);
                slab->shapes.push_back(piece);
            }
            layout.slabs.push_back(slab);
        }
        EXPECT_TRUE(layouts::create(company.store, job, layout));
        // The first piece moves from x 5.08 to 177.8 to 105.08 to 277.8, still within the slab's
        // 320. It is reached through pointers, so the change works on a row read back from the
        // store and not on the layout that is returned.
        changeInCloud<LayoutEntity>(*layouts::get(company.store, layout.id), [](LayoutEntity &layout) {
            layout.slabs[0]->shapes[0]->offset(100, 0);
        });
        return layout;
    }
    // Stores three categories and a cloud version in which each value differs or is gone. The
    // change finds values by their index, so whoever adds or moves a property here has to adapt
    // the indices there, and the list of facts that MarksWhatDiffers expects.
    JobDetailsEntity addDetails()
    {
        JobDetailsEntity details;
        // The type is given beside the value and has to fit it, such as Bool with true or
        // Properties with a PropertyMap.
        const auto property = [](const char *name, PropertyValueType type, const auto &value) {
            return std::pair<QString, Property>{name, {type, value}};
        };
        details.categories.emplace();
        details.categories->push_back(
            {"Cutout",
             {{"Cutout",
               {property(
                   "cutoutType", PropertyValueType::Properties,
                   PropertyMap{
                       property("radioOption", PropertyValueType::Text, QString("cutoutSink")),
                       property("brand", PropertyValueType::Text, QString("Blanco")),
                       property(
                           "farmSink", PropertyValueType::Properties,
                           PropertyMap{property("isOn", PropertyValueType::Bool, true)}),
                       property("reveal", PropertyValueType::Uom, UomValue{2.54f, {}})})}}}});
        details.categories->push_back(
            {"Tearout",
             {{"Tearout",
               {property("area", PropertyValueType::Uom, UomValue{115.57f, {}}),
                property(
                    "involvesDrywall", PropertyValueType::Properties,
                    PropertyMap{
                        property("isOn", PropertyValueType::Bool, true),
                        property("notes", PropertyValueType::Text, QString("Wet"))})}}}});
        details.categories->push_back(
            {"Material",
             {{"Material",
               {property("thickness", PropertyValueType::Uom, UomValue{3, 1}),
                property("slabSize", PropertyValueType::Size, SizeValue{304.8f, 160.02f})}}}});
        EXPECT_TRUE(jobDetails::create(company.store, job, details));
        changeInCloud<JobDetailsEntity>(
            *jobDetails::get(company.store, details.id), [&](JobDetailsEntity &details) {
                auto &map
                    = std::get<PropertyMap>((*details.categories)[0].second[0].properties[0].second.value);
                map[0].second.value = QString("cutoutCooktop");
                map[1].second.value = QString("Franke");
                // farmSink is a group, so its switch lies one map deeper.
                std::get<PropertyMap>(map[2].second.value)[0].second.value = false;
                // Takes away reveal, the last entry, so that one value exists in the local version
                // only.
                map.pop_back();
                PropertyMap &tearout = (*details.categories)[1].second[0].properties;
                // Measures with an empty second part are shown divided by 2.54: 115.57 reads as
                // 45.5 sq ft and this one as 10 sq ft.
                tearout[0].second.value = UomValue{25.4f, {}};
                // The group with a switch and notes becomes a bare switch. The two still have to
                // compare as Yes and No, while the notes lose their counterpart.
                tearout[1].second = {PropertyValueType::Bool, false};
                PropertyMap &material = (*details.categories)[2].second[0].properties;
                // With 1 as the second part the number is shown as it is, in cm: 3 cm here and 2
                // cm in the cloud.
                material[0].second.value = UomValue{2, 1};
                material[1].second.value = SizeValue{254, 160.02f};
            });
        return details;
    }
    // The local photo has no mark-up; the cloud's version of it has one pen stroke.
    void addPhoto()
    {
        QImage image(1200, 800, QImage::Format_RGB32);
        image.fill(QColor("#8a7f70"));
        QByteArray jpeg;
        QBuffer buffer(&jpeg);
        buffer.open(QBuffer::WriteOnly);
        image.save(&buffer, "JPG");
        PhotoEntity photo("Sink");
        ASSERT_TRUE(photos::create(company.store, job.id, photo, jpeg, jpeg));
        changeInCloud<PhotoEntity>(*photos::get(company.store, photo.id), [](PhotoEntity &photo) {
            MarkUp mark;
            // The canvas has half the width and height of the 1200 x 800 picture, so the
            // proportions agree.
            mark.canvasWidth = 600, mark.canvasHeight = 400, mark.size = 4, mark.color = Qt::red;
            InkStroke stroke;
            stroke.type = MarkUpType::Pen;
            // The stroke runs from x 100 to 290 in steps of 10, while i * i % 40 moves y between
            // 200 and 236, so it stays on the canvas.
            for (int i = 0; i < 20; ++i)
                stroke.inkPoints.push_back({{100.f + i * 10, 200.f + i * i % 40}, 0.5f});
            mark.shape = stroke;
            photo.markUps.push_back(mark);
        });
    }

    Database &db() { return company.store.db; }
    int countConflicts() { return int(conflicts::query(company.store, id)->conflicts.size()); }
    // Returns true once the list is there and the facts of the entry shown first have arrived.
    // After that a test can ask at once whether a fact is missing, without mistaking a late one
    // for an absent one.
    bool openDialog()
    {
        ui().tap("job:Petrov kitchen");
        return ui().item("conflicts") && QTest::qWaitFor([this] { return ui().has("fact:Updated by"); });
    }

    QUuid id;
    // The row as it was when the constructor read it. It does not follow the store, so a test that
    // edits it has to store it as well.
    JobEntity job;
};

} // namespace

// Each case decides the page's conflict by one kind of input and leaves the job's open. Keeping
// both puts the cloud's version under the page's id and adds a third page; only a kept local
// version leaves the row dirty.
TEST(ConflictDialog, StoresWhatWasDecided)
{
    const struct {
        const char *by, *choice, *name;
        int pages;
        bool isDirty;
        QSize size{1280, 800};
    } cases[] = {
        {"touch", "chooseKeepLocal", "Pantry", 2, true},
        {"mouse", "chooseKeepCloud", "Theirs", 2, false},
        {"mouse", "chooseKeepBoth", "Theirs", 3, false},
        {"keys", "chooseKeepLocal", "Pantry", 2, true},
        {"mouse", "chooseKeepBoth", "Theirs", 3, false, {640, 1024}},
        {"mouse", "chooseKeepBoth", "Theirs", 3, false, {1024, 640}},
    };
    for (const auto &[by, choice, name, pages, isDirty, size] : cases) {
        SCOPED_TRACE(QString("%1 %2").arg(by, choice).toStdString());
        ConflictedHome home;
        home.addPage("Kitchen", 72);
        const DrawingEntity page = home.addPage("Pantry", 72);
        home.changeInCloud<DrawingEntity>(page, [&](DrawingEntity &page) { page.name = "Theirs"; });
        home.changeInCloud<JobEntity>(home.job, [](JobEntity &job) { job.reference = "A-105"; });
        home.show(size);
        ASSERT_TRUE(home.openDialog());
        Ui ui = home.ui();
        // The job's entry is the one shown at first, and it offers no choice to keep both.
        EXPECT_FALSE(ui.has("chooseKeepBoth")) << "of a job";
        EXPECT_TRUE(HeldJob::isAny(home.db()));
        // Comparing with a string_view compares the text; two char pointers would be compared by
        // address.
        if (by == std::string_view("keys")) {
            ui.key(Qt::Key_Return); // refused: nothing is decided
            ui.key(Qt::Key_Down); // the header of the drawings
            ui.key(Qt::Key_Down);
            // Only the page offers to keep both, so this shows that the selection has moved from
            // the job to the page.
            ASSERT_TRUE(ui.item("chooseKeepBoth"));
            // This branch does not use choice: Tab and Space have to land on chooseKeepLocal for
            // the expected name and dirty flag to come true.
            ui.key(Qt::Key_Tab);
            ui.key(Qt::Key_Space);
            ui.key(Qt::Key_Return);
        } else if (by == std::string_view("touch")) {
            ui.tap("conflict:Pantry (P2)");
            ui.tap(choice);
            ui.tap("confirm");
        } else {
            ui.click("conflict:Pantry (P2)");
            ui.click(choice);
            const bool keepsBoth = choice == std::string_view("chooseKeepBoth");
            ASSERT_EQ(ui.has("consequence"), keepsBoth);
            if (keepsBoth) {
                // The places are measured only once the text has settled. The narrow and the low
                // window leave the least room between it and the choice.
                ui.settled("consequence");
                // The two items may have different parents, so their rectangles are compared in
                // scene coordinates.
                const auto place = [&](const char *name) {
                    return ui.item(name)->mapRectToScene(ui.item(name)->boundingRect());
                };
                EXPECT_FALSE(place("consequence").intersects(place(choice)));
            }
            ui.click("confirm");
        }
        // The job opens although its own conflict is still undecided.
        ASSERT_TRUE(home.waitForJob());
        EXPECT_FALSE(HeldJob::isAny(home.db()));
        EXPECT_EQ(drawings::get(home.company.store, page.id)->name, name);
        EXPECT_EQ(drawings::get(home.company.store, page.id)->isDirty(), isDirty);
        EXPECT_EQ(*drawings::queryCount(home.company.store, home.id), pages);
        EXPECT_EQ(home.countConflicts(), 1) << "the job's own was left open";
    }
}

// One conflict of each kind besides the job's own is settled by a single button. The page has no
// name, so its row goes by its number, "Page 1".
TEST(ConflictDialog, AsksAboutEverythingAndOnlyOnce)
{
    ConflictedHome home;
    const DrawingEntity page = home.addPage("", 72);
    home.changeInCloud<DrawingEntity>(page, [&](DrawingEntity &page) { home.addSink(page); });
    home.addLayout();
    home.addDetails();
    home.addPhoto();
    home.show({640, 1024});
    ASSERT_TRUE(home.openDialog());
    Ui ui = home.ui();
    for (const char *row : {"conflict:Page 1", "conflict:Layout 1", "conflict:Job details", "conflict:Sink"})
        EXPECT_TRUE(ui.item(row)) << row;
    ui.click("conflicts:Pages");
    // Four headings with a row each make 8 entries; folding the pages away leaves 7.
    EXPECT_EQ(ui.item("conflicts")->property("count"), 7);
    ui.click("allCloud"); // what is folded away, too
    // Takes all decisions back, so the button has to be clicked again before confirming.
    ui.click("resetConflicts");
    ui.click("allCloud");
    ui.click("confirm");
    ASSERT_TRUE(home.waitForJob());
    EXPECT_EQ(home.countConflicts(), 0);
    // Six lines and the cutout: the cloud's version. The local one had six elements.
    EXPECT_EQ(drawings::get(home.company.store, page.id)->elements.size(), 7u);

    home.shell.showHome();
    ASSERT_TRUE(ui.waitGone("conflicts"));
    ui.tap("job:Petrov kitchen"); // no longer asked
    EXPECT_TRUE(home.waitForJob());
}

// Whichever version one keeps, the job has it.
TEST(ConflictDialog, APageThatWasAddedIsNoDifference)
{
    // The local order is Kitchen, Pantry, Bar. The cloud has Kitchen, Pantry, or Pantry, Kitchen
    // when moved. Only the changed order of the pages in both counts as a difference.
    for (const bool isMoved : {false, true}) {
        ConflictedHome home;
        for (const char *name : {"Kitchen", "Pantry", "Bar"})
            home.job.drawingSequence << home.addPage(name, 72).id;
        // changeInCloud copies the stored row, so the local order has to be stored before it.
        ASSERT_TRUE(jobs::update(home.company.store, home.job));
        home.changeInCloud<JobEntity>(home.job, [&](JobEntity &job) {
            job.drawingSequence.removeLast();
            if (isMoved)
                job.drawingSequence.move(0, 1);
        });
        home.show();
        ASSERT_TRUE(home.openDialog());
        EXPECT_EQ(home.ui().has("fact:Pages"), isMoved);
    }
}

// Everything is decided before the dialog is left, so there is something that could be stored by
// mistake. The conflict has to remain and the hold on the job to end, whichever way out is taken.
TEST(ConflictDialog, StoresNothingUnlessAsked)
{
    for (const char *button : {"cancel", "ignore", "Escape"}) {
        SCOPED_TRACE(button);
        ConflictedHome home;
        home.changeInCloud<DrawingEntity>(
            home.addPage("Pantry", 72), [](DrawingEntity &page) { page.name = "Theirs"; });
        home.show();
        ASSERT_TRUE(home.openDialog());
        home.ui().click("allCloud");
        if (button == std::string_view("Escape"))
            home.ui().key(Qt::Key_Escape);
        else
            home.ui().click(button);
        ASSERT_TRUE(home.ui().waitGone("conflicts"));
        EXPECT_EQ(home.countConflicts(), 1);
        EXPECT_FALSE(HeldJob::isAny(home.db()));
        // Ignoring goes on to the job with its conflict left open; the other two ways stay on the
        // home page.
        if (button == std::string_view("ignore"))
            EXPECT_TRUE(home.waitForJob());
        else
            EXPECT_EQ(home.shell.page(), "home");
    }
}

// One of three decisions is refused by the database. The others have to be stored, and the dialog
// has to stay open with the refused one.
TEST(ConflictDialog, TellsWhatCouldNotBeStored)
{
    ConflictedHome home;
    for (const char *name : {"Kitchen", "Pantry", "Island"})
        home.changeInCloud<DrawingEntity>(
            home.addPage(name, 72), [](DrawingEntity &page) { page.name = "Theirs"; });
    // Makes the removal of Pantry's conflict fail. The row is found by its name in the entity
    // table, which keeping the local version does not change to "Theirs".
    ASSERT_TRUE(home.db().execute("create trigger refuse before delete on conflict when old.id in (select id "
                                  "from entity where name = 'Pantry') "
                                  "begin select raise(abort, 'refused'); end"));
    home.show();
    ASSERT_TRUE(home.openDialog());
    home.ui().click("allLocal");
    home.ui().click("confirm");
    ASSERT_TRUE(home.ui().item("conflictError"));
    EXPECT_EQ(home.shell.page(), "home");
    EXPECT_EQ(home.countConflicts(), 1);
    EXPECT_TRUE(home.ui().has("conflict:Pantry (P2)"));
    // Island comes after Pantry, so its absence shows that a refusal does not stop the decisions
    // that follow.
    EXPECT_FALSE(home.ui().has("conflict:Island (P3)"));

    ASSERT_TRUE(home.db().execute("drop trigger refuse"));
    home.ui().click("confirm"); // the decision still stands
    EXPECT_TRUE(home.waitForJob());
    EXPECT_EQ(home.countConflicts(), 0);
}

// A version without a usable picture may cost only its own preview: its facts are still shown, and
// the next entry gets a preview again.
TEST(ConflictDialog, GoesOnAfterVersionsThatCannotBeCompared)
{
    ConflictedHome home;
    home.changeInCloud<DrawingEntity>(
        home.addPage("Pantry", 72), [](DrawingEntity &page) { page.name = "Theirs"; });
    LayoutEntity layout;
    layout.name = "Layout 1";
    const auto speck = std::make_shared<SlabShapeElement>(); // an outline without extent
    // All three lines run from (1, 1) to itself, so the outline has neither width nor height.
    speck->unfinishedOutline = outline({{1, 1}, {1, 1}, {1, 1}}, {"Unfinished", "Unfinished", "Unfinished"});
    layout.unassignedSlabShapes.push_back(speck);
    ASSERT_TRUE(layouts::create(home.company.store, home.job, layout));
    home.changeInCloud<LayoutEntity>(layout, [](LayoutEntity &layout) { layout.name = "Theirs"; });
    home.show();
    ASSERT_TRUE(home.openDialog());
    ASSERT_TRUE(home.ui().item("preview"));
    home.ui().click("conflict:Layout 1");
    EXPECT_TRUE(home.ui().item("notCompared"));
    EXPECT_FALSE(home.ui().has("preview"));
    EXPECT_TRUE(home.ui().has("fact:Updated by"));
    home.ui().click("conflict:Pantry (P1)");
    EXPECT_TRUE(home.ui().item("preview"));
}

// Taking the cloud's deletion of the job must end on an empty list, without an attempt to open the
// job and without an error.
TEST(ConflictDialog, AJobThatTheCloudDeletedIsNotOpened)
{
    ConflictedHome home;
    for (const char *name : {"Kitchen", "Pantry"})
        home.changeInCloud<DrawingEntity>(
            home.addPage(name, 72), [](DrawingEntity &page) { page.status = EntityStatus::Deleted; });
    home.changeInCloud<JobEntity>(home.job, [](JobEntity &job) { job.status = EntityStatus::Deleted; });
    home.show();
    ASSERT_TRUE(home.openDialog());
    home.ui().click("conflict:Pantry (P2)");
    EXPECT_TRUE(home.ui().item("versionDeleted"));
    // Where one version is a deletion, keeping both is not offered.
    EXPECT_FALSE(home.ui().has("chooseKeepBoth"));
    home.ui().click("allCloud");
    Toasts &toasts = *home.ui().item("HomePage")->property("home").value<HomePage *>()->toasts();
    toasts.clear(); // or they go by themselves
    home.ui().click("confirm");
    EXPECT_TRUE(home.ui().item("noJobs"));
    // Work still running could add a toast late, so it has to end before the toasts are counted.
    EXPECT_TRUE(home.waitForWorkers());
    EXPECT_EQ(home.shell.page(), "home");
    EXPECT_EQ(toasts.rowCount(), 0) << "nothing went wrong";
}

// Checks the marks and facts of compareVersions for pages, a layout, job details and the job
// itself. Each pair of versions differs in a known way, so the counts can be worked out by hand.
TEST(ConflictComparison, MarksWhatDiffers)
{
    // Gives the marked lines, arcs and labels, in this order. The list is dereferenced, so this
    // must not be called for a deleted version, which has none.
    const auto countMarked = [](const ConflictVersion &version) {
        const auto isMarked = [](const auto &each) { return each.style == DrawingStyle::Differing; };
        const DisplayList &list = *version.picture.list;
        return QList<int>{
            int(std::ranges::count_if(list.lines, isMarked)), int(std::ranges::count_if(list.arcs, isMarked)),
            int(std::ranges::count_if(list.labels, isMarked))};
    };
    ConflictedHome home;
    // Only the id of the row is handed on, so the versions compared are those in the store, not
    // the values in the entity given here.
    const auto compare = [&home](const Entity &row, EntityConflictType type) {
        const ConflictedJob job{home.job, {}};
        return compareVersions(home.company.store, job, {row.id, type, {}, 1}, Units());
    };
    const DrawingEntity same = home.addPage("Kitchen", 72), sink = home.addPage("Pantry", 72);
    home.changeInCloud<DrawingEntity>(same, [](DrawingEntity &page) {
        // The lines now come in the order 2, 3, 4, 5, 0, 1, and the first of them is turned round
        // below. Neither may count as a difference.
        std::ranges::rotate(page.elements, page.elements.begin() + 2);
        const ElementPtr line = page.elements[0]; // the same from its other end
        page.elements[0] = std::make_shared<LineElement>(line->end(), line->start());
        page.elements[0]->edgeStyle = line->edgeStyle;
    });
    home.changeInCloud<DrawingEntity>(sink, [&](DrawingEntity &page) { home.addSink(page); });

    const ConflictComparison alike = compare(same, EntityConflictType::Drawing);
    EXPECT_EQ(countMarked(alike.local), QList<int>({0, 0, 0}));
    EXPECT_EQ(countMarked(alike.cloud), QList<int>({0, 0, 0}));

    const ConflictComparison wider = compare(sink, EntityConflictType::Drawing);
    // Going from 72 to 78 inches changes three sides: the top, the right one and the lower edge of
    // the long leg. Three labels are marked too, and in the cloud the 32 arcs of the cutout.
    EXPECT_EQ(countMarked(wider.local), QList<int>({3, 0, 3}));
    EXPECT_EQ(countMarked(wider.cloud), QList<int>({3, 32, 3}));
    EXPECT_EQ(wider.local.note, "72\" long");
    EXPECT_EQ(wider.cloud.note, "78\" long, with a cutout");
    EXPECT_TRUE(wider.local.picture.area.equals(wider.cloud.picture.area)) << "both lie at the same place";

    const DrawingEntity gone = home.addPage("Bar", 72);
    home.changeInCloud<DrawingEntity>(gone, [](DrawingEntity &page) { page.status = EntityStatus::Deleted; });
    const ConflictComparison deleted = compare(gone, EntityConflictType::Drawing);
    // Without a counterpart nothing is marked as differing; isDeleted tells the difference
    // instead.
    EXPECT_EQ(countMarked(deleted.local), QList<int>({0, 0, 0}));
    EXPECT_FALSE(deleted.local.isDeleted);
    EXPECT_TRUE(deleted.cloud.isDeleted);
    EXPECT_FALSE(deleted.cloud.picture.list);

    const LayoutEntity layout = home.addLayout(); // in the cloud one piece lies elsewhere
    const ConflictComparison moved = compare(layout, EntityConflictType::Layout);
    // Of the four pieces only the shifted one is marked, in both versions: four lines and one
    // label.
    EXPECT_EQ(countMarked(moved.local), QList<int>({4, 0, 1}));
    EXPECT_EQ(countMarked(moved.cloud), QList<int>({4, 0, 1}));

    const JobDetailsEntity details = home.addDetails();
    QStringList facts;
    // Skips the first two facts and writes the others as name|local|cloud. An empty last part
    // means that the cloud has no such value, like the reveal that was taken away. The whole list
    // is compared, so order and number count.
    for (const QVariant &fact : compare(details, EntityConflictType::Note).facts.mid(2))
        facts << QStringList{fact.toMap()["name"].toString(), fact.toMap()["local"].toString(), fact.toMap()["cloud"].toString()}.join('|');
    // The switch of a group is shown as the value of the group itself, such as Farm Sink. Slab
    // sizes are divided by 2.54: 304.8 gives 120" and 254 gives 100".
    EXPECT_EQ(
        facts,
        QStringList(
            {"Cutout: Cutout Type|Sink|Cooktop", "Cutout: Brand|Blanco|Franke", "Cutout: Farm Sink|Yes|No",
             "Cutout: Reveal|1\"|", "Tearout: Area|45.5 sq ft|10 sq ft", "Tearout: Involves Drywall|Yes|No",
             "Tearout: Involves Drywall: Notes|Wet|", "Material: Thickness|3 cm|2 cm",
             "Material: Slab Size|63\" x 120\"|63\" x 100\""}));

    // Other programs make new details on each device; with a version of the job those of the other one go.
    JobDetailsEntity theirs;
    theirs.jobInfo = Category{
        "JobInfo",
        {{"address", {PropertyValueType::AddressUS, AddressUSValue{{}, {}, "Dale", {}, {}}}},
         {"notes", {PropertyValueType::Text, QString("")}}}}; // which says nothing
    ASSERT_TRUE(jobDetails::create(home.company.store, home.job, theirs));
    // The cloud's job refers to other details, so comparing the job has to include the details
    // that each version points to.
    home.changeInCloud<JobEntity>(home.job, [&](JobEntity &job) { job.jobDetailsId = theirs.id; });
    // The empty notes follow the address in the category; as the address is the last fact, they
    // added none.
    const QVariantMap last = compare(home.job, EntityConflictType::Job).facts.last().toMap();
    EXPECT_EQ(last["name"], "Job info: Job Address");
    EXPECT_EQ(last["cloud"], "Dale");
}

// Pinches and drags on the cloud's preview and expects the same zoom and shift in the local one
// beside it.
TEST(ConflictPreview, BothVersionsMoveTogether)
{
    ConflictedHome home;
    home.changeInCloud<DrawingEntity>(
        home.addPage("Pantry", 72), [&](DrawingEntity &page) { home.addSink(page); });
    home.show();
    ASSERT_TRUE(home.openDialog());
    auto *cloud = qobject_cast<ConflictPreview *>(home.ui().item("preview"));
    ASSERT_TRUE(cloud && cloud->partner());
    ConflictPreview *local = cloud->partner();
    const QPoint at = home.ui().settled("preview");
    const auto isInStep = [&] { return cloud->viewport().transform() == local->viewport().transform(); };
    EXPECT_TRUE(isInStep());

    const float fitted = cloud->zoom();
    // Static, so the touch device is made once, however often the test is repeated in one run.
    static QPointingDevice *touch = QTest::createTouchDevice();
    const QPoint out(20, 0);
    // Each sequence is sent when its temporary object ends with the statement, so press, move and
    // release arrive as three events. The fingers go from 40 to 80 pixels apart around the same
    // middle, which doubles the zoom.
    QTest::touchEvent(home.window.get(), touch).press(0, at - out).press(1, at + out);
    QTest::touchEvent(home.window.get(), touch).move(0, at - 2 * out).move(1, at + 2 * out);
    QTest::touchEvent(home.window.get(), touch).release(0, at - 2 * out).release(1, at + 2 * out);
    EXPECT_NEAR(cloud->zoom(), 2 * fitted, 0.01);
    EXPECT_TRUE(isInStep());

    // Taken after the pinch, so that the drag alone accounts for the shift of 30 and 10.
    const QTransform before = local->viewport().transform();
    QTest::mousePress(home.window.get(), Qt::LeftButton, {}, at);
    QTest::mouseMove(home.window.get(), at + QPoint(30, 10));
    QTest::mouseRelease(home.window.get(), Qt::LeftButton, {}, at + QPoint(30, 10));
    EXPECT_NEAR(local->viewport().transform().dx(), before.dx() + 30, 0.1);
    EXPECT_NEAR(local->viewport().transform().dy(), before.dy() + 10, 0.1);
    EXPECT_TRUE(isInStep());
}
