#pragma once

#include "model/entities/PagePlace.h"

namespace vardel {

// What a command does to elements, noted so that it can be taken back and done again to the last digit.
class ElementChanges
{
public:
    bool add(DrawingEntity &page, const ElementPtr &element); // false: an equal text or measurement is there
    // Into the drop-in where its neighbour lies, such as the arc at a sink's corner.
    void addBeside(const Element &neighbour, Element &container, const ElementPtr &element);
    // Name the container of what lies in one: it follows its members.
    void remove(const ElementPtr &element, const ElementPtr &container = {}); // marks it deleted
    void modify(const ElementPtr &element, const ElementPtr &container = {}); // before its first change
    void modifyPage(DrawingEntity &page); // before all of it moves, with captured points and rotation

    void undo();
    void redo();
    void finalizeContainers(); // after the changes
    bool isEmpty() const { return _entries.empty(); }

    const ElementList &added() const { return _added; }
    const ElementList &changed() const { return _changed; }

private:
    // Holds the other state: the one from before, and while the change is undone the one after it. Edge
    // styles that this change has not set stay as they are: those of a whole job can change on another page.
    struct Entry {
        ElementPtr element, container = {};
        bool isDeleted = false;
        QByteArray state = {}; // empty: only the mark differs
        std::vector<int> edgeStyles = {}; // from before, with those of its members
        bool setsEdgeStyles = false;
        std::unique_ptr<PagePlace> page = {};
        void swap();
    };

    std::vector<Entry> _entries;
    bool _isDone = false; // it was undone at least once
    ElementList _added, _changed;
};

} // namespace vardel
