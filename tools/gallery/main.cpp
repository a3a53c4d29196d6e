#include "ui/Ui.h"

#include <QCommandLineParser>
#include <QGuiApplication>
#include <QQmlApplicationEngine>
#include <QQmlComponent>
#include <QQuickWindow>
#include <QTimer>

// Shows every control of the kit in its states: gallery [--theme dark] [--picture FILE]
int main(int argc, char *argv[])
{
    QGuiApplication app(argc, argv);
    QCommandLineParser arguments;
    arguments.addOptions(
        {{"theme", "light or dark", "name", "light"},
         {"picture", "save a picture and end", "file"},
         {"page", "show another file, with a window as its root", "file", "qrc:/gallery/Gallery.qml"}});
    arguments.addHelpOption();
    arguments.process(app);
    vardel::prepareUi();

    QQmlApplicationEngine engine;
    vardel::prepareEngine(engine);
    if (arguments.value("theme") == "dark") {
        QQmlComponent dark(&engine);
        dark.setData(
            "import Vardel.Ui; import QtQml; QtObject { Component.onCompleted: Theme.dark = true }", {});
        delete dark.create();
    }
    engine.load(QUrl::fromUserInput(arguments.value("page"), ".", QUrl::AssumeLocalFile));
    auto *window
        = engine.rootObjects().isEmpty() ? nullptr : qobject_cast<QQuickWindow *>(engine.rootObjects()[0]);
    if (!window)
        return 1;

    const auto picture = arguments.value("picture");
    if (!picture.isEmpty())
        QTimer::singleShot(800, window, [&] { app.exit(window->grabWindow().save(picture) ? 0 : 1); });
    return app.exec();
}
