#pragma once

#include <QList>
#include <QObject>
#include <QVariantList>
#include <QtQml/qqmlregistration.h>

namespace vardel {

class SettingsGroup;
class Units;

// Ascending; one that is there already, but for what rounding changes, is not added again.
QList<float> withFavorite(QList<float> lengths, float length);

// As a keypad shows it: text and value
QVariantMap favoriteRow(float length, const Units &units);

// Lengths or sizes that the user keeps beside a field, in centimetres. They are stored with the settings,
// under a key for each sort of field.
class Favorites : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QString key MEMBER _key NOTIFY changed)
    Q_PROPERTY(Form form MEMBER _form NOTIFY changed)
    Q_PROPERTY(bool hasNegative MEMBER _hasNegative NOTIFY changed)
    Q_PROPERTY(QVariantList rows READ rows NOTIFY changed)
public:
    enum Form {
        Lengths, // text, value; negative ones are kept, but shown with `hasNegative` only
        OwnUnits, // text, value, unitType: each is shown in the unit in which it was typed
        Sizes // text, width, height; the height is named first
    };
    Q_ENUM(Form)

    explicit Favorites(QObject *parent = nullptr);

    QVariantList rows() const;
    Q_INVOKABLE void addLength(double value, int unitType = -1); // -1: the unit in use
    Q_INVOKABLE void addSize(double width, double height);
    Q_INVOKABLE void remove(int index); // of a row

signals:
    void changed();

private:
    QVariantList sorted(QVariantList values) const; // as the rows are
    void add(const QVariantMap &favorite);
    void store(const QVariantList &values);

    SettingsGroup &_settings;
    QString _key;
    Form _form = Lengths;
    bool _hasNegative = false;
};

} // namespace vardel
