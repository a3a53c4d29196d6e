/*
 * Opens a QML file that has a window as its root, with a SampleJob behind it under the name
 * samples. The job, the theme and the context property are all in place before the file is loaded,
 * because its bindings read them at once. It then runs until it is closed, or saves a picture and
 * ends.
 */
#include "SampleJob.h"
#include "ui/Ui.h"

#include <QCommandLineParser>
#include <QGuiApplication>
#include <QQmlApplicationEngine>
#include <QQmlComponent>
#include <QQmlContext>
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
         {"pages", "how many pages the sample job has", "number", "12"},
         {"page", "show another file, with a window as its root", "file", "qrc:/gallery/Gallery.qml"}});
    arguments.addHelpOption();
    arguments.process(app);
    vardel::prepareUi();

    // Declared before the engine, so it is destroyed after it and the QML objects do not outlive
    // their data.
    vardel::SampleJob job(arguments.value("pages").toInt(), arguments.value("theme") == "dark");
    QQmlApplicationEngine engine;
    vardel::prepareEngine(engine);
    if (arguments.value("theme") == "dark") {
        // The theme is a QML singleton, so a throwaway object sets it from within the engine. It
        // can be deleted at once, as the singleton keeps the value.
        QQmlComponent dark(&engine);
        dark.setData(
            "import Vardel.Ui; import QtQml; QtObject { Component.onCompleted: Theme.dark = true }", {});
        delete dark.create();
    }
    engine.rootContext()->setContextProperty("samples", &job);
    engine.load(QUrl::fromUserInput(arguments.value("page"), ".", QUrl::AssumeLocalFile));
    auto *window
        = engine.rootObjects().isEmpty() ? nullptr : qobject_cast<QQuickWindow *>(engine.rootObjects()[0]);
    if (!window)
        return 1;

    const auto picture = arguments.value("picture");
    // The delay gives the window time to appear and render before it is grabbed. The exit code
    // tells whether the picture was saved.
    if (!picture.isEmpty())
        QTimer::singleShot(800, window, [&] { app.exit(window->grabWindow().save(picture) ? 0 : 1); });
    return app.exec();
}
