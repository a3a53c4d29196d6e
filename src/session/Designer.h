#pragma once

#include "model/elements/HitRequest.h"

#include <QCoroTask>
#include <QHash>
#include <QString>
#include <memory>
#include <vector>

namespace vardel {

class DesignCommand;
class DrawingContext;
using DrawingList = std::vector<std::shared_ptr<DrawingContext>>;

enum class UxDesignerUpdateType { Selection, VisualAid, Preview, Issue, BestFit, Redraw, Debug };
enum class UxDesignerPopupType { Error, Warning, Success, Information, Issue };
enum class PopupResult { None, Primary, Secondary };
enum class UxDesignerAudioType {
    CompleteCapture,
    StartCapture,
    DeviceConnect,
    DeviceDisconnect,
    InvalidCapture,
    StartCommand,
    PhotoTaken
};
enum class UxDesignerPage { Templating, Layout };
enum class DrawingSelectMode { Single, Multiple };
enum class PhotoAction { Capture, Import, Delete };

// What travels into a coroutine has a constructor: GCC 12 destroys aggregates in co_await expressions twice.
struct PromptText {
    PromptText(QString title, QString text, QString primary, QString secondary = {})
        : title(std::move(title))
        , text(std::move(text))
        , primary(std::move(primary))
        , secondary(std::move(secondary))
    {
    }
    QString title, text, primary, secondary;
};

struct DrawingSelectArgs {
    DrawingSelectArgs(DrawingSelectMode mode, QString title, QString hint, bool includeReferenceOnly = false)
        : mode(mode)
        , title(std::move(title))
        , hint(std::move(hint))
        , includeReferenceOnly(includeReferenceOnly)
    {
    }
    DrawingSelectMode mode;
    QString title, hint;
    bool includeReferenceOnly;
};

struct LayoutChoice {
    LayoutChoice() = default;
    LayoutChoice(DrawingList drawings, QString slabProduct)
        : drawings(std::move(drawings))
        , slabProduct(std::move(slabProduct))
    {
    }
    DrawingList drawings;
    QString slabProduct;
};

struct EdgeStyleChoice {
    EdgeStyleChoice() = default;
    EdgeStyleChoice(QHash<int, int> replacements, bool confirmed)
        : replacements(std::move(replacements))
        , confirmed(confirmed)
    {
    }
    QHash<int, int> replacements; // from edge-style id to edge-style id
    bool confirmed = false;
};

// What a session asks of the page that shows it. Pages and tests implement it; without one it is headless().
class Designer
{
public:
    virtual ~Designer() = default;

    virtual void hint(const DesignCommand &command) = 0;
    virtual void uxUpdate(UxDesignerUpdateType type) = 0;
    virtual void popup(
        UxDesignerPopupType type, const QString &title, const QString &message, const QString &details = {})
        = 0;
    virtual void busy(bool on) = 0;
    virtual void play(UxDesignerAudioType sound) = 0;
    virtual void takeMeasurement() = 0;
    virtual std::vector<HitResult> hit(const HitRequest &request) = 0;
    virtual void showDrawing(DrawingContext &drawing) = 0;
    virtual void navigateTo(UxDesignerPage page) = 0;

    virtual QCoro::Task<PopupResult> prompt(PromptText text) = 0;
    virtual QCoro::Task<DrawingList> selectDrawings(DrawingSelectArgs args) = 0;
    virtual QCoro::Task<LayoutChoice> layoutAssistant() = 0;
    virtual QCoro::Task<QString> selectSlab() = 0;
    virtual QCoro::Task<EdgeStyleChoice> replaceEdgeStyles(bool wholeJob) = 0;
    virtual QCoro::Task<bool> photos(PhotoAction action) = 0;

    // Silent; answers every question with nothing.
    static Designer &headless();
};

} // namespace vardel
