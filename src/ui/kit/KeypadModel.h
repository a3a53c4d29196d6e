#pragma once

#include "core/Units.h"

#include <QObject>
#include <QtQml/qqmlregistration.h>

namespace vardel {

// The number that a keypad changes. The first key replaces what is shown; a key that would make the number
// too long or too high is refused. Numbers are typed with a full stop in every language. What nobody typed is
// never told as typed, so a length keeps the digits that its text leaves out.
class KeypadModel : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(Kind kind MEMBER _kind NOTIFY changed)
    Q_PROPERTY(int decimals MEMBER _decimals NOTIFY changed) // most digits after the point; 0: whole numbers
    Q_PROPERTY(double highest MEMBER _highest NOTIFY changed) // 0: no limit
    Q_PROPERTY(int unitType READ unitType WRITE setUnitType NOTIFY changed) // of a length; -1: the user's
    Q_PROPERTY(double value READ value WRITE setValue NOTIFY changed)
    Q_PROPERTY(bool showsUnit MEMBER _showsUnit NOTIFY changed) // in a field
    Q_PROPERTY(QString valueText READ valueText NOTIFY changed) // as a field shows it
    Q_PROPERTY(QString text READ text NOTIFY changed) // as the keypad shows it, large
    Q_PROPERTY(QString unitText READ unitText NOTIFY changed)
    Q_PROPERTY(QString typedText READ typedText NOTIFY changed)
    Q_PROPERTY(bool isInInches READ isInInches NOTIFY changed)
    Q_PROPERTY(bool isSubtracting MEMBER _isSubtracting NOTIFY changed) // what the step keys do
public:
    enum Kind {
        Number, // as it is, with one decimal
        Length, // centimetres, typed in the unit shown; inches show as a fraction
        Angle // degrees from 0 to 360
    };
    Q_ENUM(Kind)

    explicit KeypadModel(QObject *parent = nullptr);

    double value() const { return _value; }
    void setValue(double value);
    int unitType() const { return _unitType; }
    void setUnitType(int unitType); // the length stays, its text changes
    QString valueText() const;
    QString text() const;
    QString unitText() const;
    QString typedText() const; // in the unit shown
    bool isInInches() const { return _kind == Length && units().isImperial(); }

    Q_INVOKABLE void start(); // shows the value anew; the next key replaces it
    Q_INVOKABLE void press(const QString &key); // a digit, a point, a blank, a slash, or ' for feet
    Q_INVOKABLE void erase();
    Q_INVOKABLE void clear();
    Q_INVOKABLE void step(double amount); // up, or down while subtracting
    // A favourite, or a mark of the dial. A length that was kept in a unit of its own brings that along.
    Q_INVOKABLE void pick(double value, int unitType = -1);

signals:
    void changed();
    void typed(double value); // by the user; may be told twice
    void unitPicked(int unitType); // by the user

private:
    Units units() const;
    QString plainText() const; // the value in the unit shown
    int mostDecimals() const;
    bool fits(const QString &text) const;
    void take(const QString &text, bool isFresh);

    Kind _kind = Number;
    int _decimals = -1, _unitType = -1;
    double _highest = 0, _value = 0;
    QString _typed; // null: the next key replaces the value
    bool _isSubtracting = false, _showsUnit = true;
};

} // namespace vardel
