/*
 * The owner keeps the settings, and this code moves their text to and from the disk. A request to
 * save starts a 300 ms timer, after which write() asks the owner for its text, compares it with
 * _written, the text last read or handed out, and gives a changed one to a single worker thread. A
 * failed write clears _written, so that the next request does not take the text for stored.
 */
#include "session/settings/SettingsFile.h"

#include "core/Logger.h"
#include "core/WholeFile.h"

#include <QDateTime>
#include <QDir>
#include <QFileInfo>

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

QString SettingsFile::load(const std::function<void(const QByteArray &)> &setContent)
{
    QFile file(_path);
    try {
        if (file.exists()) {
            if (!file.open(QIODevice::ReadOnly))
                throw std::runtime_error(file.errorString().toStdString());
            _written = file.readAll();
            file.close();
        }
        setContent(_written);
    } catch (const std::exception &error) {
        const QString aside = _path + QDateTime::currentDateTime().toString(".yyyy-MM-dd_HH-mm-ss.broken");
        const bool isAside = QFile::rename(_path, aside);
        logException(
            "Service.Settings",
            _path + " cannot be read" + (isAside ? " and was set aside as " + aside : QString()), error);
        // With _written empty, the text of the fresh settings counts as changed, and save() puts a
        // new file at the old path.
        _written.clear();
        setContent({});
        save();
        return isAside ? aside : _path;
    }
    // Settings may have gained defaults while loading; when nothing differs from the file, write()
    // stops at its comparison.
    save();
    return {};
}

void SettingsFile::save()
{
    // A running timer is not started again, so a steady stream of requests cannot put the write
    // off.
    if (!_timer.isActive())
        _timer.start();
}

void SettingsFile::saveNow()
{
    _timer.stop();
    write();
}

void SettingsFile::flush()
{
    saveNow();
    _writer.waitForDone();
}

void SettingsFile::write()
{
    const QByteArray content = _content();
    if (content == _written)
        return;
    // Set before the disk has answered, so that a second call with the same text queues nothing.
    _written = content;
    _writer.start([this, content] {
        QDir().mkpath(QFileInfo(_path).path());
        const QString reason = writeWholeFile(_path, content);
        if (reason.isEmpty())
            return;
        logError("Service.Settings", "Settings were not saved: " + reason, {{"file", _path}});
        // The worker does not touch _written itself: this runs on the thread of the object, where
        // write() uses it.
        QMetaObject::invokeMethod(this, [this, reason] {
            _written.clear(); // the next save tries again, at the latest when the program ends
            emit failed(reason);
        });
    });
}

} // namespace vardel
