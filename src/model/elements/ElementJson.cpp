/*
 * Turns elements into JSON and back. One table, indexed by the number of the kind, supplies both
 * the stored name and the function that makes an empty element, which then reads its own fields.
 * Reading a list into an existing one pairs the entries by position, so that elements of the same
 * kind survive as the same objects. Nothing is finalised here, except that a drop-in without a
 * valid origin has its creation completed.
 */
#include "model/elements/ElementJson.h"

#include "core/JsonText.h"
#include "core/Logger.h"
#include "model/FieldArchive.h"
#include "model/elements/AnnotationAngleMeasurementElement.h"
#include "model/elements/AnnotationLineMeasurementElement.h"
#include "model/elements/ArcElement.h"
#include "model/elements/CapturedPointElement.h"
#include "model/elements/DropInElement.h"
#include "model/elements/EllipseElement.h"
#include "model/elements/LineElement.h"
#include "model/elements/ReferenceNoteElement.h"
#include "model/elements/SeamLineElement.h"
#include "model/elements/SlabElement.h"
#include "model/elements/TextElement.h"

#include <nlohmann/json.hpp>

namespace vardel {

namespace {

struct Kind {
    const char *name;
    ElementPtr (*make)(); // null: such elements cannot be read
};

// A function template, so that its instances fit the plain function pointer in the table, already
// converted to the base pointer.
template <class E> ElementPtr make()
{
    return std::make_shared<E>();
}

// By their numbers, which old files hold in place of the names.
constexpr Kind kKinds[]
    = {{"Unknown", nullptr},
       {"Line", make<LineElement>},
       {"Arc", make<ArcElement>},
       {"Ellipse", make<EllipseElement>},
       {"Text", make<TextElement>},
       {"DropIn", make<DropInElement>},
       {"ReferencePoint", make<ReferencePointElement>},
       {"AnnotationLineMeasurement", make<AnnotationLineMeasurementElement>},
       {"SlabShape", make<SlabShapeElement>},
       {"Slab", make<SlabElement>},
       {"SeamLine", make<SeamLineElement>},
       {"ReferenceNote", make<ReferenceNoteElement>},
       {"AnnotationAngleMeasurement", make<AnnotationAngleMeasurementElement>},
       {"CapturedPoint", make<CapturedPointElement>}};
// Compares only the number of rows. Their order must follow the enumeration by hand, because the
// row index is the kind.
static_assert(std::size(kKinds) == int(ElementType::CapturedPoint) + 1);

// Accepts "Arc" as well as "2", with exact case. Anything else ends in row 0, which has no maker,
// so readElement() throws.
int kindOf(const QString &text)
{
    for (int i = 0; i < int(std::size(kKinds)); ++i)
        if (text == QLatin1String(kKinds[i].name) || text == QString::number(i))
            return i;
    return 0;
}

} // namespace

const char *nameOf(ElementType type)
{
    return kKinds[int(type)].name;
}

Json writeElement(const Element &element)
{
    Json json = Json::object();
    writeFields(element, json);
    return json;
}

// An empty list becomes an empty array, not null. Deleted elements are written too, and no entry
// may be null.
Json writeElements(const ElementList &elements)
{
    Json list = Json::array();
    for (const ElementPtr &element : elements)
        list.push_back(writeElement(*element));
    return list;
}

ElementPtr readElement(const Json &json, ElementType ofList)
{
    if (json.is_null())
        return {};
    if (!json.is_object())
        throw std::invalid_argument("No valid Element: " + json.dump());
    const auto capital = json.find("Type");
    // A key "Type" takes precedence over "type".
    const Json *type = capital != json.end() ? &*capital : findKey(json, "type");
    if (!type && ofList == ElementType::Unknown)
        return {};
    // In a list of captured points the stated type is ignored, and the list decides. Elsewhere the
    // list's kind only stands in for a missing type.
    const bool isNamed = type && ofList != ElementType::CapturedPoint;
    const Kind &kind = kKinds[isNamed ? kindOf(stringOf(*type)) : int(ofList)];
    // Only row 0 has no maker, and a missing type without a kind from the list has returned above,
    // so type is not null here.
    if (!kind.make)
        throw std::invalid_argument("No valid Element type: " + type->dump());
    const ElementPtr element = kind.make();
    element->read(json);
    if (auto *dropIn = as<DropInElement>(element); dropIn && !dropIn->origin().isValid())
        dropIn->finalizeDropInCreation(); // else a sink without its origin would be missing in the stone
    return element;
}

void readElements(const Json &json, ElementList &elements, ElementType ofList)
{
    // Null passes as an empty list, since iterating over it yields nothing.
    if (!json.is_array() && !json.is_null())
        throw std::invalid_argument("No list of elements: " + json.dump());
    ElementList read;
    int unknown = 0;
    for (const Json &item : json) {
        ElementPtr element = readElement(item, ofList);
        if (!element) {
            // Null entries are dropped silently; only objects without a type count for the log.
            unknown += item.is_object();
            continue;
        }
        // Pairs by the number of elements read so far, not by the index in the JSON, so skipped
        // entries do not shift the rest: after a leading null, the first real entry still meets
        // elements[0].
        const ElementPtr known = read.size() < elements.size() ? elements[read.size()] : nullptr;
        if (known && known->type() == element->type()) {
            // The freshly made element is given up and the held one reads the same entry, so its
            // identity and the pointers to it remain good.
            known->read(item);
            element = known;
        }
        read.push_back(std::move(element));
    }
    if (unknown > 0)
        logError(
            "Service.Database", QString("Elements without a kind are kept, but not shown: %1").arg(unknown));
    // What came later, such as the arc at a sink's corner, is deleted by now. Redo brings this very one back.
    for (std::size_t i = read.size(); i < elements.size(); ++i)
        if (elements[i]->isDeleted)
            read.push_back(std::move(elements[i]));
    // What was neither read nor deleted falls away here. With five held, three read, the fourth
    // deleted and the fifth not, four remain.
    elements = std::move(read);
}

// Starts from an empty list, so there is nothing to pair with and each element is new.
ElementList readElements(const Json &json)
{
    ElementList elements;
    readElements(json, elements);
    return elements;
}

} // namespace vardel
