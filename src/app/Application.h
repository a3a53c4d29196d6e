#pragma once

#include "app/CloudConfiguration.h"
#include "app/CompanyWork.h"
#include "app/StartUp.h"
#include "app/platform/ScreenKeeper.h"
#include "app/platform/SystemWatcher.h"
#include "cloud/Cloud.h"
#include "hardware/HardwareManager.h"
#include "session/Services.h"
#include "session/TaskQueue.h"
#include "session/settings/AppSettings.h"
#include "session/settings/SettingsFile.h"
#include "session/settings/UserSettings.h"
#include "storage/Database.h"
#include "ui/Shell.h"
#include "ui/start/StartPage.h"

#include <QQmlApplicationEngine>
#include <QTimer>
#include <optional>

class QQuickWindow;

namespace vardel {

class Device;

// The running program: its services, its one window, and what both need from the system.
class Application : public QObject
{
    Q_OBJECT
public:
    struct Options {
        QString dataFolder; // of this user, with everything that the program stores
        bool mockDevices = false; // measuring heads that replay samples
    };

    explicit Application(const Options &options);
    ~Application() override;

    bool open(); // the window; false when it cannot be made
    void comeToFront();

    Shell &shell() { return _shell; }
    StartPage &startPage() { return _startPage; }
    QQuickWindow *window() const { return _window; }

signals:
    void incomplete(const QString &reason); // the window or its pages cannot be made

private:
    void watchCloud();
    void watchSystem();
    void logDevice(EventType type, const Device &device);
    void checkCloud();
    void saveSettings();
    void tell(const char *what, void (Shell::*notice)());
    void suspend();
    void onWindowState(Qt::WindowState state);

    const CloudConfiguration _configuration;
    Database _database;
    Cloud _cloud;
    HardwareManager _hardware;
    AppSettings _settings;
    UserSettings _userSettings;
    SettingsFile _settingsFile, _userSettingsFile;
    QStringList _unreadSettings; // where files lie now that could not be read
    TaskQueue _work;
    Services _services;
    Shell _shell;
    StartPage _startPage;
    CompanyWork _companyWork;
    StartUp _startUp;
    QTimer _cloudTimer;
    bool _isCheckingCloud = false, _isInBackground = false;
    std::optional<SystemWatcher> _system;
    ScreenKeeper _screen;
    std::unique_ptr<QQmlApplicationEngine> _engine;
    QString _lastWarning; // of the engine
    QQuickWindow *_window = nullptr;
};

} // namespace vardel
