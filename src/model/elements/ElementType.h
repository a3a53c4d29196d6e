/*
 * Sets out the vocabulary for kinds of elements: their numbers, capability bits, states, the
 * points a hit can refer to, and the lists by which commands narrow what can be hit. The numbers
 * are also positions in the table behind nameOf() and are accepted in stored data, so renumbering
 * changes what such data means. The lists are constants of static lifetime, so an ElementTypes
 * span over one stays valid.
 */
#pragma once

#include <span>

namespace vardel {

enum class ElementType {
    // Zero, and thus what the default argument {} of the reading functions means: the list does
    // not fix a kind.
    Unknown,
    Line,
    Arc,
    Ellipse,
    Text,
    DropIn,
    ReferencePoint,
    AnnotationLineMeasurement,
    SlabShape,
    Slab,
    SeamLine,
    ReferenceNote,
    AnnotationAngleMeasurement,
    // The check on the table's size is tied to this last value; a kind added after it must take
    // that over.
    CapturedPoint
};
using ElementTypes = std::span<const ElementType>;

const char *nameOf(ElementType type); // as stored

// What a kind can do. The bits of IsContainer and HasSnapPoints are in those that say more about it.
enum ElementCapability : int {
    kNoCapability = 0,
    kCaptured = 1,
    kIsContainer = 2,
    // This is 4 plus the container bit 2. Any container shares a bit with it, so a test must
    // compare all bits: (value & 6) == 6.
    kIsSealedContainer = 6,
    kIsUnlockedContainer = 10,
    kIsLockedContainer = 18,
    // Holds the bits of both the unlocked (8) and the locked (16) container, plus 2, so a full
    // test for either of them also matches this one.
    kCanUnlockedContainer = 26,
    kHasSnapPoints = 32,
    // The bit 64 plus the 32 of kHasSnapPoints; the origin variant below is 128 plus 32.
    kHasStartMidEndSnapPoints = 96,
    kHasOriginSnapPoints = 160,
    kCanStyle = 256,
    kCanMeasure = 512,
    kCanFillet = 1024
};

enum class ElementState { Normal, Conflicting };

// Which point of an element a hit or snap refers to.
enum class ElementPointType {
    Unknown,
    // What pointTypeOf() answers for a point near neither end nor the middle.
    None,
    Start,
    Mid,
    End,
    Origin,
    Center,
    Intersection,
    Page,
    CapturedPoint
};

// The kinds that a command lets the user hit.
namespace filter {
// Narrower than its name: slabs, slab shapes, reference notes and captured points are left out.
inline constexpr ElementType kAny[]
    = {ElementType::Line,
       ElementType::Arc,
       ElementType::Ellipse,
       ElementType::Text,
       ElementType::DropIn,
       ElementType::ReferencePoint,
       ElementType::AnnotationLineMeasurement,
       ElementType::SeamLine,
       ElementType::AnnotationAngleMeasurement};
// The same as kAny without the text and the two measurements.
inline constexpr ElementType kSansLabel[]
    = {ElementType::Line,    ElementType::Arc,    ElementType::ReferencePoint,
       ElementType::Ellipse, ElementType::DropIn, ElementType::SeamLine};
inline constexpr ElementType kSnapPoints[]
    = {ElementType::Line, ElementType::Arc, ElementType::ReferencePoint, ElementType::CapturedPoint};
inline constexpr ElementType kSnapPointsAndSeams[]
    = {ElementType::Line, ElementType::Arc, ElementType::ReferencePoint, ElementType::SeamLine,
       ElementType::CapturedPoint};
inline constexpr ElementType kLine[] = {ElementType::Line};
inline constexpr ElementType kLineAndSeam[] = {ElementType::Line, ElementType::SeamLine};
inline constexpr ElementType kLineOrArc[] = {ElementType::Line, ElementType::Arc};
// Line measurements count as text here, angle measurements do not.
inline constexpr ElementType kText[] = {ElementType::Text, ElementType::AnnotationLineMeasurement};
inline constexpr ElementType kSetOrigin[]
    = {ElementType::Line, ElementType::Arc, ElementType::ReferencePoint, ElementType::Ellipse,
       ElementType::CapturedPoint};
inline constexpr ElementType kSetEdgeStyle[] = {ElementType::Line, ElementType::Arc, ElementType::Ellipse};
inline constexpr ElementType kShape[] = {ElementType::SlabShape};
inline constexpr ElementType kLineEdge[] = {ElementType::Line, ElementType::Arc, ElementType::SeamLine};
// The kinds of kLineEdge and the ellipse.
inline constexpr ElementType kEraseSegment[]
    = {ElementType::Line, ElementType::Arc, ElementType::SeamLine, ElementType::Ellipse};
inline constexpr ElementType kOffsetPoint[]
    = {ElementType::Line, ElementType::ReferencePoint, ElementType::SeamLine};
} // namespace filter

} // namespace vardel
