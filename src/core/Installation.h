#pragma once

#include <QString>

namespace vardel {

// This installation of the program and the computer it runs on, as the cloud and support are told.
struct Installation {
    static const Installation &here();

    QString clientId; // the same for every start on this machine
    QString version; // of the program
    QString osName, osVersion, osBuildVersion; // the distribution, and its kernel
    QString modelName, machineName; // of the computer: its maker's name and its own
};

} // namespace vardel
