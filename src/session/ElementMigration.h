#pragma once

#include <memory>
#include <vector>

namespace vardel {

class Element;

// Brings elements that older versions stored into the form that is expected now.
// Every line runs from left to right, a vertical one downwards.
void orderLineStartEndPoints(const std::vector<std::shared_ptr<Element>> &elements);

} // namespace vardel
