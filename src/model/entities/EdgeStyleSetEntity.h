#pragma once

#include "model/entities/EdgeStyle.h"
#include "model/entities/TypedEntity.h"

#include <vector>

namespace vardel {

// A company's catalogue of edge styles, in the order of their ids. Elements carry the id of theirs.
class EdgeStyleSetEntity : public TypedEntity
{
public:
    EdgeStyleSetEntity();
    static const EdgeStyleSetEntity &builtIn(); // where no stored set exists

    const std::vector<EdgeStyle> &styles() const { return _styles; }
    void setStyles(std::vector<EdgeStyle> styles);
    void updateWith(const std::vector<EdgeStyleModel> &originals); // adds and changes

    const EdgeStyle *getEdgeStyle(int id) const; // null for an unknown id
    const EdgeStyle *findByName(const QString &name) const; // as written; null: none. The last of equal ones
    const EdgeStyle *findByShortName(const QString &shortName) const;
    bool is(int id, EdgeCharacteristic characteristic) const; // false for an unknown id
    bool isEdgeStyleActive(int id) const;

    // The first style of a kind, else the first of all. An empty set answers with the built-in styles.
    const EdgeStyle &first(EdgeCharacteristic characteristic) const;
    const EdgeStyle &getReferenceEdgeStyle() const; // a reference line and nothing else
    const EdgeStyle &getSeamEdgeStyle() const { return first(kSeam); }
    const EdgeStyle &getTextEdgeStyle() const { return first(kText); }
    const EdgeStyle &getDrillHoleStyle() const { return first(kDrillHole); }
    const EdgeStyle &getSplashStyle() const { return first(kSplash); }
    const EdgeStyle &getFinishedStyle() const { return first(kFinished); }
    const EdgeStyle &getUnfinishedStyle() const { return first(kUnfinished); }
    const EdgeStyle *getMiteredStyle() const; // null: there is none

    void logEdgeCharacteristics() const;

protected:
    void fields(FieldArchive &ar) override;

private:
    std::vector<EdgeStyle> _styles;
};

} // namespace vardel
