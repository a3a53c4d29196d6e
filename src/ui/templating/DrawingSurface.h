#pragma once

#include "core/BoxIndex.h"
#include "model/outline/ShapeBuilderException.h"
#include "ui/designer/DesignerSurface.h"

#include <functional>

namespace vardel {

// The canvas of the templating page: shows the open drawing with what the running command does.
class DrawingSurface : public DesignerSurface
{
    Q_OBJECT
    QML_ELEMENT
public:
    explicit DrawingSurface(QQuickItem *parent = nullptr);

    void highlight(const ElementList &elements); // until another page is shown
    bool isSettled() const override { return !_isDeriving && DesignerSurface::isSettled(); }

protected:
    void connectSession(SessionContext &session) override;
    Rect area(QSizeF room) const override;
    bool isDrawnOn(const QRectF &part) override;
    void listContent() override;
    void showInteraction() override;

    OneFinger oneFinger() const override;
    void tapped(DesignCommand &command, Point at) override;
    const Element *elementAt(Point at) const override;

private:
    DrawingContext *drawing() const { return page() ? page()->drawing() : nullptr; }
    void open();
    void derive(); // anew
    bool isPanLocked() const; // one finger works, and the view stays
    void showChanges(const DesignCommand &command); // for a moment
    void addSnapPoints(DisplayList &list, const std::function<bool(int)> &isShowing);
    void addLengthsOfChosen(DisplayList &list); // which lie over those of the drawing
    void showProblem(const ShapeProblem &problem); // as long as its message
    void markProblem(); // one beat

    bool _isPageTurning = false; // by a command: what lies beside the drawing stays away
    ElementList _highlighted;
    std::vector<DisplayList::Label> _lengths; // of the drawing
    std::vector<DisplayList::Marker> _points; // for reference
    std::optional<BoxIndex> _lengthPlaces; // made when something is chosen
    // Pieces with their sizes, angles and names of edges, as a worker has last listed them
    std::shared_ptr<const DisplayList> _derived;
    bool _isDeriving = false, _isDerivedStale = false;

    ElementList _changes; // of the last command, as long as they stand out
    ElementList _reshaped; // of these, with their snap points
    QTimer _changesShown;
    ShapeProblem _problem;
    QTimer _problemBeat;
    int _beats = 0; // left
    float _directionsZoom = 0; // for which the marks for directions were made; 0: there are none
};

} // namespace vardel
