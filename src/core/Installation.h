#pragma once

#include <QString>

// What support asks about the place where the program runs. The rest is in QSysInfo.
namespace vardel {

// The same for every start on this machine, without telling the machine's own id.
QString installationId();

QString computerModel(); // empty when the machine does not tell it

} // namespace vardel
