#pragma once

#include "model/elements/Element.h"

namespace vardel {

// Copies of the members that are not deleted. keepIds: each, also within another one, carries its source's
// identity, so that results computed from the copies find the originals, and all that is stored of it.
ElementList cloneTree(const ElementList &elements, bool keepIds = false);

// Gives clones what they do not take over: their identity and what some kinds keep from a new element, such
// as its edge style.
void completeCopies(const ElementList &copies, const ElementList &elements);

bool areValid(const ElementList &elements); // whether each is valid or deleted

std::vector<QByteArray> backup(const ElementList &elements);

void roundElements(const ElementList &elements); // the ends of lines and arcs to five decimals

// Around the members that are live, valid and have a box; all sides 0 when there are none.
Rect boundingBoxOf(const ElementList &elements);

// By identity: the same object or one with its id.
bool containsElement(const ElementList &elements, const Element &element);

// The list in which it lies: the given one or that of a member, such as a sink in a group. Null: none.
ElementList *findListOf(const Element &element, ElementList &elements);

// Whether each element is equivalent to the other list's at its place; that list may hold more.
bool areEquivalent(const ElementList &elements, const ElementList &others);

// Live members only; their container is told to whoever hit them.
std::vector<HitResult> pointToElementInfo(
    const ElementList &elements, const ElementPtr &container, const HitRequest &request);

// Containers move every member, deleted ones too, so that undo finds them in place.
template <class F> void forEach(const ElementList &elements, F f)
{
    for (const ElementPtr &element : elements)
        f(*element);
}
template <class F> void forEachLive(const ElementList &elements, F f)
{
    for (const ElementPtr &element : elements)
        if (!element->isDeleted)
            f(*element);
}

} // namespace vardel
