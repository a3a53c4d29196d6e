#include "ui/Ui.h"

#include <QCommandLineParser>
#include <QGuiApplication>
#include <QQmlEngine>
#include <QQuickView>
#include <QTimer>

// Shows every control of the kit in its states: gallery [--theme dark] [--picture FILE]
int main(int argc, char *argv[])
{
    QGuiApplication app(argc, argv);
    QCommandLineParser arguments;
    arguments.addOptions(
        {{"theme", "light or dark", "name", "light"},
         {"picture", "save a picture and end", "file"},
         {"page", "a QML file in place of the gallery", "file", "qrc:/gallery/Gallery.qml"}});
    arguments.addHelpOption();
    arguments.process(app);
    vardel::prepareUi();

    QQuickView view;
    vardel::prepareEngine(*view.engine());
    view.setInitialProperties({{"dark", arguments.value("theme") == "dark"}});
    view.setSource(QUrl::fromUserInput(arguments.value("page"), ".", QUrl::AssumeLocalFile));
    if (view.status() != QQuickView::Ready)
        return 1;
    view.setTitle("Gallery");
    view.show();

    const auto picture = arguments.value("picture");
    if (!picture.isEmpty())
        QTimer::singleShot(800, &view, [&] { app.exit(view.grabWindow().save(picture) ? 0 : 1); });
    return app.exec();
}
