#pragma once

#include "core/Json.h"
#include "model/entities/Entity.h"

#include <memory>

namespace vardel {

class FieldArchive;

// Base of the kinds that turn their attributes into members. Keys that the kind does not know survive
// from reading to writing, at every depth of nested objects.
class TypedEntity : public Entity
{
public:
    QByteArray attributes() const override;
    bool setAttributes(const QByteArray &text) override;

    // Takes over a row that was read as a plain entity, its attributes last.
    bool assign(const Entity &row);

protected:
    enum class BaseKeys { Camel, Capital }; // "createdAt" or "CreatedAt"
    explicit TypedEntity(EntityType type, BaseKeys keys = BaseKeys::Camel);

    // The kind's own members; the base adds name, description and who created and changed it.
    virtual void fields(FieldArchive &ar) = 0;
    virtual void read(const Json &json); // for kinds that prepare for it, or finish something after it
    // Whether values that nobody has changed are written as they were read, to the last digit. For kinds
    // whose values other programs store in more forms than this one.
    virtual bool keepsForms() const { return false; }

private:
    Json ownFields() const;

    std::shared_ptr<const Json> _document; // as last read
    std::shared_ptr<const Json> _read; // the same, as this program would write it; null unless forms are kept
    BaseKeys _baseKeys;
};

} // namespace vardel
