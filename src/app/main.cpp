#include "app/Application.h"
#include "app/UnhandledExceptions.h"
#include "app/platform/Mouse.h"
#include "app/platform/Screens.h"
#include "app/platform/SingleInstance.h"
#include "app/platform/TextInput.h"
#include "session/Services.h"
#include "ui/Ui.h"

#include <QApplication>
#include <QCommandLineParser>
#include <QDir>
#include <QIcon>
#include <QMessageBox>
#include <QOpenGLContext>
#include <QScreen>
#include <QStandardPaths>

#include <malloc.h>
#include <optional>
#include <unistd.h>
#include <vector>

using namespace vardel;

// Saves the first page that waits for the user, and ends.
static void savePicture(Application &program, const QString &file)
{
    QTimer::singleShot(400, &program, [&program, file] {
        const bool isBusy = program.shell().page() == "start" && program.startPage().isBusy();
        if (isBusy)
            return savePicture(program, file);
        QCoreApplication::exit(program.window()->grabWindow().save(file) ? 0 : 1);
    });
}

// A variable of the environment as Qt shall find it. Programs that this one starts have the old value.
class Variable
{
public:
    Variable(const char *name, const QByteArray &value)
        : _name(name)
        , _before(qgetenv(name))
    {
        set(value);
    }
    ~Variable() { set(_before); }

private:
    void set(const QByteArray &value) { value.isEmpty() ? qunsetenv(_name) : qputenv(_name, value); }

    const char *_name;
    const QByteArray _before;
};

// What the desktop gives to a program that it starts: leave to come to the front.
static QByteArray activationToken()
{
    const QByteArray token = qgetenv("XDG_ACTIVATION_TOKEN");
    return token.isEmpty() ? qgetenv("DESKTOP_STARTUP_ID") : token;
}

// The desktop shows the program as still starting until a window comes with the token of the start.
static void endStart(Application &program, const QByteArray &token)
{
    if (token.isEmpty() || QGuiApplication::platformName() != "wayland")
        return;
    QObject::connect(
        program.window(), &QQuickWindow::frameSwapped, &program,
        [&program, token] {
            const Variable handedOn("XDG_ACTIVATION_TOKEN", token);
            program.window()->requestActivate();
        },
        Qt::ConnectionType(Qt::QueuedConnection | Qt::SingleShotConnection));
}

// Who starts the program from the desktop sees no terminal.
static int complain(const QString &sentence, bool isFromDesktop)
{
    qCritical("%s", qPrintable(sentence));
    if (isFromDesktop)
        QMessageBox::critical(nullptr, "Vardel", sentence);
    return 1;
}

// Under X11 the pointer is busy until a started program shows its first window.
static void endBusyPointer()
{
    if (QGuiApplication::platformName() != "xcb")
        return;
    QWindow window;
    window.setFlags(Qt::FramelessWindowHint | Qt::BypassWindowManagerHint);
    window.setGeometry(-2, -2, 1, 1); // off the screen
    window.show();
}

static double scaleThatFits()
{
    const QScreen *screen = QGuiApplication::primaryScreen();
    if (!screen)
        return 1;
    const QSize panels = QGuiApplication::platformName() == "wayland"
        ? QSize(0, 44) // the desktop's, of which nobody tells
        : screen->size() - screen->availableSize();
    return scaleThatFits(screen->size(), panels, screen->devicePixelRatio());
}

// Qt takes another scale only from its beginning.
static void openScreen(std::optional<QApplication> &app, int &argc, char **argv)
{
    const std::vector<char *> arguments(argv, argv + argc); // Qt takes its own ones out
    app.emplace(argc, argv);
    correctScreens();
    const double scale = scaleThatFits();
    if (scale == 1)
        return;
    const QByteArray wanted = qgetenv("QT_SCALE_FACTOR");
    const Variable fitting(
        "QT_SCALE_FACTOR", QByteArray::number(scale * (wanted.isEmpty() ? 1 : wanted.toDouble()), 'g', 17));
    app.reset();
    std::ranges::copy(arguments, argv);
    argc = int(arguments.size());
    app.emplace(argc, argv);
    correctScreens();
}

// Where the desktop hands words over to TextInput, Qt must neither take them as well, which newer versions
// can, nor ask ibus, which composes them: it would take them back.
static bool openScreenWithTextInput(std::optional<QApplication> &app, int &argc, char **argv)
{
    const QByteArray platform = qgetenv("QT_QPA_PLATFORM"), method = qgetenv("QT_IM_MODULE");
    const bool isOffered = (platform.isEmpty() || platform.startsWith("wayland")) && TextInput::isOffered();
    const bool isOurs = isOffered && (method.isEmpty() || method == "ibus");
    const Variable one("QT_IM_MODULE", isOurs ? "compose" : method);
    const Variable several("QT_IM_MODULES", isOurs ? QByteArray() : qgetenv("QT_IM_MODULES"));
    openScreen(app, argc, argv);
    return isOffered;
}

// Where OpenGL does not work, such as with a broken driver, the first window would end the program. Who has
// chosen what draws may know of a driver that hangs when it is asked.
static void drawWithoutOpenGl()
{
    if (!qEnvironmentVariableIsSet("QT_QUICK_BACKEND")
        && QQuickWindow::graphicsApi() == QSGRendererInterface::OpenGL && !QOpenGLContext().create())
        QQuickWindow::setGraphicsApi(QSGRendererInterface::Software);
}

int main(int argc, char *argv[])
{
    // Pictures that were spoiled on purpose: a drawing's pattern can end the program, a small photo claim all
    // memory.
    qputenv("QT_SVG_DEFAULT_OPTIONS", "1"); // SVG Tiny 1.2, which has no patterns
    qputenv("JPEGMEM", "1000M");
    // Else each of forty threads keeps memory of its own; with fewer pools the UI thread waits for others.
    mallopt(M_ARENA_MAX, 12);
    const QByteArray token = activationToken(); // before Qt removes it
    const bool isFromDesktop = !token.isEmpty() || qEnvironmentVariableIsSet("GIO_LAUNCHED_DESKTOP_FILE");
    std::optional<QApplication> app;
    const bool hasTextInput = openScreenWithTextInput(app, argc, argv);
    nameMouse();
    app->setApplicationName("Vardel");
    app->setApplicationVersion(VARDEL_VERSION);
    app->setDesktopFileName("vardel");
    app->setWindowIcon(QIcon(":/desktop/vardel.svg"));

    QCommandLineParser arguments;
    arguments.addHelpOption();
    arguments.addVersionOption();
    arguments.addOptions(
        {{"mock-devices", "Offer measuring heads that replay samples."},
         {"picture", "Save a picture of the first page that waits for the user, and end.", "file"}});
    arguments.addPositionalArgument("files", "Files to open.", "[files...]");
    arguments.process(*app);

    const QString dataFolder = QStandardPaths::writableLocation(QStandardPaths::AppDataLocation);
    QDir().mkpath(dataFolder);
    // The owner's folder, where root looks, too. XDG_RUNTIME_DIR differs under su and cron.
    SingleInstance instance(dataFolder, QStringLiteral("/run/user/%1/").arg(QFileInfo(dataFolder).ownerId()));
    switch (instance.start(arguments.positionalArguments(), token)) {
    case SingleInstance::First:
        break;
    case SingleInstance::HandedOver:
        endBusyPointer();
        return 0;
    case SingleInstance::NoAnswer:
        return complain("Vardel is already running, but isn't responding.", isFromDesktop);
    case SingleInstance::NoFolder:
        return complain(
            "Vardel can't write to its folder " + dataFolder
                + ". Check that it and the files in it belong to you and that the disk isn't full. If that "
                  "doesn't help, restart the computer.",
            isFromDesktop);
    }

    std::optional<TextInput> textInput;
    if (hasTextInput)
        textInput.emplace();
    prepareUi();
    drawWithoutOpenGl();
    Application program({dataFolder, arguments.isSet("mock-devices")});
    const UnhandledExceptions unhandled(program.shell().services.store);
    QObject::connect(&instance, &SingleInstance::startedAgain, &program, [&](const QStringList &files) {
        program.comeToFront();
        program.shell().openFiles(files);
    });
    program.shell().openFiles(arguments.positionalArguments());
    QString missing;
    QObject::connect(&program, &Application::incomplete, [&](const QString &reason) {
        missing = reason;
        if (program.window())
            QCoreApplication::exit(1);
    });
    const bool isOpen = program.open();
    if (isOpen)
        endStart(program, token);
    if (isOpen && arguments.isSet("picture"))
        savePicture(program, arguments.value("picture"));
    int result = isOpen ? app->exec() : 1;
    if (!missing.isEmpty())
        result = complain("Something that Vardel needs is missing: " + missing + '.', isFromDesktop);
    alarm(120); // ends a program that waits for a file on a network share out of reach
    return result;
}
