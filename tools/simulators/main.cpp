#include "simulators/EncoderBoxSimulator.h"
#include "simulators/LaserMeterSimulator.h"
#include "simulators/PelmarSimulator.h"
#include "simulators/SimulatedPort.h"
#include "simulators/Zarvo42Simulator.h"

#include <QCommandLineParser>
#include <QCoreApplication>
#include <QDir>
#include <QMetaEnum>
#include <QTextStream>

using namespace vardel;

namespace {

// A simulated head: one device or two, each behind a path that Vardel takes for a port or a radio.
struct Head {
    std::vector<std::unique_ptr<Simulator>> parts;
    std::vector<std::unique_ptr<SimulatedPort>> ports;
    QStringList serial, bluetooth; // entries of the two variables

    void add(std::unique_ptr<Simulator> part, const QString &name, const QString &path)
    {
        const bool isRadio = name.startsWith("le ") || name.startsWith("classic ");
        const auto kind = name.startsWith("le ") ? SimulatedPort::Kind::Packets : SimulatedPort::Kind::Stream;
        (isRadio ? bluetooth : serial) << name + '=' + path;
        ports.push_back(std::make_unique<SimulatedPort>(*part, path, kind));
        parts.push_back(std::move(part));
    }
};

bool build(Head &head, const QString &model, const QString &path)
{
    using Meter = LaserMeterSimulator;
    if (model == "4.2") {
        auto part = std::make_unique<Zarvo42Simulator>();
        part->isCalibrated = false; // the user turns it first
        part->checksUntilCalibrated = 5;
        head.add(std::move(part), "Trovi-Duo 4.2", path);
    } else if (model == "pelmar") {
        head.add(std::make_unique<PelmarSimulator>(), "Pelmar", path);
    } else if (model == "pelmar-le") {
        head.add(std::make_unique<PelmarSimulator>(), "le Pelmar", path);
    } else if (model == "4.0" || model == "4.1") {
        head.add(std::make_unique<EncoderBoxSimulator>(), "FT232R USB UART", path + "-box");
        if (model == "4.0")
            head.add(std::make_unique<Meter>(Meter::Model::Classic), "classic DISTO 40", path + "-meter");
        else
            head.add(std::make_unique<Meter>(Meter::Model::LowEnergy), "le DISTO 41", path + "-meter");
    }
    return !head.parts.empty();
}

} // namespace

int main(int argc, char **argv)
{
    QCoreApplication app(argc, argv);
    QCommandLineParser arguments;
    arguments.setApplicationDescription(
        "A simulated measuring head. What is typed while it runs changes how it behaves.");
    arguments.addHelpOption();
    arguments.addPositionalArgument("model", "4.2, pelmar, pelmar-le, 4.0 or 4.1");
    arguments.addOption(
        {"path", "Where the simulated ports appear.", "path",
         QDir::temp().filePath("vardel-simulated-head")});
    arguments.process(app);
    Head head;
    if (!build(head, arguments.positionalArguments().value(0), arguments.value("path")))
        arguments.showHelp(1);

    const auto faults = QMetaEnum::fromType<Simulator::Fault>();
    QTextStream out(stdout), in(stdin);
    out << "Start Vardel with ";
    if (!head.serial.isEmpty())
        out << "VARDEL_SIM_PORTS=\"" << head.serial.join(';') << "\" ";
    if (!head.bluetooth.isEmpty())
        out << "VARDEL_SIM_BLUETOOTH=\"" << head.bluetooth.join(';') << '"';
    out << "\nCommands: unplug, plug, quit";
    for (int i = 0; i < faults.keyCount(); ++i)
        out << ", " << faults.key(i);
    out << Qt::endl;

    QSocketNotifier input(fileno(stdin), QSocketNotifier::Read);
    QObject::connect(&input, &QSocketNotifier::activated, &app, [&] {
        const QString command = in.readLine();
        const int fault = faults.keyToValue(command.toLatin1());
        if (command.isNull())
            input.setEnabled(false); // nobody there to type
        else if (command == "quit")
            app.quit();
        else if (command == "plug")
            std::ranges::for_each(
                head.ports, &SimulatedPort::plugIn, &std::unique_ptr<SimulatedPort>::operator*);
        else if (command == "unplug")
            std::ranges::for_each(
                head.ports, &SimulatedPort::unplug, &std::unique_ptr<SimulatedPort>::operator*);
        else if (fault < 0)
            out << '?' << Qt::endl;
        else
            for (const auto &part : head.parts)
                part->fault = Simulator::Fault(fault);
    });
    return app.exec();
}
