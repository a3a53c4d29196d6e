#pragma once

class QQmlEngine;

namespace vardel {

// Once, before the first engine: control style, fonts and the types of the module Vardel.Ui.
void prepareUi();

void prepareEngine(QQmlEngine &engine);

} // namespace vardel
