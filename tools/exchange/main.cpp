/*
 * Converts one input file into one output: an export, a sheet of labels, or with "read" a JSON
 * description. main() first settles the settings, because reading a drawing needs their units,
 * then turns the input into a LoadedJob whatever its kind, and hands an ExportJob made of it to
 * saveExport() or labelsPdf(). Failures travel as exceptions, into which check() and checked()
 * turn failed responses, and end in main() as one line on standard error and exit code 1.
 */
#include "core/JsonText.h"
#include "exchange/ExportJob.h"
#include "exchange/Exports.h"
#include "exchange/Importer.h"
#include "exchange/LabelPage.h"
#include "exchange/OutputFile.h"
#include "exchange/Packages.h"
#include "exchange/dxf/DxfImport.h"
#include "model/elements/ElementJson.h"
#include "session/settings/AppSettings.h"
#include "storage/Database.h"

#include <QCommandLineParser>
#include <QGuiApplication>
#include <nlohmann/json.hpp>

#include <cstdio>

using namespace vardel;

namespace {

// Lets the callers below go straight on: after this returns, the response is known to be a
// success.
void check(const ResponseState &response)
{
    if (!response)
        throw std::runtime_error(response.message.toStdString());
}

// The value is moved out only after check() has let the response pass, so a failed one is not
// dereferenced.
template <class T> T checked(Response<T> response)
{
    check(response);
    return std::move(*response);
}

// Only readDxf() fills layers and skipped; for other inputs they stay an empty list and an empty
// object, and infoOf() prints them as such.
struct Input {
    LoadedJob job;
    Json layers = Json::array(), skipped = Json::object(); // of drawings of other programs
};

Input readDxf(const QString &path, const Units &units)
{
    // The built-in set is owned elsewhere, so the deleter does nothing; an ordinary shared pointer
    // would delete an object that is not its own.
    const std::shared_ptr<const EdgeStyleSetEntity> styles(&EdgeStyleSetEntity::builtIn(), [](auto) { });
    // The file is gone through twice: first for its layers, from which the choices are made, and
    // then with these choices for its elements.
    const DxfLayers layers = analyzeDxfFiles({path}, styles);
    ImportedDxf imported = checked(readDxfFile(path, styles, DxfChoices(units, layers)));
    // main() names a page to saveExport() by its id, and a null id is what idIn() returns for a
    // page that does not exist, so this one needs an id of its own.
    imported.page.id = QUuid::createUuid();
    Input input;
    input.job.drawings.push_back(std::move(imported.page));
    for (const DxfLayerToEdge &layer : layers)
        input.layers.push_back(
            {{"layerName", jsonOf(layer.layerName)},
             {"edgeStyleId", layer.edgeStyleId},
             {"occurrences", layer.occurrences},
             {"layerColor", jsonOf(QColor(layer.layerColor).name())}});
    for (auto kind = imported.skipped.begin(); kind != imported.skipped.end(); ++kind)
        input.skipped[kind.key().toStdString()] = *kind;
    return input;
}

// Drawing files and job files have their own ways; whatever else kindOfFile() reports is read as a
// page file. A single page becomes a job with one drawing, so that main() need not tell them
// apart. Only job files keep the ids they bring.
Input readInput(const QString &path, const Units &units)
{
    const FileKind kind = kindOfFile(path);
    if (kind == FileKind::Dxf)
        return readDxf(path, units);
    Input input;
    if (isJobFile(kind)) {
        input.job = checked(readJobFile(path));
        return input;
    }
    ImportedPage page = checked(readPageFile(path));
    page.page.id = QUuid::createUuid();
    input.job.drawings.push_back(std::move(page.page));
    input.job.edgeStyles = std::move(page.edgeStyles);
    return input;
}

Json infoOf(const Input &input)
{
    Json pages = Json::array(), layouts = Json::array();
    for (const DrawingEntity &page : input.job.drawings)
        pages.push_back(
            {{"id", jsonOf(page.id)},
             {"name", jsonOf(page.name)},
             {"elements", writeElements(page.elements)}});
    // The attributes are JSON text; parsing them puts them into the result as objects instead of
    // quoted strings.
    for (const LayoutEntity &layout : input.job.layouts)
        layouts.push_back(parseJson(layout.attributes()));
    return {
        {"job", parseJson(input.job.job.attributes())},
        {"pages", pages},
        {"layouts", layouts},
        {"layers", input.layers},
        {"skipped", input.skipped}};
}

void applyUnits(AppSettings &settings, const QString &units)
{
    // The position in this list is the number that is stored: in16 is 0, cm 1, in 2 and mm 3.
    // Reordering it would change the units that a name selects.
    const QStringList known{"in16", "cm", "in", "mm"};
    // An unknown name has to stop here, since indexOf() would give -1 and that would be stored.
    if (!known.contains(units))
        throw std::invalid_argument("Units are in16, in, cm or mm");
    settings.general.set("uomMode", int(known.indexOf(units)));
}

// Group.key=value, as the settings file names them
void applySetting(AppSettings &settings, const QString &text)
{
    // Only the first dot and the first equals sign after it separate: Group.key=1.5 gives Group,
    // key and 1.5, and an equals sign within the value stays part of it.
    const QString group = text.section('.', 0, 0), key = text.section('.', 1).section('=', 0, 0);
    // The value is read as JSON, so a string has to come with its quotes, while numbers and true
    // or false stand bare.
    const QByteArray value = text.section('=', 1).toUtf8();
    // The change is made in the whole content, which is then set again, so other settings keep
    // their values and a group or key that was absent is created.
    Json json = parseJson(settings.content());
    json[group.toStdString()]["Settings"]["Values"][key.toStdString()] = parseJson(value);
    settings.setContent(dumpJson(json));
}

// Grants each of the three rights unless its name is in the list. Splitting an empty option gives
// one empty name, which matches none, so by default all three are granted; unknown names have no
// effect.
PermissionMap rightsWithout(const QStringList &without)
{
    PermissionMap rights;
    for (const auto &[name, right] :
         {std::pair{"dxf", FeatureType::ShareDxf},
          {"pdf", FeatureType::SharePdf},
          {"exchange", FeatureType::ShareExchange}}) {
        if (!without.contains(QLatin1String(name)))
            rights[int(right)] = "e";
    }
    return rights;
}

using Labels = std::pair<const char *, PrintSlabLabelSize>;
// The names are both what the user types and what the help lists; main() searches them after the
// exports, so an export of the same name would win.
constexpr Labels kLabels[]
    = {{"labels-4x6", PrintSlabLabelSize::Size4x6},
       {"labels-3x4", PrintSlabLabelSize::Size3x4},
       {"labels-remnant", PrintSlabLabelSize::Size3x4Remnant},
       {"labels-edge", PrintSlabLabelSize::SizeSmallEdge}};

} // namespace

int main(int argc, char **argv)
{
    // Has to come before the application object, which picks its platform when it is made. A
    // platform that the caller has set is kept.
    if (qEnvironmentVariableIsEmpty("QT_QPA_PLATFORM"))
        qputenv("QT_QPA_PLATFORM", "offscreen");
    // Standard error holds what is wrong with the file, not what Qt thinks of the machine.
    qInstallMessageHandler([](QtMsgType, const QMessageLogContext &, const QString &) { });
    QGuiApplication app(argc, argv);
    QCommandLineParser parser;
    QStringList names{"read"};
    for (const Export &row : exports())
        names << row.name;
    for (const Labels &row : kLabels)
        names << row.first;
    parser.setApplicationDescription(
        "Makes a file of a page or a job, or reads one and prints what it holds (read).\nNames: "
        + names.join(' '));
    parser.addHelpOption();
    parser.addPositionalArgument("name", "What to do.");
    parser.addPositionalArgument("input", "Any file that can be imported.");
    parser.addPositionalArgument("output", "The file to write; - is standard output.");
    parser.addOptions(
        {{"units", "in16, in, cm or mm.", "unit", "in16"},
         {"page", "The page or layout, counted from 1.", "number", "1"},
         {"set", "A setting.", "Group.key=value"},
         {"without", "Rights that the user lacks: dxf, pdf, exchange.", "list"}});
    parser.process(app);
    try {
        const QStringList arguments = parser.positionalArguments();
        if (arguments.size() != 3)
            throw std::invalid_argument("Name, input and output are needed; see --help");
        AppSettings settings;
        for (const QString &text : parser.values("set"))
            applySetting(settings, text);
        // After the --set values and also when --units is left out: uomMode is then set to that of
        // in16. Before readInput(), which gets the units.
        applyUnits(settings, parser.value("units"));
        Input input = readInput(arguments[1], settings.units());
        // The export functions take a path, so a dash becomes the device; "read" has no need of it
        // and writes to stdout itself.
        const QString output = arguments[2] == "-" ? "/dev/stdout" : arguments[2];
        if (arguments[0] == "read") {
            const QByteArray text = dumpIndentedJson(infoOf(input)) + '\n';
            if (output == "/dev/stdout")
                std::fwrite(text.constData(), 1, std::size_t(text.size()), stdout);
            else
                check(writeFile(output, text));
            return 0;
        }
        const Export *which = findExport(arguments[0]);
        const auto labels = std::ranges::find(kLabels, arguments[0], &Labels::first);
        // From here on either which is set or labels points to a row, on which the choice at the
        // end relies.
        if (!which && labels == std::end(kLabels))
            throw std::invalid_argument("Names are " + names.join(", ").toStdString());
        // Access and Store are built on a database, though this tool has none to open.
        Database noDatabase{QString()};
        const auto user = std::make_shared<const UserState>(UserState{
            .user = {},
            .company = {},
            .access = Access(noDatabase, {}, rightsWithout(parser.value("without").split(',')), {}),
            .edgeStyleSets = {}});
        const ExportJob job(std::move(input.job), Store(noDatabase, user), ExportOptions(settings));
        // Counted from 1 outside and from 0 inside. For 0, or text that is no number, the unsigned
        // subtraction wraps to the largest value, which lies beyond the list, and idIn() gives a
        // null id.
        const std::size_t index = parser.value("page").toUInt() - 1;
        const auto idIn
            = [index](const auto &list) { return index < list.size() ? list[index].id : QUuid(); };
        // Labels are made for the pieces of the whole job; --page has no influence on them.
        const auto saveLabels = [&](PrintSlabLabelSize size) {
            const PrintLabels labels = drawingShapeLabels(job, piecesForLabels(job, size), size);
            if (labels.empty())
                throw std::invalid_argument("No piece gets such a label");
            const ExportedFile file = labelsPdf(job, labels, size);
            check(writeFile(output, file.content));
            return file.missing;
        };
        const auto save = [&] {
            // The same --page number counts layouts for an export of a layout, and pages for the
            // others.
            const QUuid id = which->subject == Export::Layout ? idIn(job.layouts) : idIn(job.pages);
            return checked(saveExport(*which, job, id, output));
        };
        // What could not be included is only reported: the file has been written and the exit code
        // stays 0.
        for (const QString &missing : which ? save() : saveLabels(labels->second))
            std::fprintf(stderr, "Not in the file: %s\n", qPrintable(missing));
        return 0;
    } catch (const std::exception &error) {
        // Puts a message of several lines on a single one.
        std::fprintf(stderr, "%s\n", qPrintable(QString::fromUtf8(error.what()).simplified()));
        return 1;
    }
}
