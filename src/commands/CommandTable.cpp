#include "commands/CommandTable.h"

#include <algorithm>

namespace vardel {

// Commands that menus and bars already name. A row here counts until the command has a file of its own.
// clang-format off
static constexpr CommandRow kUnbuilt[] = {
    unbuilt("CombinePagesCommand", CommandGroup::Unknown, "merge"),

    unbuilt("CaptureArcCommand", CommandGroup::Capture, "captureArc"),
    unbuilt("CaptureCenterlineCommand", CommandGroup::Capture, "captureCenterline"),
    unbuilt("CaptureCircleCommand", CommandGroup::Capture, "captureCircle"),
    unbuilt("CaptureOpeningCommand", CommandGroup::Capture, "captureOpening"),
    unbuilt("CaptureProjectionCommand", CommandGroup::Capture, "laser"),
    unbuilt("CaptureReferencePointCommand", CommandGroup::Capture, "gps_fixed"),
    unbuilt("CaptureRepositionLaserCommand", CommandGroup::Capture, "reposition"),

    unbuilt("DrawArcCommand", CommandGroup::Draw, "arc"),
    unbuilt("DrawBacksplashCommand", CommandGroup::Draw, "backsplash"),
    unbuilt("DrawBumpoutCommand", CommandGroup::Draw, "bumpout"),
    unbuilt("DrawEllipseCommand", CommandGroup::Draw, "ellipse"),
    unbuilt("DrawExtendTrimCommand", CommandGroup::Draw, "extend"),
    unbuilt("DrawLineCommand", CommandGroup::Draw, "line"),
    unbuilt("DrawNotchCommand", CommandGroup::Draw, "notch"),
    unbuilt("DrawRectangleCommand", CommandGroup::Draw, "rectangle"),
    unbuilt("DrawReferencePointCommand", CommandGroup::Draw, "refPoint"),
    unbuilt("DrawScribeLineCommand", CommandGroup::Draw, "scribe"),
    unbuilt("DrawSeamLineCommand", CommandGroup::Draw, "seam"),
    unbuilt("DrawSplitLineCommand", CommandGroup::Draw, "split"),

    unbuilt("DropInAddCommand", CommandGroup::DropIn, "dropin"),
    unbuilt("LayoutSetZeroZeroOriginCommand", CommandGroup::DropIn, "origin"),

    unbuilt("EdgeStyleReplaceCommand", CommandGroup::Style, "find_replace"),
    unbuilt("EdgeStyleReviseCommand", CommandGroup::Style, "border_color"),

    unbuilt("EraseAllElementsCommand", CommandGroup::Erase, "delete_sweep"),
    unbuilt("EraseElementCommand", CommandGroup::Erase, "eraser"),
    unbuilt("EraseLineSegmentCommand", CommandGroup::Erase, "eraseSegment"),

    unbuilt("FilletChamferCommand", CommandGroup::Fillet, "chamfer"),
    unbuilt("FilletRadiusCommand", CommandGroup::Fillet, "radius"),
    unbuilt("FilletSharpCommand", CommandGroup::Fillet, "sharp"),

    unbuilt("OffsetEdgeCommand", CommandGroup::Offset, "offEdge"),
    unbuilt("OffsetElementCommand", CommandGroup::Offset, "offElement"),
    unbuilt("OffsetFlipHorizontalCommand", CommandGroup::Offset, "flip"),
    unbuilt("OffsetFlipVerticalCommand", CommandGroup::Offset, "flip"),
    unbuilt("OffsetPointCommand", CommandGroup::Offset, "offPoint"),
    unbuilt("OffsetPolygonCommand", CommandGroup::Offset, "offPolygon"),
    unbuilt("OffsetShapeCommand", CommandGroup::Offset, "offShape"),

    unbuilt("RotatePageCommand", CommandGroup::Rotate, "rotate_90_degrees_ccw"),

    unbuilt("MeasureParallelLinesCommand", CommandGroup::Measure, "parallel"),
    unbuilt("MeasurePointToPointCommand", CommandGroup::Measure, "points"),
    unbuilt("MeasureSingleLineCommand", CommandGroup::Measure, "dimension"),

    unbuilt("LabelAngleCommand", CommandGroup::Label, "angle"),
    unbuilt("LabelEdgeMeasurementCommand", CommandGroup::Label, "dimension"),
    unbuilt("LabelPointToPointMeasurementCommand", CommandGroup::Label, "points"),
    unbuilt("LabelRemoveEdgeStyleCommand", CommandGroup::Label, "line_style"),
    unbuilt("LabelSegmentMeasurementCommand", CommandGroup::Label, "dimension"),
    unbuilt("LabelSequenceTextCommand", CommandGroup::Label, "pin"),
    unbuilt("LabelTextCommand", CommandGroup::Label, "title"),

    unbuilt("MultiConvertToReferenceNoteCommand", CommandGroup::Multi, "sticky_note_2"),
    unbuilt("MultiEraseCommand", CommandGroup::Multi, "eraser"),
    unbuilt("MultiGroupCommand", CommandGroup::Multi, "group_work"),
    unbuilt("MultiMoveCommand", CommandGroup::Multi, "open_with"),
    unbuilt("MultiOffsetCommand", CommandGroup::Multi, "offElement"),
    unbuilt("MultiPasteToPageCommand", CommandGroup::Multi, "content_paste_go"),
    unbuilt("MultiRotateCommand", CommandGroup::Multi, "rotate_left"),
    unbuilt("MultiRotateToEdgeCommand", CommandGroup::Multi, "rotateToEdge"),
    unbuilt("MultiSelectCommand", CommandGroup::Multi, "highlight_alt"),
    unbuilt("MultiUngroupCommand", CommandGroup::Multi, "workspaces"),

    unbuilt("NestingCommand", CommandGroup::Slab, "nest"),
    unbuilt("ResetShapesAndSlabForJobCommand", CommandGroup::Slab, "restart_alt"),
    unbuilt("AddSlabCommand", CommandGroup::SlabAdd, "addSlab"),
    unbuilt("MoveSlabCommand", CommandGroup::SlabAdd, "open_with"),
    unbuilt("RemoveSlabCommand", CommandGroup::SlabRemove, "deleteSlab"),
    unbuilt("OptimizeShapesOnSlabForJobCommand", CommandGroup::SlabRelayout, "nest"),
    unbuilt("OptimizeSlabCommand", CommandGroup::SlabRelayout, "nest"),
    unbuilt("RotateShapeToEdgesCommand", CommandGroup::EditShape, "rotateToEdge"),
    unbuilt("ShapeEditCommand", CommandGroup::EditShape, "open_with"),

    unbuilt("CapturePhotoCommand", CommandGroup::PhotoCapture, "photo_camera"),
    unbuilt("DeletePhotosCommand", CommandGroup::PhotoCapture, "delete"),
    unbuilt("ImportPhotosCommand", CommandGroup::PhotoView, "add_photo_alternate"),
    unbuilt("MarkUpPhotoCommand", CommandGroup::PhotoView, "draw"),
    unbuilt("PhotosCommand", CommandGroup::PhotoView, "photo_library"),
};
// clang-format on

std::span<const CommandRow> commandTable()
{
    static const std::vector<CommandRow> table = [] {
        std::vector<CommandRow> rows = builtCommands();
        for (const CommandRow &row : kUnbuilt)
            if (std::ranges::none_of(
                    rows, [&](const CommandRow &built) { return !qstrcmp(built.type, row.type); }))
                rows.push_back(row);
        return rows;
    }();
    return table;
}

} // namespace vardel
