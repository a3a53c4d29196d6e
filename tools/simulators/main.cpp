#include "simulators/SimulatedPort.h"
#include "simulators/Zarvo42Simulator.h"

#include <QCommandLineParser>
#include <QCoreApplication>
#include <QDir>
#include <QMetaEnum>
#include <QSocketNotifier>
#include <QTextStream>

using namespace vardel;

// simulator 4.2: a measuring head behind a pseudo-terminal. Commands on the standard input change how it
// behaves while it runs.
int main(int argc, char **argv)
{
    QCoreApplication app(argc, argv);
    QCommandLineParser arguments;
    arguments.addHelpOption();
    arguments.addOption(
        {"path", "Where the simulated port appears.", "path",
         QDir::temp().filePath("vardel-simulated-head")});
    arguments.addOption({"uncalibrated", "The head has to be turned first."});
    arguments.process(app);

    QTextStream out(stdout), in(stdin);
    Zarvo42Simulator head;
    head.isCalibrated = !arguments.isSet("uncalibrated");
    SimulatedPort port(head, arguments.value("path"));

    const auto faults = QMetaEnum::fromType<Simulator::Fault>();
    out << "Start Vardel with VARDEL_SIM_PORTS=\"Trovi-Duo 4.2=" << port.path() << "\"\n"
        << "Commands: plug, unplug, quit";
    for (int i = 0; i < faults.keyCount(); ++i)
        out << ", " << faults.key(i);
    out << Qt::endl;

    QSocketNotifier input(fileno(stdin), QSocketNotifier::Read);
    QObject::connect(&input, &QSocketNotifier::activated, &app, [&] {
        const QString command = in.readLine();
        if (command.isNull())
            input.setEnabled(false); // nobody there to type
        else if (command == "plug")
            port.plugIn();
        else if (command == "unplug")
            port.unplug();
        else if (command == "quit")
            app.quit();
        else if (const int fault = faults.keyToValue(command.toLatin1()); fault >= 0)
            head.fault = Simulator::Fault(fault);
        else
            out << "?" << Qt::endl;
    });
    return app.exec();
}
