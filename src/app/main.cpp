#include "app/Application.h"
#include "app/UnhandledExceptions.h"
#include "app/platform/SingleInstance.h"
#include "session/Services.h"
#include "ui/Ui.h"

#include <QApplication>
#include <QCommandLineParser>
#include <QDir>
#include <QIcon>
#include <QMessageBox>
#include <QQuickWindow>
#include <QStandardPaths>

#include <unistd.h>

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

// Who starts the program from the desktop sees no terminal.
static int complain(const QString &sentence)
{
    qCritical("%s", qPrintable(sentence));
    if (!isatty(STDERR_FILENO) && QGuiApplication::platformName() != "offscreen")
        QMessageBox::critical(nullptr, "Vardel", sentence);
    return 1;
}

int main(int argc, char *argv[])
{
    QApplication app(argc, argv);
    app.setApplicationName("Vardel");
    app.setApplicationVersion(VARDEL_VERSION);
    app.setDesktopFileName("vardel");
    app.setWindowIcon(QIcon(":/desktop/vardel.svg"));

    QCommandLineParser arguments;
    arguments.addHelpOption();
    arguments.addVersionOption();
    arguments.addOptions(
        {{"mock-devices", "Offer measuring heads that replay samples."},
         {"picture", "Save a picture of the first page that waits for the user, and end.", "file"}});
    arguments.addPositionalArgument("files", "Files to open.", "[files...]");
    arguments.process(app);

    const QString dataFolder = QStandardPaths::writableLocation(QStandardPaths::AppDataLocation);
    QDir().mkpath(dataFolder);
    SingleInstance instance(dataFolder);
    switch (instance.start(arguments.positionalArguments())) {
    case SingleInstance::First:
        break;
    case SingleInstance::HandedOver:
        return 0;
    case SingleInstance::NoAnswer:
        return complain("Vardel is running already, but does not answer.");
    case SingleInstance::NoFolder:
        return complain(
            "Vardel cannot write to its folder " + dataFolder
            + ": check that it belongs to you and that the disk is not full.");
    }

    prepareUi();
    Application program({dataFolder, arguments.isSet("mock-devices")});
    const UnhandledExceptions unhandled(program.shell().services.store);
    QObject::connect(&instance, &SingleInstance::startedAgain, &program, [&](const QStringList &files) {
        program.comeToFront();
        program.shell().openFiles(files);
    });
    program.shell().openFiles(arguments.positionalArguments());
    if (!program.open())
        return 1;
    if (arguments.isSet("picture"))
        savePicture(program, arguments.value("picture"));
    return app.exec();
}
