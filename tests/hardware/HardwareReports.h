/*
 * Records the manager's signals, so that tests can compare whole sequences of events as lists of
 * words. Status signals and notifications add a line to the log, measurements go to a list of
 * their own, and the two waiting methods run the event loop until the expected entry is there or
 * the time is over.
 */
#pragma once

#include "hardware/HardwareManager.h"

#include <QTest>

// Writes down what the manager tells the application, in order.
struct HardwareReports {
    explicit HardwareReports(vardel::HardwareManager &manager)
    {
        using M = vardel::HardwareManager;
        const auto on = [&](auto signal, const char *name) {
            // Captures this, so the object must stay where it was made.
            QObject::connect(&manager, signal, [this, name](vardel::Device *) { log << name; });
        };
        on(&M::hardwareAdded, "added");
        on(&M::hardwareRemoved, "removed");
        on(&M::beforeConnect, "before connect");
        on(&M::connecting, "connecting");
        on(&M::connected, "connected");
        on(&M::connectFailure, "connect failure");
        on(&M::disconnected, "disconnected");
        QObject::connect(&manager, &M::notification, [this](vardel::Device *, const vardel::Notification &n) {
            log << n.title + ": " + n.message;
        });
        QObject::connect(
            &manager, &M::measurement,
            [this](
                vardel::Device *, const vardel::Measurement &measurement,
                const vardel::ConfigurationSession &session, const vardel::DeviceInformation &information) {
                measurements << measurement;
                lastSession = session;
                lastInformation = information;
            });
    }

    // What was reported since the last call, once the last line is there or the time is over.
    QStringList until(const QString &last, int milliseconds = 20000)
    {
        (void)QTest::qWaitFor([&] { return log.contains(last); }, milliseconds);
        // Empties the log even when the time is over, so the caller sees what came instead and the
        // next call starts afresh.
        return std::exchange(log, {});
    }
    bool waitForMeasurements(int count, int milliseconds = 20000)
    {
        // Counts from the start or the last clear, not from the last call.
        return QTest::qWaitFor([&] { return measurements.size() >= count; }, milliseconds);
    }

    QStringList log;
    QList<vardel::Measurement> measurements;
    vardel::ConfigurationSession lastSession;
    vardel::DeviceInformation lastInformation;
};
