#pragma once

#include "model/entities/DrawingEntity.h"

#include <QObject>
#include <stop_token>

namespace vardel {

// How the pieces of a job are laid out for a CNC saw.
struct SawPageOptions {
    Q_GADGET
    Q_PROPERTY(bool hasOnePiecePerPage MEMBER hasOnePiecePerPage)
    Q_PROPERTY(bool turnsLongestEdgeUp MEMBER turnsLongestEdgeUp)
    Q_PROPERTY(bool keepsTexts MEMBER keepsTexts)
    Q_PROPERTY(bool keepsDimensions MEMBER keepsDimensions)
    Q_PROPERTY(bool separatesSeams MEMBER separatesSeams)
    Q_PROPERTY(float seamDistance MEMBER seamDistance)
    Q_PROPERTY(bool replacesEarlierPages MEMBER replacesEarlierPages)
public:
    bool operator==(const SawPageOptions &) const = default;

    bool hasOnePiecePerPage = false; // else one page takes all
    bool turnsLongestEdgeUp = true; // of a piece with a page of its own
    bool keepsTexts = true; // that lie on the pieces
    // On the page for all:
    bool keepsDimensions = false;
    bool separatesSeams = true;
    float seamDistance = 15.24f; // between pieces that share a seam

    bool replacesEarlierPages = false; // all saw pages that the job has
};

// What stays together on a saw page: one piece, or those of one page of the job.
struct SawGroup {
    ElementList elements;
    Rect box; // of the pieces
};

// The pieces of a page as they were drawn; none when it has none or when they cannot be built. Throws
// BuildCancelled.
std::vector<SawGroup> sawGroups(
    std::shared_ptr<const DrawingEntity> page, std::shared_ptr<const EdgeStyleSetEntity> styles,
    SawPageOptions options, std::stop_token stop);

std::vector<DrawingEntity> sawPages(std::vector<SawGroup> groups, SawPageOptions options);

} // namespace vardel
