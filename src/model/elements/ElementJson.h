#pragma once

#include "core/Json.h"

#include <memory>
#include <vector>

namespace vardel {

class Element;
enum class ElementType;

// The stored form of elements. Reading throws for a kind that does not exist and for values of a wrong type;
// what it answers still has to be finalised.
Json writeElement(const Element &element);
Json writeElements(const std::vector<std::shared_ptr<Element>> &elements);
// Null for null and for an object without a type, unless its list holds one kind only.
std::shared_ptr<Element> readElement(const Json &json, ElementType ofList = {});
std::vector<std::shared_ptr<Element>> readElements(const Json &json); // without nulls
// The same into a list whose elements keep their identity where position and kind stay the same.
void readElements(const Json &json, std::vector<std::shared_ptr<Element>> &elements, ElementType ofList = {});

} // namespace vardel
