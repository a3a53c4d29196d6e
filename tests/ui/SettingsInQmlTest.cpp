/*
 * Passes settings between C++ and QML through a script and checks that lists, maps and numbers
 * keep their kind, both in memory and in the text of content().
 */
#include "session/settings/AppSettings.h"

#include <QQmlEngine>
#include <gtest/gtest.h>

using namespace vardel;

TEST(SettingsInQml, ValuesKeepTheirKind)
{
    AppSettings settings;
    QQmlEngine engine;
    // The object is a member of settings, so the engine's garbage collector must not delete it.
    QQmlEngine::setObjectOwnership(&settings.designer, QQmlEngine::CppOwnership);
    engine.globalObject().setProperty("designer", engine.newQObject(&settings.designer));
    const QJSValue sum = engine.evaluate(R"(
        designer.change("uxFloatFavorites", [1, 2.5]);
        designer.change("names", {"a": "Shop"});
        designer.change("uxActionBarSize", undefined);
        designer.value("uxFloatFavorites")[1] + designer.value("uxActionBarSize"))");
    // 2.5 is the list's second value, so uxActionBarSize reads as 1 after it was given undefined.
    EXPECT_EQ(sum.toNumber(), 3.5);
    EXPECT_EQ(settings.designer.getArray<float>("uxFloatFavorites"), QList<float>({1, 2.5}));
    EXPECT_EQ(settings.designer.get<QVariantMap>("names"), QVariantMap({{"a", "Shop"}}));
    EXPECT_TRUE(settings.content().contains(R"("uxFloatFavorites":[1,2.5])")) << settings.content().data();
    settings.designer.change("uxActionBarSize", 0.0); // so does QML tell of some whole numbers
    EXPECT_TRUE(settings.content().contains(R"("uxActionBarSize":0,)")) << settings.content().data();
}
