#pragma once

#include "model/entities/TypedEntity.h"

namespace vardel {

class DropInElement;

// A group of elements kept in the company's library, to be placed on any page.
class DropinEntity : public TypedEntity
{
public:
    DropinEntity();

    // Copies of the entity share it: pages get clones.
    std::shared_ptr<const DropInElement> dropInElement;
    bool favorite = false;

protected:
    void fields(FieldArchive &ar) override;
};

// One that comes with the program, such as "centerline.json". Throws when it cannot be read.
std::shared_ptr<DropInElement> loadDropin(const QString &name);

// A folder of drop-ins and further folders: the company's own, of this device only or shared with others.
class DropinFolderEntity : public TypedEntity
{
public:
    explicit DropinFolderEntity(EntityType type = EntityType::ContainerDropins)
        : TypedEntity(type)
    {
    }
    static bool isFolder(EntityType type)
    {
        return type == EntityType::ContainerDropins || type == EntityType::ContainerSharedDropins
            || type == EntityType::ContainerLocalDropins;
    }

protected:
    void fields(FieldArchive &) override { }
};

} // namespace vardel
