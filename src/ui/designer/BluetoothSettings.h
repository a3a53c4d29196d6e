#pragma once

namespace vardel {

// Opens the page of the desktop's own settings. False: none is known here.
bool openBluetoothSettings();

} // namespace vardel
