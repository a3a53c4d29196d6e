#pragma once

#include "core/Json.h"
#include "model/entities/Entity.h"

#include <memory>

namespace vardel {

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
    // `write` fills an empty object; a value made by omitted() also removes the key from the stored text.
    virtual void write(Json &json) const = 0;
    // Sets the members whose keys are there and throws std::exception when a value cannot be read.
    // Lists are replaced, never appended to.
    virtual void read(const Json &json) = 0;
    static Json omitted();

private:
    std::shared_ptr<const Json> _document; // as last read
    BaseKeys _baseKeys;
};

} // namespace vardel
