/*
 * Runs the connection to a head from opening the link to losing it, and turns its shots into
 * angles, a distance and a point. Once the link is open, greet() asks for the head's data and
 * starts the chain of checks on _nextCheck. measure() sends a shot, but the result comes back by
 * another path, the protocol's measured signal to sendMeasurement(). The methods share the values
 * that the protocol keeps, so code that needs fresh ones has to wait for the callback of its
 * request. A shot is reported only while both encoders are calibrated.
 */
#include "hardware/zarvo42/Zarvo42Device.h"

#include "core/JsonText.h"
#include "core/Logger.h"
#include "hardware/CodeText.h"
#include "hardware/EncoderReading.h"
#include "hardware/link/Link.h"

namespace vardel {

namespace {

// 2.818 inches in centimetres, about 7.158, the unit of the distance that goes to laserPoint()
// with it.
constexpr double kEncoderOffsetInCm = 2.818 * 2.54;

// The texts of several names, "VerticalEncoderError, TiltError"
QString textsOf(const char *kind, const QString &names)
{
    QStringList texts;
    for (const QString &name : names.split(", "))
        texts << codeText(kind, name);
    return texts.join(", ");
}

EncoderReading reading(int horizontalTicks, int verticalTicks) // the head counts the other way
{
    // Negating as unsigned wraps instead of overflowing: 5 becomes 4294967291, which as int is -5,
    // and the smallest int stays itself.
    return {int(-quint32(horizontalTicks)), int(-quint32(verticalTicks))};
}

// Null for a code without a message; showError() then only writes the log entry.
const char *moduleErrorKey(int code)
{
    switch (code) {
    case 1:
        return "Hardware42_Laser_Module_Laser_Unavailable_Error";
    case 2:
        return "Hardware42_Laser_Module_Error_Unknown";
    case 203:
        return "Hardware42_Laser_Module_Wrong_Cmd_Syntax_Error";
    case 220:
        return "Hardware42_Laser_Module_Comm_Error";
    case 234:
        return "Hardware42_Laser_Module_Error_Distance_Not_In_Range";
    case 252:
        return "Hardware42_Laser_Module_Laser_Temp_Too_High_Error";
    case 253:
        return "Hardware42_Laser_Module_Laser_Temp_Too_Low_Error";
    case 255:
        return "Hardware42_Laser_Module_Laser_Signal_Too_Low_Error";
    case 256:
        return "Hardware42_Laser_Module_Laser_Signal_Too_High_Error";
    case 259:
        return "Hardware42_Laser_Module_Laser_Voltage_Too_Low_Error";
    default:
        return nullptr;
    }
}

} // namespace

Zarvo42Device::Zarvo42Device(Link *link, QObject *parent, const Zarvo42TimeLimits &limits)
    : Device(parent)
    , _link(link)
    , _limits(limits)
    , _protocol(link, limits.answer)
{
    _modelName = "Trovi-Duo R4.2 (USB)";
    _imageResource = "device_troviduo_connected.png";
    _connectionType = HardwareConnectionType::Usb;
    _hardwareType = HardwareType::Zarvo42;
    _capabilities = {
        HardwareCapability::Session, HardwareCapability::BatteryLevel, HardwareCapability::ShouldAutoConnect};
    // The device owns the link from here on. As a child it is deleted in the QObject destructor,
    // after the members, so it outlives _protocol, which keeps a bare pointer to it.
    link->setParent(this);

    connect(link, &Link::opened, this, &Zarvo42Device::greet);
    connect(link, &Link::closed, this, &Zarvo42Device::lose);
    connect(link, &Link::received, this, [this] { _sinceHeard.start(); });
    connect(&_protocol, &Zarvo42Protocol::timedOut, this, [this] { lose("Response Timeout"); });
    connect(&_protocol, &Zarvo42Protocol::measured, this, &Zarvo42Device::sendMeasurement);
    connect(&_protocol, &Zarvo42Protocol::failed, this, &Zarvo42Device::showError);
    _nextCheck.setSingleShot(true);
    connect(&_nextCheck, &QTimer::timeout, this, [this] { check(); });
}

// Does nothing unless disconnected. Half a line, the calibration flags and the session of the last
// connection are cleared before open(), since greet() runs as soon as the link reports that it is
// open.
void Zarvo42Device::connectDevice()
{
    if (_phase != Phase::Disconnected)
        return;
    _protocol.reset();
    _phase = Phase::Connecting;
    _session.reset();
    configureDeviceInformation();
    _link->open();
}

void Zarvo42Device::greet()
{
    emit connecting();
    _protocol.request("MFD");
    // Commands are answered in turn, so by now the MFD reply has been dealt with too, and the
    // device information can be filled from both.
    _protocol.request("CKS", [this](bool answered) {
        if (isIdle())
            return;
        // Still connecting but unanswered: the link refused the write, or the command waited too
        // long behind MFD. A head that stays silent is handled by timedOut.
        if (!answered)
            return lose("No answer");
        configureDeviceInformation();
        _phase = Phase::Connected;
        emit connected();
        _protocol.request(isCalibrated() ? "LP1" : "LP0");
        if (!isCalibrated())
            showCalibrateNotice();
        _nextCheck.start(isCalibrated() ? _limits.keepAlive : _limits.calibrationCheck);
    });
}

// Waits until the user has turned the head past the reference marks of both encoders, then once a minute
// asks how it is.
void Zarvo42Device::check(const Done &done)
{
    // Taken before the request, because the answer changes it. With the default limits, a head
    // that gets calibrated is noticed by a CES at most about 1 s later and sent LP1; a CKS 1 s
    // after that reads its full status, and from then on CKS follows every 60 s.
    const bool wasCalibrated = isCalibrated();
    _protocol.request(wasCalibrated ? "CKS" : "CES", [this, wasCalibrated, done](bool answered) {
        // The caller hears the outcome even if the connection has ended meanwhile.
        if (done)
            done(answered);
        if (!isConnected())
            return;
        configureDeviceInformation();
        emit statusChanged();
        if (isCalibrated() && !wasCalibrated)
            _protocol.request("LP1");
        if (!isCalibrated() && wasCalibrated)
            showCalibrateNotice();
        // Just calibrated, it still has to tell what else its state is by now.
        _nextCheck.start(isCalibrated() && wasCalibrated ? _limits.keepAlive : _limits.calibrationCheck);
    });
}

void Zarvo42Device::readCalibration(Done done)
{
    // Asking early adds no second chain of checks, as check() restarts the one timer. The callback
    // must be set, because without a connection it is called at once, unchecked.
    isConnected() ? check(done) : done(false);
}

void Zarvo42Device::disconnectDevice()
{
    _link->close();
    _nextCheck.stop();
    // Comes before reset(), which runs the waiting callbacks with false; they look at the
    // connection state to decide whether to go on.
    endConnection();
    _protocol.reset();
}

void Zarvo42Device::lose(const QString &reason)
{
    _link->close();
    _nextCheck.stop();
    loseConnection("LaserDisconnectedMessage_Usb", reason);
    // Last for the same reason as in disconnectDevice(): the callbacks it ends must find the
    // connection gone, or greet()'s would call lose() again.
    _protocol.reset();
}

bool Zarvo42Device::isCalibrated() const
{
    return _protocol.values().isEncoderXCalibrated && _protocol.values().isEncoderYCalibrated;
}

void Zarvo42Device::showCalibrateNotice()
{
    notify(
        "Hardware42_Calibrate_Encoders_Title", "Hardware42_Calibrate_Encoders_Message",
        NotificationPopupType::Information, NotificationPopupMode::Permanent);
}

void Zarvo42Device::measure()
{
    if (!isConnected() || _isMeasuring) // a second tap would measure wherever the head looks by then
        return;
    if (!isCalibrated())
        return showCalibrateNotice();
    _isMeasuring = true;
    // With the default limit of 5 s, a head heard 3 s ago shoots at once, while one heard 8 s ago
    // is asked for its calibration first.
    if (!_sinceHeard.hasExpired(_limits.restart.count()))
        return shoot();
    // Meanwhile it may have been switched off and on, and then its angles count from anywhere.
    _protocol.request("CES", [this](bool answered) {
        // Stays set if the shot follows; otherwise the user may tap again.
        _isMeasuring = answered && isCalibrated();
        if (_isMeasuring)
            return shoot();
        if (answered) {
            showCalibrateNotice();
            _nextCheck.start(_limits.calibrationCheck);
        }
    });
}

void Zarvo42Device::shoot()
{
    // The result does not pass through here: measured is emitted before this callback runs. The
    // flag is cleared on failure too, so a lost connection cannot block later measuring.
    _protocol.request("RAO", [this](bool answered) {
        _isMeasuring = false;
        if (answered)
            _protocol.request("LP1");
    });
}

// RAO arrives with true and RAR with false; the two fill separate sets of values.
void Zarvo42Device::sendMeasurement(bool withOffset)
{
    if (!isConnected())
        return;
    if (!isCalibrated())
        return showCalibrateNotice();
    configureSession();
    const Zarvo42Values &v = _protocol.values();
    const EncoderReading before = withOffset
        ? reading(v.horizontalEncoderTickValueWithOffset, v.verticalEncoderTickValueWithOffset)
        : reading(v.horizontalEncoderTickRawValue, v.verticalEncoderTickRawValue);
    const EncoderReading after = withOffset
        ? reading(v.horizontalPostEncoderTickValueWithOffset, v.verticalPostEncoderTickValueWithOffset)
        : reading(v.horizontalPostEncoderTickRawValue, v.verticalPostEncoderTickRawValue);
    const double distance = withOffset ? v.laserDistanceWithOffsetInCm : v.rawLaserDistanceInCm;
    // The head sends its ticks twice, around the distance. If they show a move, the distance
    // cannot be tied to a direction, and nothing is reported.
    if (after.hasMovedSince(before)) {
        notify(
            "Hardware42_Invalid_Measurement_Title", "Hardware42_Invalid_Measurement_Laser_Moved",
            NotificationPopupType::Error);
        return;
    }
    constexpr int kNotInRange = 234;
    // A readable reply can still bring 0; it is shown like the laser module's own code 234.
    if (distance <= 0)
        return showError({Zarvo42Error::LaserModule, "No distance", kNotInRange});
    // Mind the order: the report takes the altitude first, laserPoint() the azimuth. The point is
    // computed from the doubles, before they are narrowed to float.
    const double altitude = after.altitudeInRadians, azimuth = after.azimuthInRadians;
    report(
        {float(altitude), float(azimuth), float(distance),
         laserPoint(azimuth, altitude, distance, kEncoderOffsetInCm)});
}

void Zarvo42Device::showError(const Zarvo42Error &error)
{
    static constexpr struct {
        const char *name, *messageKey;
    } kCommunicationErrors[] = {
        {"LaserCommandSentSyntaxError", "Hardware42_Comm_Syntax_Error"},
        {"LaserCommandSentChecksumError", "Hardware42_Comm_Checksum_Sent_Error"},
        {"LaserDataReceivedChecksumError", "Hardware42_Comm_Checksum_Receive_Error"},
        {"LaserDataReceivedDecodingError", "Hardware42_Comm_Decode_Receive_Error"},
        {"LaserCommandReceivedSyntaxError", "Hardware42_Comm_Receive_Syntax_Error"},
    };
    // error.kind is the index into the table, so the entries must follow the order of the kinds
    // before LaserModule. The assertion checks their number, not their order.
    static_assert(std::size(kCommunicationErrors) == int(Zarvo42Error::LaserModule));
    if (error.kind == Zarvo42Error::LaserModule) {
        if (const char *key = moduleErrorKey(error.module))
            notify("Hardware42_Laser_Module_Error_Title", key, NotificationPopupType::Error);
        logEvent(
            "Device.Error.42", {{"LaserModuleErrorCode", zarvo42ModuleErrorName(error.module)}},
            {{"LaserModuleErrorMessage", error.message}});
        return;
    }
    const auto &[name, messageKey] = kCommunicationErrors[error.kind];
    notify("Hardware42_Comm_Error_Title", messageKey, NotificationPopupType::Error);
    logEvent(
        "Device.Error.42", {{"LaserCommunicationErrorCode", name}},
        {{"LaserCommunicationErrorMessage", error.message}});
}

void Zarvo42Device::configureSession()
{
    // Made once per connection, by the first measurement that arrives while calibrated;
    // connectDevice() clears it. Later battery levels do not change it.
    if (_session)
        return;
    ConfigurationSession session;
    session.sessionId = _protocol.values().sessionId;
    session.deviceId = serialId();
    session.hardwareVersion = 4;
    session.hardwareRevision = 2;
    session.softwareVersion = _protocol.values().softwareVersion;
    session.batteryLevel = _batteryLevel;
    session.lastError = "NA";
    _session = session;
}

void Zarvo42Device::configureDeviceInformation()
{
    const Zarvo42Values &values = _protocol.values();
    _serialId = values.serialId;
    _batteryLevel = values.batteryLevel;
    DeviceInformation information;
    information.hardwareIdentifier = serialId();
    information.hardwareName = modelName();
    information.hardwareType = hardwareType();
    information.connectedAt = ticksNow();
    information.connectionType = nameOf(connectionType());
    information.batteryLevel = _batteryLevel;
    information.hardwareVersion = values.hardwareVersion;
    information.softwareVersion = values.softwareVersion;
    information.lastError = "NA";
    const QString names = zarvo42StatusNames(values.laserStatus);
    // The names are empty when the status is 0 and no name stands for 0; then the number is looked
    // up instead.
    const QString status = names.isEmpty() ? QString::number(values.laserStatus) : names;
    information.laserStatus = textsOf("LaserStatus", status);
    information.encoderStatus = textsOf("EncoderStatus", status);
    information.restartReason = textsOf("Restart", zarvo42StartCodeName(values.laserStartupCode));
    information.sessionId = values.sessionId;
    information.isCalibrated = isCalibrated();
    _information = information;
}

} // namespace vardel
