#pragma once

#include <QList>
#include <QString>
#include <QUuid>
#include <vector>

namespace vardel {

struct ExportJob;

// What was noted about a job, in words for print.
struct JobDetailTexts {
    explicit JobDetailTexts(const ExportJob &job); // throws when it cannot be read

    struct Line {
        QString label, text;
    };
    using Lines = std::vector<Line>;
    struct Entry { // a material or a cutout
        QList<QUuid> pages; // on which it is
        QString title;
        Lines lines;
    };
    Lines job, account, customer;
    std::vector<Entry> materials, cutouts;
};

} // namespace vardel
