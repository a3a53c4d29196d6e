#include "ui/Ui.h"

#include <QFontDatabase>
#include <QGuiApplication>
#include <QQmlEngine>
#include <QQuickStyle>
#include <QQuickWindow>

// Generated. The call keeps the linker from dropping the registration of this static library.
extern void qml_register_types_Vardel_Ui();

namespace vardel {

void prepareUi()
{
    QQuickStyle::setStyle("Basic");
    QQuickWindow::setTextRenderType(
        QQuickWindow::NativeTextRendering); // sharper at the sizes of bars and labels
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
