/*
 * Reads rows of a text file into memory and hands them out one at a time, going round at the end.
 * load() fills the list and starts over; next() moves the position and notes when the first round
 * has ended.
 */
#include "hardware/SampleShots.h"

#include "core/Logger.h"
#include "core/TextFile.h"

namespace vardel {

bool SampleShots::load(const QString &path)
{
    QString text;
    try {
        text = readFileData(path, true).value_or(QString());
    } catch (const std::exception &error) {
        logError("Device", QString("No sample file: ") + error.what());
        return false;
    }
    // Reached once the file was read: after a failure the earlier shots stay.
    _shots.clear();
    rewind();
    for (const QString &line : text.split('\n')) {
        const QStringList fields = line.trimmed().split(',');
        if (fields.size() < 4 || fields.first().startsWith("//"))
            continue;
        bool isReadable[3];
        const Shot shot{
            fields[0].trimmed().toLower() == "true", fields[1].toFloat(&isReadable[0]),
            fields[2].toFloat(&isReadable[1]), fields[3].toFloat(&isReadable[2])};
        // A row with an unreadable number is dropped whole.
        if (isReadable[0] && isReadable[1] && isReadable[2])
            _shots.push_back(shot);
    }
    return true;
}

void SampleShots::rewind()
{
    _next = 0;
    _isFirstRound = true;
}

const SampleShots::Shot *SampleShots::next()
{
    // One look at each row at most, so a list of nothing but calibration rows ends in null after
    // its first round. With C, A, B, where C calibrates, the calls give C, A, B, A, B.
    for (std::size_t looked = 0; looked < _shots.size(); ++looked) {
        const Shot &shot = _shots[_next];
        const bool isWanted = _isFirstRound || !shot.isCalibrationPoint;
        if (++_next == _shots.size()) {
            _next = 0;
            _isFirstRound = false;
        }
        if (isWanted)
            return &shot;
    }
    return nullptr;
}

} // namespace vardel
