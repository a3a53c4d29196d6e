#pragma once

#include <QList>
#include <QString>
#include <QUuid>

namespace vardel {

struct UserCompany {
    QUuid id;
    QString name;
    QList<int> companyTypes;
    QList<QUuid> companyCohorts;
    QList<int> userCapabilities; // granted to the user in this company
};

class UserBootstrap
{
public:
    bool populate(const QByteArray &json); // false when the text cannot be read

    QString fullName() const { return firstName + QLatin1Char(' ') + lastName; }
    bool hasCompanyAccess(QUuid companyId) const;

    QUuid id;
    QString email, firstName, lastName;
    QList<UserCompany> companies;
    QList<QUuid> cohorts;
};

} // namespace vardel
