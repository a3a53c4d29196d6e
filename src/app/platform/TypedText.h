#pragma once

#include <QObject>

namespace vardel {

// The text on both sides of a field's cursor, as input methods want it. Of a password it has the length only.
struct TextAround {
    explicit TextAround(QObject *field);

    QString before, after;
    int selected = 0; // characters from the cursor to the other end of the selection; negative to the left
};

// What an input method or on-screen keyboard does to a field in one step.
struct TypedText {
    bool isEmpty() const;
    void enter(QObject *field) const;

    QString text = {};
    QString composed = {}; // shown in the field, but not part of its text yet
    int cursor = 0; // in what is composed; -1: hidden
    int bytesBefore = 0, bytesAfter = 0; // of UTF-8, to be deleted on both sides of the cursor
};

} // namespace vardel
