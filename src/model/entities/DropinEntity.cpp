/*
 * Stores a library drop-in as its element and a favorite flag, and loads the installed ones from
 * their folder. The loader reads through the same entity and keeps only the element.
 */
#include "model/entities/DropinEntity.h"

#include "core/InstalledFiles.h"
#include "model/FieldArchive.h"
#include "model/elements/DropInElement.h"

#include <QFile>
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
        // A fresh element, because copies of this entity may share the old one.
        const auto element = std::make_shared<DropInElement>();
        ar("dropInElement", *element);
        element->finalizeGeometry();
        dropInElement = element;
    } else if (dropInElement) {
        ar("dropInElement", const_cast<DropInElement &>(*dropInElement)); // a writer only looks
    } else {
        // Writes the key with a null value instead of leaving it out.
        ar.derived("dropInElement", Json());
    }
    ar("favorite", favorite);
}

std::shared_ptr<DropInElement> loadDropin(const QString &name)
{
    QFile file(installedFolder("dropins") + '/' + name);
    DropinEntity dropin;
    if (!file.open(QFile::ReadOnly) || !dropin.setAttributes(file.readAll()))
        throw std::runtime_error(file.fileName().toStdString() + " cannot be read");
    // Reading made a new element, and the local entity that holds it ends here, so the caller may
    // change it.
    return std::const_pointer_cast<DropInElement>(dropin.dropInElement); // nobody else has it
}

} // namespace vardel
