#pragma once

#include <QHash>
#include <QObject>
#include <QPointF>
#include <QString>
#include <QUuid>
#include <algorithm>
#include <functional>
#include <map>
#include <memory>
#include <vector>
