#pragma once

#include <QVariant>

namespace vardel {

class SettingsGroup;

// One key of a settings group.
struct SettingRow {
    const char *key;
    QVariant byDefault = {}; // invalid: not written until it is set; it reads as the default of its type
    // What the journal calls a value when it is set: "Hide|Show". The last text stands for all other values,
    // "" for the value itself; null: no entry.
    const char *journal = nullptr;
    bool journalsChange = false; // an entry of its own, only when the value changed
    void (*writeJournal)(const SettingsGroup &) = nullptr; // in place of the texts
};

} // namespace vardel
