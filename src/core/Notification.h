#pragma once

#include <QString>

namespace vardel {

enum class NotificationPopupType { Success, Error, Information, Warning, Issue };
enum class NotificationPopupMode { Transient, Permanent };

// A notice that is shown over the page.
struct Notification {
    QString title, message;
    NotificationPopupType type = NotificationPopupType::Information;
    NotificationPopupMode mode = NotificationPopupMode::Transient;
    int seconds = 5;
};

} // namespace vardel
