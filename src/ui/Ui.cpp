#include "ui/Ui.h"

#include "ui/designer/FilePictures.h"

#include <QFile>
#include <QFontDatabase>
#include <QGuiApplication>
#include <QQmlEngine>
#include <QQmlIncubationController>
#include <QQuickStyle>
#include <QQuickWindow>
#include <QStringEncoder>
#include <cmath>

// Generated. The call keeps the linker from dropping the registration of this static library.
extern void qml_register_types_Vardel_Ui();

namespace vardel {

namespace {

// Makes asynchronous pages piece by piece, so that the window stays fluent, but without a pause: the
// controller that windows bring takes a third of each frame only, as long as anything moves.
class PageMaker : public QObject, public QQmlIncubationController
{
public:
    using QObject::QObject;

private:
    void incubatingObjectCountChanged(int count) override
    {
        if (count > 0 && _timer == 0)
            _timer = startTimer(0);
        else if (count == 0 && _timer != 0)
            killTimer(std::exchange(_timer, 0));
    }
    void timerEvent(QTimerEvent *) override { incubateFor(5); }

    int _timer = 0;
};

// Under a name of its own: else an installed font of that name would be taken, which may lack icons or be a
// packed one that takes long to open.
void addIconFont()
{
    QFile file(":/fonts/MaterialIcons-Regular.ttf");
    QByteArray font = file.open(QFile::ReadOnly) ? file.readAll() : QByteArray();
    QStringEncoder encode(QStringEncoder::Utf16BE);
    const QByteArray from = encode(QStringLiteral("Material Icons")),
                     to = encode(QStringLiteral("Vardel Symbols"));
    QFontDatabase::addApplicationFontFromData(font.replace(from, to)); // of the same length
}

} // namespace

void prepareUi()
{
    // Qt keeps compiled pages from one start to the next, also after a part of them has changed: a page that
    // no longer fits its parts does not open.
    qputenv("QML_DISABLE_DISK_CACHE", "1");
    QQuickStyle::setStyle("Basic");
    // Native texts are sharper at the sizes of bars and labels. Their letters stand on whole pixels only,
    // which at a scale such as 150 % leaves uneven gaps and strokes.
    const double scale = qGuiApp->devicePixelRatio();
    QQuickWindow::setTextRenderType(
        scale == std::floor(scale) ? QQuickWindow::NativeTextRendering : QQuickWindow::QtTextRendering);
    for (const char *font : {"OpenSans-Regular", "OpenSans-Semibold", "OpenSans-Bold"})
        QFontDatabase::addApplicationFont(QString(":/fonts/%1.ttf").arg(font));
    addIconFont();
    QGuiApplication::setFont(QFont("Open Sans"));
    qml_register_types_Vardel_Ui();
}

void prepareEngine(QQmlEngine &engine)
{
    engine.addImportPath(":/qml");
    engine.addImageProvider("files", new FilePictures);
    engine.setIncubationController(new PageMaker(&engine));
}

} // namespace vardel
