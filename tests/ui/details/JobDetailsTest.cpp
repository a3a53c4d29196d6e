/*
 * Follows the details of a job from the stored JSON through the JobDetails model and its dialog
 * back to the store. The fixture opens a page on a job with blank drawings, reads the form
 * templates into sources, and can write a filled record below the job as if another program had
 * made it. Some tests work on the model alone and compare the record before and after a save; the
 * others open the dialog, click and type through Ui, and then read what was stored. Dialog tests
 * wait for detailsTabs to vanish before they read, since that is the sign that the save went
 * through.
 */
#include "ui/details/JobDetails.h"

#include "model/FieldArchive.h"
#include "session/JobDetailsContext.h"
#include "storage/Entities.h"
#include "storage/JobDetails.h"
#include "support/ScreenReader.h"
#include "ui/details/DetailsSources.h"
#include "ui/templating/OpenPage.h"

#include <QQmlIncubationController>
#include <gtest/gtest.h>
#include <nlohmann/json.hpp>

using namespace vardel;

namespace {

Json parse(const QByteArray &text)
{
    return Json::parse(text.begin(), text.end());
}

class JobDetailsTest : public testing::Test, protected OpenPage
{
protected:
    JobDetailsTest()
    {
        // Two drawings let a selection name them in another order than the job does, so that a
        // changed order would be noticed.
        job().createBlankDrawing();
        job().createBlankDrawing();
        sources = *DetailsSources::read(company.store);
    }
    // Returns void because ASSERT_TRUE can only be used in a function without a result.
    void openDialog()
    {
        QMetaObject::invokeMethod(page->action("jobDetails"), "trigger");
        ASSERT_TRUE(ui().item("detailsTabs"));
    }
    JobContext &job() { return *page->session()->job; }

    // Puts details below the job as another program would.
    void store(const Json &attributes)
    {
        // The record goes straight into the database, past the model and its checks. Only the job
        // in memory is then pointed at it. A second call adds another record and leaves the first
        // one in place, which AJobHasOneRecordOnly makes use of.
        const QUuid id = QUuid::createUuid();
        company.insert(
            404, id, {company.companyId, company.workId, job().entity.id},
            QByteArray::fromStdString(attributes.dump()));
        job().entity.jobDetailsId = id;
    }
    Json stored()
    {
        Json json = parse(jobDetails::get(company.store, job().entity.jobDetailsId)->attributes());
        // These tell when and by whom a record was saved, so they would differ after a save that
        // changed nothing else. Erasing a key that is absent does nothing, so records without them
        // can be read too.
        for (const char *key : {"UpdatedAt", "UpdatedBy", "UpdatedByName"})
            json.erase(key);
        return json;
    }
    // Takes a position in the job's present list, counted from 0. After a drawing is deleted the
    // same position names another one.
    std::string id(int page)
    {
        return job().drawings()[page]->entity.id.toString(QUuid::WithoutBraces).toStdString();
    }

    // What a user may have entered: every switch is on, and of several options this one is taken.
    Json filled(const TemplateField &field, std::size_t option)
    {
        const auto property
            = [](const char *type, Json value) { return Json{{"type", type}, {"value", value}}; };
        // Puts the children beside what is already in own, each under its field name. A switch
        // passes in its isOn and a radio group its radioOption, because both are stored among the
        // fields they govern.
        const auto nested = [&](const std::vector<TemplateField> &fields, Json own = Json::object()) {
            for (const TemplateField &each : fields)
                own[each.fieldNameId.toStdString()] = filled(each, option);
            return property("Properties", own);
        };
        const Json isOn = property("Bool", true);
        const std::string someone = "99999999-2222-3333-4444-555555555555"; // who has left the company
        // Many values are awkward for a form to carry: 2000 characters, an address with a null
        // line, a phone number of two digits. OnlyWhatTheUserChangesChanges needs each of them to
        // come back from a save exactly as it went in.
        switch (field.type) {
        case FieldType::Text:
        case FieldType::MultilineText:
            return property("Text", std::string(2000, 'x'));
        case FieldType::Email:
            return property("Email", "no address");
        case FieldType::PhoneUS:
            return property("PhoneUS", "12");
        case FieldType::IntegerNumber:
            return property("Integer", 5000000000); // more than 32 bits
        case FieldType::FloatNumberUom:
            // A unit is stored only where the field shows one; otherwise the record holds the bare
            // value.
            return property(
                "Uom", field.showUom ? Json{{"value", 1.9}, {"uom", 2}} : Json{{"value", -0.3175}});
        case FieldType::FloatNumberArea:
            return property("Uom", {{"value", 30.123}});
        case FieldType::Size:
            return property("Size", {{"width", 78.1}, {"height", 0.1}});
        case FieldType::AddressUS:
            return property(
                "AddressUS",
                {{"streetLine1", "1 Mill Rd"},
                 {"streetLine2", nullptr},
                 {"city", ""},
                 {"state", "ON"},
                 {"postalCode", "K1A"}});
        // The id belongs to no entry of the lists that the dialog offers, and neither does the
        // state ON above. WhatIsNoLongerOfferedIsToldInFull depends on that.
        case FieldType::StagingAddress:
            return property("StagingAddressId", someone);
        case FieldType::UserId:
            return property("UserId", someone);
        case FieldType::Date:
            // Seven digits of a second are finer than the milliseconds that a QDateTime holds.
            // Reading and writing it again would turn .1234567 into .123, so an untouched date has
            // to keep its text.
            return property("DateTimeUtc", "2024-05-06T07:08:09.1234567Z");
        case FieldType::DropdownSelection:
            return property("Text", "Cork");
        case FieldType::DrawingSelection:
            return property("DrawingIds", {id(1), id(0)});
        case FieldType::EdgeStyleSelection: {
            const EdgeStyleSetEntity &styles = *job().edgeStyleSet;
            return property(
                "EdgeStyles",
                {{"edgeStyleSet", styles.id.toString(QUuid::WithoutBraces).toStdString()},
                 {"edgeStyles", {styles.getFinishedStyle().styleId}},
                 {"primaryEdgeName", property("Text", "Bullnose")}});
        }
        case FieldType::Checkbox:
            return isOn;
        case FieldType::ToggleSwitch:
            // A switch that governs no fields is a plain Bool. One that does becomes a Properties
            // object with isOn inside.
            return field.onProperties.empty() ? isOn : nested(field.onProperties, {{"isOn", isOn}});
        case FieldType::RadioOptions: {
            // The remainder keeps any option number in range at every level, as the same number is
            // handed down to nested groups. Option 5 takes the third of three choices and the
            // second of two.
            const auto &[name, fields] = field.optionProperties[option % field.optionProperties.size()];
            return nested(fields, {{"radioOption", property("Text", name.toStdString())}});
        }
        case FieldType::Section:
            return nested(field.properties);
        // A new field type makes the tests fail here until it has a sample value, instead of going
        // untested.
        default:
            ADD_FAILURE() << field.fieldNameId.toStdString() << " has a type without a field";
            return {};
        }
    }
    Json filledForm(const char *category, std::size_t option = 0)
    {
        // filled() wraps the whole form like a field, as type and value, but a stored form holds
        // only the inner part. The extra property has no field in any template, so a save or a
        // reset must carry it along unseen.
        Json properties = filled(sources->forms.at(category).fields, option)["value"];
        properties["ofALaterVersion"] = {{"type", "Text"}, {"value", "kept"}};
        return {{"name", category}, {"properties", properties}};
    }
    // The four cutouts differ in their option number, which gives them different kinds and shapes.
    // Tests address them by index, so their order matters: index 0 is the sink and index 3 the one
    // with a circle.
    Json filledDetails()
    {
        return {
            {"account", filledForm("Account")},
            {"customer", filledForm("Customer")},
            {"jobInfo", filledForm("JobInfo")},
            {"checklist", filledForm("Checklist")},
            {"categories",
             {{"Splash", {{{"name", "Splash"}, {"properties", Json::object()}}}}, // of a later version
              {"Tearout", {filledForm("Tearout")}},
              {"Cutout",
               {filledForm("Cutout", 0), filledForm("Cutout", 1), filledForm("Cutout", 2),
                filledForm("Cutout", 5)}},
              {"Material", {filledForm("Material")}}}},
            {"formatVersion", "1.0.0"}};
    }

    std::shared_ptr<const DetailsSources> sources;
};

} // namespace

TEST_F(JobDetailsTest, OnlyWhatTheUserChangesChanges)
{
    store(filledDetails());
    const Json before = stored();
    // First a save without any edit: merely loading the record into fields and writing it back
    // must not alter a value, an unknown property or an unknown category.
    JobDetails untouched({job(), sources});
    EXPECT_TRUE(untouched.check());
    ASSERT_TRUE(untouched.save());
    EXPECT_EQ(stored().dump(1), before.dump(1));

    // The last cutout is of another kind, with a circle, and lies two levels down.
    JobDetails details({job(), sources});
    auto *cutouts = qobject_cast<DetailsEntries *>(details.entries()[1]);
    const auto *sink = cutouts->index(0).data().value<QObject *>();
    const auto *quantity = sink->findChild<DetailsField *>("Cutout.cutoutType.quantity");
    EXPECT_EQ(quantity->value().toLongLong(), 5000000000);
    const auto *other = cutouts->index(3).data().value<QObject *>();
    const QString path = "Cutout.cutoutType.cutoutShape.cutoutShapeCircularSize";
    // Fields are found by object name, which joins the names from the form down with dots. A part
    // such as length or city changes one piece of a value and leaves the rest.
    other->findChild<DetailsField *>(path)->setPart("length", 2.5);
    details.account()->findChild<DetailsField *>("Account.name")->setValue("Lee");
    details.info()->findChild<DetailsField *>("JobInfo.address")->setPart("city", "Dale");
    ASSERT_TRUE(details.save());
    QStringList changed;
    // Json::diff gives a JSON Patch with one operation for each difference, so the three expected
    // lines also prove that nothing else was touched. The size ends in value twice: the outer one
    // is the field's, the inner one the number beside a possible unit.
    for (const Json &change : Json::diff(before, stored()))
        changed << QString::fromStdString(change["path"].get<std::string>() + " " + change["value"].dump());
    EXPECT_EQ(
        changed.join('\n').toStdString(),
        "/account/properties/name/value \"Lee\"\n"
        "/jobInfo/properties/address/value/city \"Dale\"\n"
        "/categories/Cutout/3/properties/cutoutType/value/cutoutShape/value/cutoutShapeCircularSize/value/"
        "value "
        "2.5");
}

TEST_F(JobDetailsTest, AnOptionOfALaterVersionKeepsItsFields)
{
    Json all = filledDetails();
    // A reference into all, so the name of the option has to be changed before all is stored. The
    // fields of the sink stay beside it, now under an option that the template does not know.
    Json &cutout = all["categories"]["Cutout"][0]["properties"]["cutoutType"]["value"];
    cutout["radioOption"]["value"] = "cutoutDrain";
    store(all);
    const Json before = stored();
    JobDetails details({job(), sources});
    auto *cutouts = qobject_cast<DetailsEntries *>(details.entries()[1]);
    auto *type = cutouts->index(0).data().value<QObject *>()->findChild<DetailsField *>("Cutout.cutoutType");
    // Going to a known option and back must not cost the unknown one its fields, even though no
    // form exists to show them.
    type->setValue("cutoutSink");
    type->setValue("cutoutDrain"); // which the list still offers
    ASSERT_TRUE(details.save());
    EXPECT_EQ(stored().dump(1), before.dump(1));
}

TEST_F(JobDetailsTest, AResetLeavesTheJobItselfAndWhatHasNoField)
{
    store(filledDetails());
    job().entity.notes = "Ring twice";
    JobDetails details({job(), sources});
    details.reset();
    ASSERT_TRUE(details.save());
    const Json after = stored();
    EXPECT_EQ(
        after["account"]["properties"].dump(),
        R"({"name":{"type":"Text","value":""},)"
        R"("phone":{"type":"PhoneUS","value":""},"ofALaterVersion":{"type":"Text","value":"kept"}})");
    // Filled as true, so false shows that the reset reached into a nested section.
    EXPECT_EQ(after["checklist"]["properties"]["section1"]["value"]["sinksOnSite"]["value"], false);
    EXPECT_NE(after["jobInfo"]["properties"]["templateDate"]["value"], "2024-05-06T07:08:09.1234567Z");
    // Tearout, Cutout and Material lose their entries and vanish as categories. Splash, which the
    // templates do not know, is all that remains.
    EXPECT_EQ(after["categories"].size(), 1u) << "one of a later version";
    EXPECT_EQ(job().entity.name, "Kitchen");
    EXPECT_EQ(job().entity.notes, "Ring twice");
}

TEST_F(JobDetailsTest, WhatIsNoLongerOfferedIsToldInFull)
{
    store(filledDetails());
    openDialog();
    ui().settled("detailsName");
    for (const char *choice : {"JobInfo.pickupLocation", "JobInfo.templatedBy", "JobInfo.address.state"}) {
        int told = 0;
        // The class is asked for by name because QQuickText is not part of Qt's public headers.
        // Exactly one text must carry the remark, and it must not be cut short.
        for (const QQuickItem *text : ui().item(choice)->findChildren<QQuickItem *>())
            if (text->inherits("QQuickText")
                && text->property("text").toString().endsWith("(not in the list)")) {
                ++told;
                EXPECT_FALSE(text->property("truncated").toBool()) << choice;
            }
        EXPECT_EQ(told, 1) << choice;
    }
}

TEST_F(JobDetailsTest, WhatIsGoneFromTheJobGoesAtTheNextSave)
{
    store(filledDetails());
    EXPECT_TRUE(QCoro::waitFor(job().deleteDrawing(job().drawings()[0])));
    JobDetails details({job(), sources});
    ASSERT_TRUE(details.save());
    const Json pages = stored()["categories"]["Material"][0]["properties"]["drawings"]["value"];
    // The record named both drawings. With the first one deleted, the former second has moved up
    // to position 0, so id(0) is the one that should be left, here and in the cutout's location.
    EXPECT_EQ(pages.dump(), Json({id(0)}).dump());
    const Json location
        = stored()["categories"]["Cutout"][0]["properties"]["cutoutType"]["value"]["location"]["value"];
    EXPECT_EQ(location.dump(), Json({id(0)}).dump());
}

// A kitchen sink, from an empty form to the stored record
TEST_F(JobDetailsTest, ACutoutIsEntered)
{
    settings.general.set("uomMode", int(UnitType::DecimalInches)); // drawings show them without decimals
    openDialog();
    ui().click("tab3");
    ui().click("addEntry");
    const QString sink = "Cutout.cutoutType.";
    const auto enter = [&](const QString &field, const QString &text) {
        ui().click(sink + field);
        ui().type(text);
    };
    // Enters a number on the keypad that opens with the field. Return accepts it, and the wait
    // keeps the next click from landing while the keypad is still there.
    const auto press = [&](const QString &field, std::initializer_list<const char *> keys) {
        ui().click(sink + field);
        for (const char *key : keys)
            ui().click(key);
        ui().key(Qt::Key_Return);
        ASSERT_TRUE(ui().waitGone("keyEnter"));
    };
    enter("brand", "B");
    enter("model", "M");
    press("quantity", {"key2"});
    // The switch comes first, since the reveal belongs to the fields that it governs.
    ui().click(sink + "undermount.switch");
    ui().click(sink + "undermount.reveal.sign");
    ui().key(Qt::Key_Up);
    ui().key(Qt::Key_Return);
    press("undermount.reveal", {"key1"});
    press("size.height", {"key9", "key.", "key5"});
    settings.general.set("uomMode", int(UnitType::Millimeters));
    // The unit is only a matter of display: 9.5 inches times 25.4 is 241.3 mm, and switching back
    // must not change the height.
    EXPECT_EQ(ui().item(sink + "size.height")->property("text"), "241.3 mm");
    settings.general.set("uomMode", int(UnitType::DecimalInches));
    // Folding the entry shows its summary line. The width was never entered and reads as 0.
    ui().click("fold0");
    EXPECT_EQ(
        ui().item("line0")->property("text").toString().toStdString(),
        "Sink (B, M) - Cutout size 9.5\" x 0\"");
    ui().click("confirm");
    ASSERT_TRUE(ui().waitGone("detailsTabs"));

    const Json cutout = stored()["categories"]["Cutout"][0]["properties"]["cutoutType"]["value"];
    EXPECT_EQ(cutout["radioOption"]["value"], "cutoutSink");
    EXPECT_EQ(cutout["quantity"]["value"], 2);
    // Stored in centimetres whatever the display shows: 1 inch is 2.54, and the sign chosen before
    // makes it negative.
    EXPECT_EQ(cutout["undermount"]["value"]["reveal"]["value"]["value"], -2.54);
}

TEST_F(JobDetailsTest, WhoMayOnlyLookSeesEmptyOnes)
{
    UserState &user = const_cast<UserState &>(*services.store.user); // as if signed in with fewer rights
    // The rights are replaced after the page has opened and name only the job, with r. The dialog
    // may thus open, but confirming has to fail and leave the job without a record.
    user.access = Access(
        company.db, user.company, {},
        {{company.userId, company.companyId, 0, {}, {{int(EntityType::Job), "r"}}}});
    openDialog();
    ui().click("confirm");
    EXPECT_TRUE(QTest::qWaitFor([&] { return ui().has("dialogError"); })) << "it cannot be stored";
    EXPECT_TRUE(job().entity.jobDetailsId.isNull());
}

TEST_F(JobDetailsTest, AFavouriteInAnotherUnitIsTakenAsItIs)
{
    settings.designer.set(
        "JobDetails_thickness_Uom",
        QVariantList{QVariantMap{{"Value", 1.5}, {"UomType", int(UnitType::Millimeters)}}});
    openDialog();
    ui().click("tab2");
    ui().click("addEntry");
    ui().click("Material.thickness"); // in cm
    // The 3 must be replaced by the favourite and not joined to it. The favourite keeps its own
    // unit, so 1.5 mm is stored as 1.5 with that unit and not as 0.15 cm.
    ui().click("key3");
    ui().click("favorite0");
    ASSERT_TRUE(ui().waitGone("keyEnter"));
    ui().click("confirm");
    ASSERT_TRUE(ui().waitGone("detailsTabs"));
    const Json thickness = stored()["categories"]["Material"][0]["properties"]["thickness"]["value"];
    EXPECT_EQ(thickness.dump(), R"({"value":1.5,"uom":3})");
}

TEST_F(JobDetailsTest, HastyTapsAndReturnDoNothingTwiceOrTooSoon)
{
    openDialog();
    ui().tap("tab3");
    Ui hasty = ui();
    // The place is looked up once, so that both taps hit the same spot with nothing awaited
    // between them.
    const QPoint add = hasty.settled("addEntry");
    QGuiApplication::styleHints()->setMouseDoubleClickInterval(5000); // a busy computer taps late
    hasty.tap(add);
    hasty.tapAgain(add);
    ASSERT_TRUE(ui().item("fields0"));
    // Gives a wrongly added second entry time to appear before its absence is checked. The wait
    // after Return below does the same for a dialog that would close too soon.
    Ui::rest(100);
    EXPECT_FALSE(ui().has("entry1"));
    ui().click("tab0");
    ui().click("detailsReference");
    ui().type("b");
    ui().key(Qt::Key_Return);
    Ui::rest(200);
    EXPECT_TRUE(ui().has("detailsTabs"));
    EXPECT_EQ(job().entity.reference, "A-104");
}

// Also one that is higher than the dialog
TEST_F(JobDetailsTest, ANewCutoutComesIntoSight)
{
    openDialog();
    ui().tap("tab3");
    const auto comesIntoSight = [&](const char *entry) {
        ASSERT_TRUE(ui().item(entry));
        EXPECT_TRUE(QTest::qWaitFor([&] {
            // Measured from the top of the button to the top of the entry. Zero or less means that
            // the entry was scrolled past the button, 150 or more that it still lies too far down.
            const double below
                = ui().item(entry)->mapToScene({}).y() - ui().item("addEntry")->mapToScene({}).y();
            return below > 0 && below < 150;
        })) << entry;
    };
    for (const char *entry : {"entry0", "entry1", "entry2"}) {
        ui().tap("addEntry");
        comesIntoSight(entry);
    }
    // Emits the signal directly, without the waiting that a tap involves. Only the last of the
    // three has to end up in sight.
    for (int i = 0; i < 3; ++i) // faster than their forms are made
        QMetaObject::invokeMethod(ui().item("addEntry"), "clicked");
    for (const char *form : {"fields3", "fields4", "fields5"})
        ASSERT_TRUE(ui().item(form));
    comesIntoSight("entry5");
}

TEST_F(JobDetailsTest, ATabStaysInPlaceAfterOneTypedOnAnother)
{
    window->resize(1280, 800);
    openDialog();
    for (const char *tab : {"tab2", "tab3"}) {
        ui().tap(tab);
        ui().tap("addEntry");
        ASSERT_TRUE(ui().item("fields0"));
    }
    ui().tap("Cutout.cutoutType.brand");
    ui().type("B");
    ui().tap("tab2");
    ASSERT_TRUE(ui().item("Material.thickness"));
    // Had the list moved while the other tab was typed on, the head of the entry would have
    // slipped up towards the button or behind it.
    EXPECT_GT(ui().settled("fold0").y(), ui().settled("addEntry").y() + 48) << "its head is in sight";
}

TEST_F(JobDetailsTest, AFoldedFormTakesNoKeys)
{
    const ScreenReader keyboard;
    openDialog();
    ui().tap("tab2");
    ui().tap("addEntry");
    ui().tap("Material.brand");
    ui().type("Oak");
    EXPECT_EQ(keyboard.focused, QAccessible::EditableText);
    ui().tap("fold0");
    ASSERT_TRUE(ui().waitGone("fields0"));
    ui().type("x");
    // With the field gone, focus falls back to the dialog, so the x typed before goes nowhere.
    // Unfolding then has to show Oak and not Oakx.
    EXPECT_EQ(keyboard.focused, QAccessible::Dialog) << "an on-screen keyboard goes";
    ui().tap("fold0");
    EXPECT_TRUE(ui().shows("Material.brand", "Oak"));
}

TEST_F(JobDetailsTest, AFingerReachesAllTabsOnAnUprightTablet)
{
    openDialog();
    for (const QSize size : {QSize(640, 1024), QSize(800, 1280)}) {
        window->resize(size);
        // Starts in the middle, runs to the last tab and comes back to the first, so tabs at both
        // ends must be brought within reach at either size.
        for (const int tab : {2, 3, 4, 5, 1, 0}) {
            ui().tap("tab" + QString::number(tab));
            EXPECT_EQ(ui().item("detailsTabs")->property("currentIndex"), tab) << size.width();
        }
    }
    ui().tap("tab4");
    ui().tap("addEntry");
    EXPECT_TRUE(ui().item("fields0"));
}

TEST_F(JobDetailsTest, PagesAndEdgeStylesAreChosenFromTheJob)
{
    openDialog();
    ui().click("tab2");
    ui().click("addEntry");
    ui().click("Material.drawings.pagesAdd");
    // Page names count from 1 and id() from 0. Clicking page 2 before page 1 therefore has to be
    // stored as id(1), id(0): the order of picking is kept.
    ui().click("page2");
    ui().click("page1");
    ui().key(Qt::Key_Escape);
    const EdgeStyle &finished = job().edgeStyleSet->getFinishedStyle();
    const QString style = QString::number(finished.styleId);
    ui().click("Material.edgeStyleSelection.stylesAdd");
    ui().click("edgeStyle" + style);
    ui().key(Qt::Key_Escape);
    // A click on a style already added makes it the primary one, whose name is stored beside the
    // list of ids.
    ui().click("Material.edgeStyleSelection.styles" + style);
    ui().click("confirm");
    ASSERT_TRUE(ui().waitGone("detailsTabs"));

    const Json material = stored()["categories"]["Material"][0]["properties"];
    EXPECT_EQ(material["drawings"]["value"].dump(), Json({id(1), id(0)}).dump());
    const Json styles = material["edgeStyleSelection"]["value"];
    EXPECT_EQ(styles["edgeStyles"].dump(), Json({finished.styleId}).dump());
    EXPECT_EQ(styles["primaryEdgeName"]["value"], finished.name.toStdString());
}

TEST_F(JobDetailsTest, AJobWithoutNameIsStoredOnlyAfterAQuestion)
{
    openDialog();
    for (const char *field : {"detailsName", "detailsReference"}) {
        ui().click(field);
        ui().key(Qt::Key_A, Qt::ControlModifier);
        ui().key(Qt::Key_Backspace);
    }
    ui().click("tab1");
    ASSERT_TRUE(ui().waitGone("detailsReference"));
    ui().type("x"); // not into what is out of sight
    ui().click("confirm");
    // The open tab is 1, but the mistake lies on tab 0, where the name is. Cancelling the question
    // must leave the job as it was; only confirming it stores the empty name.
    EXPECT_EQ(ui().item("detailsTabs")->property("mistakes").toList(), QVariantList{0});
    ui().click("questionCancel");
    ASSERT_TRUE(ui().waitGone("questionCancel"));
    EXPECT_EQ(job().entity.name, "Kitchen");
    ui().click("confirm");
    ui().click("questionConfirm");
    ASSERT_TRUE(ui().waitGone("detailsTabs"));
    EXPECT_EQ(jobs::get(company.store, job().entity.id)->name, "");
}

TEST_F(JobDetailsTest, WhatCannotBeStoredStaysInTheDialog)
{
    openDialog();
    ui().click("detailsDescription");
    ui().type("Bar");
    // In this field of several lines Return starts a new line, which the stored text shows at the
    // end. In the reference field it does not.
    ui().key(Qt::Key_Return);
    ui().type("Island");
    // With its table renamed, the store cannot be written. The job in memory must not take over
    // the text either, and once the table is back the same dialog has to save it on a second try.
    EXPECT_TRUE(company.db.execute("alter table entity rename to elsewhere"));
    ui().click("confirm");
    EXPECT_TRUE(ui().item("dialogError"));
    EXPECT_TRUE(company.db.execute("alter table elsewhere rename to entity"));
    EXPECT_EQ(job().entity.description, "");
    ui().click("confirm");
    ASSERT_TRUE(ui().waitGone("detailsTabs"));
    EXPECT_EQ(jobs::get(company.store, job().entity.id)->description, "Bar\nIsland");
}

TEST_F(JobDetailsTest, TheWindowClosesOverWhatWasEnteredOnlyAfterAQuestion)
{
    QSignalSpy quits(&shell, &Shell::quit);
    store(filledDetails());
    const QString name = job().entity.name;
    openDialog();
    EXPECT_FALSE(shell.dialogs.hasUnsaved()) << "it was only opened";
    ui().click("detailsName");
    ui().type("x");
    EXPECT_FALSE(shell.mayClose());
    ASSERT_TRUE(ui().item("question"));
    ui().click("cancel");
    // The question and the dialog both have buttons named cancel and confirm. The question must be
    // gone before the next click, or that click could reach the wrong one.
    ASSERT_TRUE(ui().waitGone("question"));
    ui().click("confirm");
    ASSERT_TRUE(ui().waitGone("detailsTabs"));
    EXPECT_EQ(job().entity.name, name + "x");

    openDialog();
    ui().click("tab2");
    ui().click("addEntry");
    EXPECT_FALSE(shell.mayClose());
    ASSERT_TRUE(ui().item("question"));
    EXPECT_TRUE(quits.isEmpty());
    ui().click("confirm");
    ASSERT_TRUE(ui().waitGone("detailsTabs"));
    // The first signal follows the answer, but the job is still being stored then, so closing is
    // refused once more. The second comes by itself when that is done.
    EXPECT_EQ(quits.size(), 1);
    EXPECT_FALSE(shell.mayClose()) << "the job is stored first";
    EXPECT_TRUE(QTest::qWaitFor([&] { return quits.size() == 2; })) << "without another question";
}

// A slow computer is still at it when the user goes on.
TEST_F(JobDetailsTest, AHalfMadeDialogGoesBeforeItsModel)
{
    openDialog(); // its files are read only once
    ui().click("cancel");
    ASSERT_TRUE(ui().waitGone("detailsTabs"));
    const QSignalSpy warnings(&engine, &QQmlEngine::warnings);
    QQmlIncubationController maker;
    // With this controller the dialog is built only when the loop below says so, which lets the
    // page change at a chosen point of its making.
    engine.setIncubationController(&maker);
    std::atomic<bool> goesOn = false; // one step at a time
    // Each round allows 250 steps more than the last, so the dialog is interrupted at a later
    // stage each time. The page change is queued and arrives during the short rest. A binding that
    // outlives its model would raise a QML warning, and those are counted.
    for (int steps = 250; !shell.dialogs.isOpen(); steps += 250) { // until it is made in time
        QMetaObject::invokeMethod(page->action("jobDetails"), "trigger");
        ASSERT_TRUE(QTest::qWaitFor([&] { return maker.incubatingObjectCount() > 0; }));
        for (int i = 0; i < steps; ++i)
            maker.incubateWhile(&goesOn);
        QMetaObject::invokeMethod(&shell, [this] { shell.dialogs.pageChanged(); }, Qt::QueuedConnection);
        Ui::rest(10);
    }
    EXPECT_EQ(warnings.count(), 0);
}

TEST_F(JobDetailsTest, AJobHasOneRecordOnly)
{
    const auto records
        = [&] { return *entities::count(company.store, {job().entity.id, {EntityType::JobDetail}}); };
    store(filledDetails());
    // The job now names a record that does not exist, while the real one still lies below it.
    // Opening the dialog has to find that one and correct the job, even when the user cancels.
    const QUuid known = std::exchange(job().entity.jobDetailsId, QUuid::createUuid());
    openDialog();
    ui().click("cancel");
    ASSERT_TRUE(ui().waitGone("detailsTabs"));
    EXPECT_EQ(job().entity.jobDetailsId, known) << "while the one that it named has gone";

    store({{"account", {{"name", "Account"}, {"properties", {{"x", {{"type", "Later"}, {"value", 1}}}}}}}});
    QMetaObject::invokeMethod(page->action("jobDetails"), "trigger");
    EXPECT_TRUE(QTest::qWaitFor([&] { return page->toasts()->rowCount() > 0; })) << "it cannot be read";
    EXPECT_FALSE(ui().has("detailsTabs"));
    // The unreadable record came in addition to the first. Neither may be dropped, and no third
    // one made in its place.
    EXPECT_EQ(records(), 2);
}

TEST_F(JobDetailsTest, WhoOnlyLooksLeavesTheJobAsItWas)
{
    // Writes that are still pending from setting up the job would raise the revision later and
    // look as if the dialog had caused them.
    ASSERT_TRUE(job().waitUntilSaved());
    const auto row = [&] { return *entities::get<Entity>(company.store, job().entity.id); };
    const Entity before = row();
    openDialog();
    ui().click("cancel");
    ASSERT_TRUE(ui().waitGone("detailsTabs"));
    ASSERT_TRUE(job().waitUntilSaved());
    EXPECT_EQ(row().localRevision, before.localRevision);
    EXPECT_EQ(row().updatedAt, before.updatedAt);

    openDialog();
    ui().click("detailsName");
    ui().type("x");
    ui().click("confirm");
    ASSERT_TRUE(ui().waitGone("detailsTabs"));
    // Read from the store and not from the job in memory, to show that the saved job itself names
    // a record that exists.
    const QUuid named = jobs::get(company.store, job().entity.id)->jobDetailsId;
    EXPECT_TRUE(jobDetails::get(company.store, named));
}

// No form that comes with the program requires anything, but a shop's own may.
TEST_F(JobDetailsTest, RequiredFieldsTellWhatTheyMiss)
{
    const QString phone = sources->forms.at("Account").fields.properties[1].validation;
    const auto length = [](double value) { return QVariantMap{{"length", value}, {"sign", 1}}; };
    const auto size = [](double height) { return QVariantMap{{"height", height}, {"width", 2}}; };
    // Each pair is checked against the same form, so minLength 3 rejects ab, while a text of
    // several lines passes with a single letter. A size fails when just one side is 0. A phone
    // number may be empty but not incomplete.
    const struct {
        FieldType type;
        QVariant wrong, right;
    } cases[]
        = {{FieldType::Text, "ab", "abc"},
           {FieldType::MultilineText, "", "a"},
           {FieldType::PhoneUS, "5555550142", "(555) 555-0142"},
           {FieldType::PhoneUS, "55555", ""},
           {FieldType::IntegerNumber, 0, 1},
           {FieldType::FloatNumberUom, length(0), length(0.5)},
           {FieldType::FloatNumberArea, 0, 0.5},
           {FieldType::Size, size(0), size(1)}};
    for (const auto &each : cases) {
        TemplateField form;
        form.type = each.type;
        form.minLength = 3;
        form.validation = phone;
        // The field sees later changes to form, as setting required below shows, so form has to
        // outlive it.
        DetailsField field(form, {job(), sources});
        field.setValue(each.wrong);
        EXPECT_TRUE(field.check()) << "not required";
        form.required = true;
        EXPECT_FALSE(field.check()) << each.wrong.toString().toStdString();
        EXPECT_FALSE(field.error().isEmpty());
        field.setValue(each.right);
        EXPECT_TRUE(field.check()) << each.right.toString().toStdString();
    }
}
