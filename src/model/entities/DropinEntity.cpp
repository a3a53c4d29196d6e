#include "model/entities/DropinEntity.h"

#include "model/FieldArchive.h"
#include "model/elements/DropInElement.h"

#include <nlohmann/json.hpp>

namespace vardel {

DropinEntity::DropinEntity()
    : TypedEntity(EntityType::Dropin)
    , dropInElement(std::make_shared<DropInElement>())
{
}

void DropinEntity::fields(FieldArchive &ar)
{
    if (ar.isReading()) {
        const auto element = std::make_shared<DropInElement>();
        ar("dropInElement", *element);
        element->finalizeGeometry();
        dropInElement = element;
    } else if (dropInElement) {
        ar("dropInElement", const_cast<DropInElement &>(*dropInElement)); // a writer only looks
    } else {
        ar.derived("dropInElement", Json());
    }
    ar("favorite", favorite);
}

} // namespace vardel
