#include "app/platform/TypedText.h"

#include <QQmlComponent>
#include <QQmlEngine>
#include <gtest/gtest.h>

namespace vardel {

namespace {

class TypedTextTest : public testing::Test
{
protected:
    std::unique_ptr<QObject> field(const QByteArray &properties)
    {
        QQmlComponent component(&_engine);
        component.setData("import QtQuick; " + properties, {});
        return std::unique_ptr<QObject>(component.create());
    }
    static std::string text(const std::unique_ptr<QObject> &field)
    {
        return field->property("text").toString().toStdString();
    }
    static std::string composed(const std::unique_ptr<QObject> &field)
    {
        return field->property("preeditText").toString().toStdString();
    }

private:
    QQmlEngine _engine;
};

} // namespace

TEST_F(TypedTextTest, AWordIsComposedAndThenTextOnce)
{
    for (const QByteArray kind : {"TextInput", "TextEdit"}) {
        SCOPED_TRACE(kind.toStdString());
        const auto name = field(kind + " { text: 'Ana'; Component.onCompleted: cursorPosition = 3 }");
        TypedText{.composed = "´", .cursor = 1}.enter(name.get());
        EXPECT_EQ(text(name), "Ana");
        EXPECT_EQ(composed(name), "´");
        TypedText{.text = "é", .composed = "´"}.enter(name.get());
        EXPECT_EQ(text(name), "Anaé");
        EXPECT_EQ(composed(name), "´");
        TypedText{}.enter(name.get());
        EXPECT_EQ(text(name), "Anaé");
        EXPECT_EQ(composed(name), "");
    }
}

TEST_F(TypedTextTest, DeletesWholeCharactersBesideTheCursor)
{
    const struct {
        const char *field;
        TypedText typed;
        const char *left;
    } cases[] = {
        {"TextInput { text: 'Müll'; Component.onCompleted: cursorPosition = 2 }", {.bytesBefore = 2}, "Mll"},
        {"TextInput { text: 'Müll'; Component.onCompleted: cursorPosition = 2 }",
         {.bytesBefore = 1},
         "Mll"}, // meant one character
        {"TextInput { text: 'Müll'; Component.onCompleted: cursorPosition = 1 }",
         {.bytesBefore = 1, .bytesAfter = 1},
         "ll"},
        {"TextInput { text: 'Müll'; Component.onCompleted: cursorPosition = 0 }", {.bytesBefore = 1}, "Müll"},
        {"TextInput { text: 'Müll'; Component.onCompleted: cursorPosition = 4 }",
         {.text = "er", .bytesBefore = 3},
         "Mer"},
        {"TextEdit { text: 'a\\nb'; Component.onCompleted: cursorPosition = 2 }", {.bytesBefore = 1}, "ab"},
        {"TextInput { text: 'üü'; echoMode: TextInput.Password; Component.onCompleted: cursorPosition = 2 }",
         {.bytesBefore = 1},
         "ü"},
        {"TextInput { text: 'Müll'; Component.onCompleted: select(1, 3) }", {.bytesBefore = 1}, "Ml"}};
    for (const auto &each : cases) {
        const auto changed = field(each.field);
        each.typed.enter(changed.get());
        EXPECT_EQ(text(changed), each.left) << each.field;
    }
}

TEST_F(TypedTextTest, OfAPasswordOnlyTheLengthIsTold)
{
    const auto secret = field("TextInput { text: 'secret'; echoMode: TextInput.Password; "
                              "Component.onCompleted: cursorPosition = 2 }");
    const TextAround around(secret.get());
    EXPECT_EQ(around.before.toStdString() + "|" + around.after.toStdString(), "**|****");
}

} // namespace vardel
