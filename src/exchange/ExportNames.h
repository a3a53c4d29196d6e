#pragma once

#include <QString>

namespace vardel {

class DrawingEntity;
class JobEntity;

// Without blanks and without what Windows forbids, since files travel.
QString cleanFileName(const QString &name);

// What the files of a job begin with. The format is 0 for its reference, 1 for its name, else both.
QString jobFileName(const JobEntity &job, int format);
QString pageFileName(const DrawingEntity &page); // holds its number, so that no two pages share one

} // namespace vardel
