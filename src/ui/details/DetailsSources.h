#pragma once

#include "model/bootstrap/SystemBootstrap.h"
#include "model/templates/CategoryTemplate.h"
#include "model/templates/TemplateTexts.h"
#include "storage/Response.h"

#include <map>
#include <memory>

namespace vardel {

class SessionContext;
struct Store;

// What the forms of the job details are made of. A worker reads it.
struct DetailsSources {
    static Response<std::shared_ptr<const DetailsSources>> read(const Store &store);

    QString textOf(const QString &key) const { return texts.getStringResource(key); }

    struct Form {
        TemplateField fields; // a section of all
        QString summary;
    };
    std::map<QString, Form> forms; // by category
    TemplateTexts texts;
    QList<SystemBootstrap::State> states; // of the USA
};

} // namespace vardel
