#pragma once

#include <QByteArray>
#include <QString>
#include <QThread>
#include <QUrlQuery>

#include <chrono>
#include <functional>
#include <memory>
#include <vector>

namespace vardel {

class HttpServer;
struct HttpRequest;
struct HttpAnswer;
class DevStore;

struct DevAccount {
    QString email = "demo@vardel.example";
    QString password = "countertop"; // the other users have the same one
};

// A stand-in of the cloud on loopback with two demo companies, for ./run and for tests. It works in a thread
// of its own; all functions can be called from any other thread.
class DevCloud
{
public:
    // What a test wants to happen to the requests whose "METHOD path" contains the text.
    struct Disturbance {
        QString request;
        QByteArray body = {}; // only requests whose body contains this
        int status = 0; // answered in place of the work, when given
        QByteArray text = {}; // the same with status 200: "<..." as a page, else as JSON
        int delayMs = 0; // the work is done at once, its answer comes late
        bool cut = false; // the work is done, but the connection is lost in the middle of the answer
        int times = -1; // always
        bool isRepeated = false; // the same request reaches the cloud twice
        bool refusesRows = false; // rows that are sent up are refused, all of them
        std::function<void()> meanwhile = {}; // called while the client waits for its answer
    };
    struct Call {
        QByteArray method;
        QString path;
        bool packed;
        QByteArray body;
        QUrlQuery query;
    };

    explicit DevCloud(DevAccount account = {}, const QString &dataFile = {});
    ~DevCloud();

    bool start(quint16 port = 0); // also again after stop(); 0 then takes the same port as before
    void stop(); // as if the cloud were out of reach; the data stay
    QString baseUri() const;

    void disturb(const Disturbance &disturbance);
    void calm();
    void setFingerprint(const QByteArray &fingerprint); // as if the cloud had been set up anew
    void setClock(std::chrono::milliseconds ahead); // of all other clocks
    void setTokenLife(qint64 seconds); // of the tokens issued from now on
    std::vector<Call> takeCalls(); // those since the last question
    QByteArray record(const QString &id) const; // JSON as a batch hands it out, "null" when unknown
    void edit(
        const QString &id, const QByteArray &changes); // merges JSON into a record, as another user's change

private:
    HttpAnswer answer(const HttpRequest &request);
    HttpAnswer route(const HttpRequest &request);
    QByteArray createToken(const QString &userId) const;
    QString userOf(const HttpRequest &request) const; // empty without a valid token
    template <class F> void onServer(F work) const; // runs it in the server's thread and waits

    DevAccount _account;
    std::unique_ptr<DevStore> _store;
    std::vector<Disturbance> _disturbances;
    std::vector<Call> _calls;
    QThread _thread;
    HttpServer *_server; // deleted by its thread as that ends
    quint16 _port = 0;
    QByteArray _fingerprint; // empty: that of the demo
    qint64 _tokenLife = 24 * 60 * 60; // seconds
};

} // namespace vardel
