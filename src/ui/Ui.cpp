#include "ui/Ui.h"

#include <QFontDatabase>
#include <QGuiApplication>
#include <QQmlEngine>
#include <QQuickStyle>

// Generated. The call keeps the linker from dropping the registration of this static library.
extern void qml_register_types_Vardel_Ui();

namespace vardel {

void prepareUi()
{
    QQuickStyle::setStyle("Basic");
    for (const char *font :
         {"OpenSans-Regular", "OpenSans-Semibold", "OpenSans-Bold", "MaterialIcons-Regular"})
        QFontDatabase::addApplicationFont(QString(":/fonts/%1.ttf").arg(font));
    QGuiApplication::setFont(QFont("Open Sans"));
    qml_register_types_Vardel_Ui();
}

void prepareEngine(QQmlEngine &engine)
{
    engine.addImportPath(":/qml");
}

} // namespace vardel
