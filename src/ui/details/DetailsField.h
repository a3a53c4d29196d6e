#pragma once

#include "model/entities/JobDetailValues.h"

#include <QObject>
#include <QVariant>
#include <QtQml/qqmlregistration.h>
#include <memory>

namespace vardel {

struct DetailsSources;
struct FieldKind;
class JobContext;
struct TemplateField;

// What the fields of one dialog share
struct DetailsHost {
    JobContext &job;
    std::shared_ptr<const DetailsSources> sources;
};

// A field in a form of the job details, with the fields that belong to it. In what the kinds differ stands in
// the table of FieldKinds.cpp. What the user does not touch is stored as it was read.
class DetailsField : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("the forms have them")
    Q_PROPERTY(QString look READ look CONSTANT) // the file of QML that shows it
    Q_PROPERTY(int width READ width CONSTANT) // that it needs
    Q_PROPERTY(QString label READ label CONSTANT)
    Q_PROPERTY(bool isBeside READ isBeside CONSTANT) // its label stands beside, not above
    Q_PROPERTY(bool isPanel READ isPanel CONSTANT) // with fields of its own on a ground of their own
    Q_PROPERTY(QString placeholder READ placeholder CONSTANT)
    Q_PROPERTY(int inputHints READ inputHints CONSTANT)
    Q_PROPERTY(int maxLength READ maxLength CONSTANT)
    Q_PROPERTY(QString favoritesKey READ favoritesKey CONSTANT) // empty: has none
    Q_PROPERTY(bool hasSign READ hasSign CONSTANT)
    Q_PROPERTY(bool hasUnit READ hasUnit CONSTANT) // of its own
    Q_PROPERTY(QString nameLabel READ nameLabel CONSTANT) // of the text beside a choice of edge styles
    Q_PROPERTY(QVariantList choices READ choices CONSTANT) // maps of id and name
    Q_PROPERTY(QVariant value READ value WRITE setValue NOTIFY changed) // its form depends on the kind
    Q_PROPERTY(QString error READ error NOTIFY checked) // why the value cannot stay; empty: it can
public:
    DetailsField(const TemplateField &form, const DetailsHost &host, DetailsField *parent = nullptr);

    const TemplateField &form;
    const DetailsHost host;

    QString look() const;
    int width();
    QString label() const;
    bool isBeside() const;
    bool isPanel() const;
    QString placeholder() const;
    int inputHints() const;
    int maxLength() const;
    QString favoritesKey() const;
    bool hasSign() const;
    bool hasUnit() const;
    QString nameLabel() const;
    Q_INVOKABLE QString stateText(bool isOn) const; // of a switch
    QVariantList choices() const;
    QString summary() const; // as the line that stands for a folded form names it
    QString error() const { return _error; }

    const QVariant &value() const { return _value; }
    QVariant part(const char *name) const { return _value.toMap()[name]; }
    void setValue(const QVariant &value); // by the user
    Q_INVOKABLE void setPart(const QString &name, const QVariant &value); // of a value that is a map

    // Those that belong to an option, or to the field itself. Only one option's are part of the value.
    Q_INVOKABLE QList<QObject *> fieldsOf(const QString &option) const;
    const QList<DetailsField *> &fields() const;
    const DetailsField *find(const QString &name) const; // of fields(); null: none

    void read(const Property &stored);
    Property property() const; // to be stored
    PropertyMap properties(PropertyMap own = {}) const; // the field's own and those of its fields
    bool isChanged() const; // so that what was stored no longer holds
    void reset();
    Q_INVOKABLE bool check(bool isInUse = true); // with the fields below it

signals:
    void changed();
    void checked();

private:
    const TemplateField &textForm() const;
    int leastWidth() const;
    bool belongsToAnotherOption(const QString &name) const;

    const FieldKind &_kind;
    int _width = 0; // once it was asked for
    QVariant _value;
    std::optional<Property> _stored;
    bool _isChanged = false;
    QString _error;
    std::vector<std::pair<QString, QList<DetailsField *>>> _fields; // by option
};

} // namespace vardel
