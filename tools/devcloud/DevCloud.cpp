#include "devcloud/DevCloud.h"

#include "devcloud/DemoCompanies.h"
#include "devcloud/DevStore.h"
#include "devcloud/HttpServer.h"

#include <QDateTime>
#include <QMessageAuthenticationCode>

namespace vardel {

namespace {

const QString Api = "/api/client2/";

QByteArray toBytes(const Json &json)
{
    return QByteArray::fromStdString(json.dump());
}

QByteArray encoded(const QByteArray &data)
{
    return data.toBase64(QByteArray::Base64UrlEncoding | QByteArray::OmitTrailingEquals);
}

QByteArray signature(const QByteArray &text, const QByteArray &secret)
{
    return encoded(QMessageAuthenticationCode::hash(text, secret, QCryptographicHash::Sha256));
}

HttpAnswer answerWith(const Json &json)
{
    return {.body = toBytes(json)};
}

HttpAnswer refuseRows(const HttpRequest &request)
{
    Json results = Json::array();
    for (const Json &row : Json::parse(request.body.toStdString()))
        results.push_back({{"id", row.at("entityId")}, {"result", 2}, {"message", "refused"}});
    return answerWith(results);
}

} // namespace

DevCloud::DevCloud(DevAccount account, const QString &dataFile)
    : _account(std::move(account))
    , _store(std::make_unique<DevStore>(_account.email, dataFile))
    , _server(new HttpServer([this](const HttpRequest &request) { return answer(request); }))
{
    _server->moveToThread(&_thread);
    QObject::connect(&_thread, &QThread::finished, _server, &QObject::deleteLater);
    _thread.setObjectName("devcloud");
    _thread.start();
}

DevCloud::~DevCloud()
{
    _thread.quit();
    _thread.wait();
}

template <class F> void DevCloud::onServer(F work) const
{
    QMetaObject::invokeMethod(_server, work, Qt::BlockingQueuedConnection);
}

bool DevCloud::start(quint16 port)
{
    bool listens = false;
    onServer([&] {
        listens = _server->listen(QHostAddress::LocalHost, port ? port : _port);
        _port = _server->serverPort();
    });
    return listens;
}

void DevCloud::stop()
{
    onServer([this] { _server->close(); });
}

QString DevCloud::baseUri() const
{
    return QString("http://127.0.0.1:%1/").arg(_port);
}

void DevCloud::disturb(const Disturbance &disturbance)
{
    onServer([&] { _disturbances.push_back(disturbance); });
}

void DevCloud::calm()
{
    onServer([this] { _disturbances.clear(); });
}

void DevCloud::setFingerprint(const QByteArray &fingerprint)
{
    onServer([&] {
        _fingerprint = fingerprint;
        _store->setFingerprint(fingerprint.toStdString());
    });
}

void DevCloud::setClock(std::chrono::milliseconds ahead)
{
    onServer([&] { _store->clockMs = ahead.count(); });
}

void DevCloud::setTokenLife(qint64 seconds)
{
    onServer([&] { _tokenLife = seconds; });
}

std::vector<DevCloud::Call> DevCloud::takeCalls()
{
    std::vector<Call> calls;
    onServer([&] { std::swap(calls, _calls); });
    return calls;
}

QByteArray DevCloud::record(const QString &id) const
{
    QByteArray json;
    onServer([&] { json = toBytes(_store->record(id)); });
    return json;
}

void DevCloud::edit(const QString &id, const QByteArray &changes)
{
    onServer([&] { _store->edit(id, Json::parse(changes.toStdString())); });
}

QByteArray DevCloud::createToken(const QString &userId) const
{
    const qint64 now = _store->now() / 1000;
    const Json claims = {{"sub", userId.toStdString()}, {"nbf", now}, {"exp", now + _tokenLife}};
    const QByteArray text = encoded(R"({"alg":"HS256","typ":"JWT"})") + '.' + encoded(toBytes(claims));
    return text + '.' + signature(text, _store->secret());
}

QString DevCloud::userOf(const HttpRequest &request) const
{
    const auto parts = request.headers.value("authorization").split(' ').value(1).split('.');
    if (parts.size() != 3 || signature(parts[0] + '.' + parts[1], _store->secret()) != parts[2])
        return {};
    const Json claims
        = Json::parse(QByteArray::fromBase64(parts[1], QByteArray::Base64UrlEncoding).toStdString());
    return claims.at("exp") > _store->now() / 1000
        ? QString::fromStdString(claims.at("sub").get<std::string>())
        : QString();
}

HttpAnswer DevCloud::answer(const HttpRequest &request)
{
    _calls.push_back(
        {request.method, request.path, request.headers.value("content-encoding") == "gzip", request.body,
         request.query});

    const QString name = QString::fromLatin1(request.method) + ' ' + request.path;
    Disturbance disturbance;
    for (Disturbance &candidate : _disturbances)
        if (candidate.times != 0 && name.contains(candidate.request)
            && request.body.contains(candidate.body)) {
            --candidate.times;
            disturbance = candidate;
            break;
        }

    HttpAnswer answer{.status = disturbance.status};
    if (!disturbance.text.isNull()) {
        answer.status = 200;
        answer.body = disturbance.text;
        if (answer.body.startsWith('<'))
            answer.type = "text/html";
    } else if (!disturbance.status) {
        try {
            if (disturbance.isRepeated)
                route(request);
            answer = disturbance.refusesRows ? refuseRows(request) : route(request);
        } catch (const Json::exception &) {
            answer = {.status = 400};
        }
    }
    if (disturbance.meanwhile)
        disturbance.meanwhile();
    answer.delayMs = disturbance.delayMs;
    answer.clockMs = _store->clockMs;
    answer.cut = disturbance.cut;
    return answer;
}

HttpAnswer DevCloud::route(const HttpRequest &request)
{
    if (!request.path.startsWith(Api))
        return {.status = 404};
    const QStringList path = request.path.sliced(Api.size()).split('/');
    const QString call = QString::fromLatin1(request.method) + ' ' + path.first() + '/' + path.value(1);
    const auto body = [&] { return Json::parse(request.body.toStdString()); };

    if (call == "POST auth/login") {
        const Json login = body();
        const QString user = _store->userWithEmail(QString::fromStdString(login.value("email", "")));
        if (user.isEmpty() || _account.password.isEmpty()
            || login.value("password", "") != _account.password.toStdString())
            return {.status = 401};
        return answerWith({{"token", createToken(user).toStdString()}, {"id", user.toStdString()}});
    }
    if (call == "POST user/forgot-password")
        return {};
    if (call == "GET sync/fingerprint")
        return answerWith(
            {{"fingerprint", _fingerprint.isEmpty() ? DemoFingerprint : _fingerprint.toStdString()}});
    const QString user = userOf(request);
    if (user.isEmpty())
        return {.status = 401};

    if (call == "GET sync/batch")
        return answerWith(_store->batch(body(), user));
    if (call == "POST sync/new")
        return answerWith(_store->write(body(), true, user));
    if (call == "PUT sync/updated")
        return answerWith(_store->write(body(), false, user));
    if (call.startsWith("GET sync/") && (path.value(2) == "query" || path.value(2) == "query-relations")) {
        DevQuery query;
        query.roots = QStringList(path[1]) + request.query.allQueryItemValues("relations");
        query.withRelated = path[2] == "query-relations";
        for (const QString &type : request.query.allQueryItemValues("types"))
            query.types.insert(type.toInt());
        query.parentType = request.query.queryItemValue("parentType").toInt();
        query.epoch = request.query.queryItemValue("epoch").toLongLong();
        query.activeOnly = request.query.queryItemValue("activeOnly") == "1";
        query.offset = request.query.queryItemValue("offset").toInt();
        query.limit = request.query.queryItemValue("limit").toInt();
        return answerWith(_store->list(std::move(query), user));
    }
    if (path.first() == "entity" && path.value(2) == "asset") {
        if (!_store->mayUse(path[1], user))
            return {.status = 404};
        if (request.method == "POST")
            return {.status = _store->saveAsset(path[1], request.body) ? 200 : 400};
        if (const auto content = _store->asset(path[1]))
            return {.body = *content, .type = "application/octet-stream"};
        return {.status = 404};
    }
    if (call == "POST event/upload2")
        return answerWith(_store->addEvents(body()));
    if (call == "POST event/attachment")
        return {};
    return {.status = 404};
}

} // namespace vardel
