/*
 * Looks up stencil pictures in one fixed table that pairs a name with an SVG file in the program's
 * resources. QML lists the names with their texts, and a chosen name leads back through the same
 * table to the file, whose SVG is then made to stretch.
 */
#include "ui/photos/Stencils.h"

#include "core/TextOf.h"

#include <QFile>
#include <QRegularExpression>

namespace vardel {

static constexpr std::pair<const char *, const char *> kStencils[]
    = {{"Speech Bubble", "Speech_bubble.svg"},
       {"Speech Bubble2", "speech-bubble2.svg"},
       {"Bolt", "bolt.svg"},
       {"Flag", "flag.svg"},
       {"Indicator", "indicator.svg"},
       {"Measure", "measure.svg"},
       {"Money", "money.svg"}};

QVariantList Stencils::all()
{
    QVariantList list;
    // The text key drops spaces from the name: "Speech Bubble2" asks for Stencil_SpeechBubble2.
    for (const auto &[name, file] : kStencils)
        list << QVariantMap{
            {"name", name}, {"text", textOf(QStringLiteral("Stencil_") + QString(name).remove(' '))}};
    return list;
}

QString Stencils::getSvgResourceByName(const QString &name)
{
    for (const auto &[known, file] : kStencils)
        if (name == known)
            return QStringLiteral(":/stencils/") + file;
    return {};
}

QString Stencils::configureSvgContent(const QString &name)
{
    // An unknown name gives an empty file name, which is tested before opening.
    QFile file(getSvgResourceByName(name));
    if (file.fileName().isEmpty() || !file.open(QFile::ReadOnly))
        return {};
    // The view box stays: it tells how large the picture is that has to fill the box.
    static const QRegularExpression size(R"( width="\d+" height="\d+")");
    QString text = QString::fromUtf8(file.readAll());
    // Matches whole numbers without a unit, width directly before height: width="24" height="24"
    // fits, width="24px" does not.
    const auto found = size.match(text);
    return text.replace(
        found.capturedStart(), found.capturedLength(),
        QStringLiteral(R"( width="100%" height="100%" preserveAspectRatio="none")"));
}

} // namespace vardel
