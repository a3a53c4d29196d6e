#include "simulators/EncoderBoxSimulator.h"
#include "simulators/LaserMeterSimulator.h"
#include "simulators/PelmarSimulator.h"
#include "simulators/SimulatedPort.h"
#include "simulators/Zarvo42Simulator.h"

#include <QCommandLineParser>
#include <QCoreApplication>
#include <QDir>
#include <QMetaEnum>
#include <QQuaternion>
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

// Three corners of the cabinets in a kitchen, then those of its countertop, in metres. A Pelmar head measures
// them in turn from where it stands.
void lookAround(const Head &head, int moves)
{
    static const QVector3D kitchen[]
        = {{1, 1, -0.3f},       {2.6f, 1, -0.3f},    {1, 2.2f, -0.3f}, {1, 1, -0.3f}, {3.4f, 1, -0.3f},
           {3.4f, 1.6f, -0.3f}, {1.6f, 1.6f, -0.3f}, {1.6f, 3, -0.3f}, {1, 3, -0.3f}};
    const QVector3D place = moves * QVector3D(0.8f, -0.5f, 0.02f);
    const QQuaternion turn = QQuaternion::fromAxisAndAngle(0, 0, 1, 40 * moves);
    std::vector<QVector3D> seen;
    for (const QVector3D &point : kitchen)
        seen.push_back(turn.inverted().rotatedVector(point - place));
    for (const auto &part : head.parts)
        if (auto *pelmar = qobject_cast<PelmarSimulator *>(part.get()))
            pelmar->lookAt(seen);
}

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
    int moves = 0;
    lookAround(head, moves);
    out << "\nCommands: unplug, plug, quit, again (aims at the first place), move (and aims there)";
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
        else if (command == "again" || command == "move")
            lookAround(head, moves += command == "move");
        else if (fault < 0)
            out << '?' << Qt::endl;
        else
            for (const auto &part : head.parts)
                part->fault = Simulator::Fault(fault);
    });
    return app.exec();
}
