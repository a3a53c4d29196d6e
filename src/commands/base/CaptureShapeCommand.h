#pragma once

#include "session/CaptureCommand.h"

namespace vardel {

// Base of the captures that make a shape from places, each measured once.
class CaptureShapeCommand : public CaptureCommand
{
public:
    using CaptureCommand::CaptureCommand;

protected:
    // Centimetres. Only three places on a line would make a longer one.
    static constexpr float kLongestRound = 10000;

    bool accepts(Point point) override;
    bool refuse(const QString &hint); // a reading, and says what to do instead; answers false
    Points places() const; // measured so far

    bool canShowVisualAids() const override { return !_capturePoints.empty(); }
    void updateVisualAidInfo() override;
};

} // namespace vardel
