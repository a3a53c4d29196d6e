#include "ui/Ui.h"

#include <QGuiApplication>
#include <QQmlApplicationEngine>

int main(int argc, char *argv[])
{
    QGuiApplication app(argc, argv);
    vardel::prepareUi();
    QQmlApplicationEngine engine;
    vardel::prepareEngine(engine);
    engine.load(QUrl("qrc:/qml/Vardel/Ui/Main.qml"));
    return app.exec();
}
