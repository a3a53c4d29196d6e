/*
 * Finds for edge styles of one set the counterparts in another. proposeStyles starts each entry as
 * unmappedStyle makes it, standing for itself, and replaces its styleId when the sets differ or
 * the target lacks the id. proposalFor picks the replacement by trying rules from strict to loose,
 * with names compared trimmed and in small letters.
 */
#include "exchange/StyleProposals.h"

#include "core/TextOf.h"
#include "model/entities/EdgeStyleSetEntity.h"

namespace vardel {

namespace {

QString normalized(const QString &name)
{
    return name.trimmed().toLower();
}

// By name, or because a word of it stands in the name of a layer of the other style
bool isSame(const EdgeStyle &from, const EdgeStyle &to, bool isOfAnyKind)
{
    const QString name = normalized(from.name);
    if (name == normalized(to.name))
        return true;
    if (!isOfAnyKind && from.edgeType != to.edgeType)
        return false;
    // A name "Polished edge" matches a layer "K_POLISHED", since the layer contains "polished". An
    // empty name has no words and matches no layer.
    const QStringList words = name.split(' ', Qt::SkipEmptyParts);
    return std::ranges::any_of(to.import.dxfLayerNames, [&](const QString &layer) {
        return std::ranges::any_of(
            words, [text = normalized(layer)](const QString &word) { return text.contains(word); });
    });
}

bool isSimilar(const EdgeStyle &from, const EdgeStyle &to)
{
    const int shared = from.edgeType & to.edgeType;
    return (shared & (kFinished | kUnfinished | kReference)) || from.styleId == to.styleId;
}

int proposalFor(const EdgeStyle &style, const EdgeStyleSetEntity &styles)
{
    using Match = bool (*)(const EdgeStyle &, const EdgeStyle &);
    constexpr Match kMatches[] = {
        [](const EdgeStyle &from, const EdgeStyle &to) { return isSame(from, to, false); },
        [](const EdgeStyle &from, const EdgeStyle &to) { return isSame(from, to, true); },
        // A cutout stays one, though the first finished edge is similar, too.
        [](const EdgeStyle &from, const EdgeStyle &to) { return from.edgeType == to.edgeType; }, &isSimilar};
    // Each rule goes through the whole set before the next, looser one, so a style of the same
    // name at the end wins over one of the same kind at the front.
    for (const Match matches : kMatches)
        for (const EdgeStyle &other : styles.styles())
            if (other.isActive && matches(style, other))
                return other.styleId;
    // Needs a set that is not empty, which proposeStyles checks first; the style taken here may be
    // inactive.
    return styles.styles().front().styleId;
}

bool isSameSet(const EdgeStyleSetEntity *one, const EdgeStyleSetEntity &other)
{
    // Sets without an id count as different, even from each other.
    return one && !one->id.isNull() && one->id == other.id;
}

} // namespace

bool isKnownStyle(const EdgeStyleSetEntity *from, const EdgeStyleSetEntity &to, int id)
{
    const EdgeStyle *known = to.getEdgeStyle(id);
    // Stays null for the same set, no set, or a set without this id; then the id alone decides.
    const EdgeStyle *style = from && !isSameSet(from, to) ? from->getEdgeStyle(id) : nullptr;
    return known && (!style || normalized(style->name) == normalized(known->name));
}

MappedStyle unmappedStyle(const EdgeStyleSetEntity *styles, int id)
{
    if (const EdgeStyle *style = styles ? styles->getEdgeStyle(id) : nullptr)
        return {id, style->name, style->color, id};
    return {id, textOf("EdgeStyle_Unknown").arg(id), "#ff7b7b7b", id};
}

std::vector<MappedStyle> proposeStyles(
    const EdgeStyleSetEntity *from, const EdgeStyleSetEntity &to, const std::vector<int> &ids)
{
    std::vector<MappedStyle> mapped;
    for (const int id : ids) {
        mapped.push_back(unmappedStyle(from, id));
        if (to.styles().empty())
            continue;
        if (const EdgeStyle *style = from && !isSameSet(from, to) ? from->getEdgeStyle(id) : nullptr)
            mapped.back().styleId = proposalFor(*style, to);
        else if (!to.getEdgeStyle(id))
            mapped.back().styleId = to.styles().front().styleId;
    }
    return mapped;
}

} // namespace vardel
