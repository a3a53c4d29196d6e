#pragma once

#include "core/Rect.h"
#include "model/elements/HitRequest.h"

#include <QCoroTask>
#include <QHash>
#include <QString>
#include <QUuid>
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
        , canBeCancelled(!this->secondary.isEmpty())
    {
    }
    static PromptText yesNo(const QString &title, const QString &text);

    QString title, text, primary, secondary;
    bool canBeCancelled; // by a button of its own; from the start only where there are two answers
    bool isDangerous = false; // the first answer loses something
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
    EdgeStyleChoice(QHash<int, int> replacements, bool isForThisPage)
        : replacements(std::move(replacements))
        , isForThisPage(isForThisPage)
    {
    }
    QHash<int, int> replacements; // from edge-style id to edge-style id; empty when the user cancelled
    bool isForThisPage = false; // else for the whole job
};

// What a session asks of the page that shows it. This one is for sessions without a page: it is silent and
// answers every question with nothing. Pages and tests put their own answers in place.
class Designer
{
public:
    virtual ~Designer() = default;

    virtual void hint(const DesignCommand &) { }
    virtual void uxUpdate(UxDesignerUpdateType) { }
    virtual void popup(
        UxDesignerPopupType, const QString & /*title*/, const QString & /*message*/,
        const QString & /*details*/ = {})
    {
    }
    virtual void busy(bool) { }
    virtual void play(UxDesignerAudioType) { }
    virtual void takeMeasurement() { }
    virtual double fingerWidth() const { return 0; } // page centimetres that a finger covers
    virtual bool isInSight(const Rect & /*box*/) const { return true; } // some of it
    virtual bool isInUse(QUuid /*photo*/) const { return false; } // the user types or draws in it
    virtual std::vector<HitResult> hit(const HitRequest &request);
    virtual void showDrawing(DrawingContext &) { }
    virtual void navigateTo(UxDesignerPage) { }

    virtual QCoro::Task<PopupResult> prompt(PromptText text);
    virtual QCoro::Task<DrawingList> selectDrawings(DrawingSelectArgs args);
    virtual QCoro::Task<LayoutChoice> layoutAssistant();
    virtual QCoro::Task<QString> selectSlab();
    virtual QCoro::Task<QUuid> selectDropIn(); // null: none
    virtual QCoro::Task<EdgeStyleChoice> replaceEdgeStyles(bool wholeJob);
    virtual QCoro::Task<bool> photos(PhotoAction action);

    static Designer &headless();
};

} // namespace vardel
