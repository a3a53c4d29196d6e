#include "session/settings/SettingsFile.h"

#include "core/Logger.h"

#include <QDateTime>
#include <QDir>
#include <QFileInfo>
#include <QSaveFile>

namespace vardel {

SettingsFile::SettingsFile(QString path, std::function<QByteArray()> content)
    : _path(std::move(path))
    , _content(std::move(content))
{
    _writer.setMaxThreadCount(1);
    _timer.setSingleShot(true);
    _timer.setInterval(300);
    connect(&_timer, &QTimer::timeout, this, &SettingsFile::write);
}

SettingsFile::~SettingsFile()
{
    flush();
}

void SettingsFile::load(const std::function<void(const QByteArray &)> &setContent)
{
    QFile file(_path);
    if (file.open(QIODevice::ReadOnly))
        _written = file.readAll();
    try {
        setContent(_written);
    } catch (const std::exception &error) {
        const QString aside = _path + QDateTime::currentDateTime().toString(".yyyy-MM-dd_HH-mm-ss.broken");
        QFile::rename(_path, aside);
        logException("Service.Settings", "Settings cannot be read and were set aside as " + aside, error);
        _written.clear();
        setContent({});
    }
    save();
}

void SettingsFile::save()
{
    if (!_timer.isActive())
        _timer.start();
}

void SettingsFile::flush()
{
    if (_timer.isActive()) {
        _timer.stop();
        write();
    }
    _writer.waitForDone();
}

void SettingsFile::write()
{
    const QByteArray content = _content();
    if (content == _written)
        return;
    _written = content;
    _writer.start([this, content] {
        QDir().mkpath(QFileInfo(_path).path());
        QSaveFile file(_path);
        if (file.open(QIODevice::WriteOnly) && file.write(content) == content.size() && file.commit())
            return;
        const QString reason = file.errorString();
        logError("Service.Settings", "Settings were not saved: " + reason, {{"file", _path}});
        QMetaObject::invokeMethod(this, [this, reason] {
            _written.clear(); // the next save tries again
            emit failed(reason);
        });
    });
}

} // namespace vardel
