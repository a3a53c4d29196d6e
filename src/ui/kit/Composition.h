#pragma once

#include <QString>

class QObject;

namespace vardel {

// The word that an on-screen keyboard or input method still composes in this field; empty: none
QString composedWord(const QObject *field);

// Makes it text of the field that has the keyboard, before anything reads that.
void finishWord();

} // namespace vardel
