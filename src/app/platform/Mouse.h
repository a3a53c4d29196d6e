#pragma once

namespace vardel {

// Under Wayland Qt takes the mouse for a finger on a touchpad, unless it knows of another one. Handlers then
// heed no buttons: one that waits for right clicks keeps the left ones from what lies below it.
void nameMouse();

} // namespace vardel
