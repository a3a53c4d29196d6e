#pragma once

#include <QString>
#include <optional>
#include <vector>

namespace vardel {

// Recorded shots, replayed in turn without end. Rows that calibrate a page come only in the first round.
// A row is "calibration point,angle,angle,metres"; "//" begins a comment.
class SampleShots
{
public:
    struct Shot {
        bool isCalibrationPoint;
        float firstAngle, secondAngle, distance;
    };

    bool load(const QString &path); // false when there is no such file
    void rewind();
    bool isEmpty() const { return _shots.empty(); }
    void clear() { _shots.clear(); }
    const Shot *next(); // null when no row is left that may be delivered

private:
    std::vector<Shot> _shots;
    std::size_t _next = 0;
    bool _isFirstRound = true;
};

} // namespace vardel
