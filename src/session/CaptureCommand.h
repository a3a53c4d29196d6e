#pragma once

#include "model/entities/DeviceRecords.h"
#include "session/TemplatingCommand.h"

namespace vardel {

class CapturedPointElement;
struct ConfigurationSession;
struct DeviceInformation;
struct Measurement;

// Base of the commands that build geometry from measured points. Each point is an undo step of its own: until
// the command has all it needs, a copy of it goes on the undo stack after every point.
class CaptureCommand : public TemplatingCommand
{
public:
    using CapturedPoints = std::vector<std::shared_ptr<CapturedPointElement>>;
    using TemplatingCommand::TemplatingCommand;

    CaptureCommand *asCapture() final { return this; }

    virtual void onRawMeasurement(
        Measurement measurement, const ConfigurationSession &session, const DeviceInformation &information);
    virtual void onPointMeasurement(Point point);
    void onPagePointClicked(Point) override; // asks the head for a measurement; the place does not matter

    const CapturedPoints &capturePoints() const { return _capturePoints; }
    const ElementList &capturedElements() const { return _capturedElements; }

    bool isPartial() const override;
    void undo() override;
    void redo() override;
    void cancel() override;

    // What the factory and the undo stack ask
    virtual void copyStateFrom(const CaptureCommand &source);
    virtual bool isStepable() const { return true; } // undo and redo resume it in its steps
    virtual bool restartsAfterUndo() const { return false; }
    virtual bool restartsAfterRedo() const { return false; }
    enum class Succession { Continue, Join, Restart };
    virtual Succession successionTo(const DesignCommand &) const { return Succession::Continue; }
    void joinTo(const CaptureCommand &previous) { _previousElements = previous._capturedElements; }
    void goOnFrom(const CaptureCommand &brokenOff); // with the points of one that was cancelled
    bool startsNewElement() const { return !_previousPoint.isValid(); } // or goes on from the one before

protected:
    // A head that never measured on this page, or was moved since, sees it from another place: the user
    // decides about its reading.
    bool isFromOtherPlace(
        const Measurement &measurement, const ConfigurationSession &session,
        const DeviceInformation &information);
    virtual bool accepts(Point) { return true; } // as the next point; if not, says what it wants instead
    void beginAt(Point end); // of the element before
    void executePartialCommand();
    void clearCapturedPoints(); // on the page and in the command
    void startOver(); // a setting has changed what the points measured so far mean
    void removeFromRawMeasurements();
    LogProperties parameters() const override;

    CapturedPoints _capturePoints;
    CapturedPoints _internalCapturePoints; // set aside while a partial step is undone
    ElementList _capturedElements; // created by this command
    ElementList _previousElements; // of the command before, which this one may join
    Point _previousPoint; // taken over from the command before, not measured by this one

private:
    std::vector<RawMeasurement> _cancelledReadings;
    bool wasMovedElsewhere(const ConfigurationSession &session) const;
    qint64 _acceptedAt = 0; // when the reading was taken that the user wanted all the same
    std::shared_ptr<CapturedPointElement> _undonePoint; // of the page: later steps change this very one
    QCoro::Task<> askAboutPlace(
        Measurement measurement, ConfigurationSession session, DeviceInformation information);
};

} // namespace vardel
