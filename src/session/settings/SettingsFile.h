#pragma once

#include <QObject>
#include <QThreadPool>
#include <QTimer>
#include <functional>

namespace vardel {

// Keeps one settings file: reads it once, writes it when its owner asks, soon after and only when it changed.
class SettingsFile : public QObject
{
    Q_OBJECT
public:
    SettingsFile(QString path, std::function<QByteArray()> content);
    ~SettingsFile() override; // writes what still waits

    // Hands the file's text over. When that cannot be read, the settings start anew, and the answer is where
    // the old file lies now.
    QString load(const std::function<void(const QByteArray &)> &setContent);
    void save(); // soon
    void saveNow(); // also what could not be written before
    void flush(); // the same, and waits for the disk

signals:
    void failed(const QString &reason);

private:
    void write();

    QString _path;
    std::function<QByteArray()> _content;
    QByteArray _written;
    QTimer _timer;
    QThreadPool _writer; // one thread, so that writes keep their order
};

} // namespace vardel
