#include "session/Designer.h"

namespace vardel {

namespace {

class Headless final : public Designer
{
    void hint(const DesignCommand &) override { }
    void uxUpdate(UxDesignerUpdateType) override { }
    void popup(UxDesignerPopupType, const QString &, const QString &, const QString &) override { }
    void busy(bool) override { }
    void play(UxDesignerAudioType) override { }
    void takeMeasurement() override { }
    std::vector<HitResult> hit(const HitRequest &) override { return {}; }
    void showDrawing(DrawingContext &) override { }
    void navigateTo(UxDesignerPage) override { }
    QCoro::Task<PopupResult> prompt(PromptText) override { co_return PopupResult::None; }
    QCoro::Task<DrawingList> selectDrawings(DrawingSelectArgs) override { co_return DrawingList{}; }
    QCoro::Task<LayoutChoice> layoutAssistant() override { co_return LayoutChoice{}; }
    QCoro::Task<QString> selectSlab() override { co_return QString(); }
    QCoro::Task<EdgeStyleChoice> replaceEdgeStyles(bool) override { co_return EdgeStyleChoice{}; }
    QCoro::Task<bool> photos(PhotoAction) override { co_return false; }
};

} // namespace

Designer &Designer::headless()
{
    static Headless headless;
    return headless;
}

} // namespace vardel
