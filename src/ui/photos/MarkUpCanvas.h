#pragma once

#include "model/entities/MarkUp.h"
#include "ui/designer/ImageNodes.h"

#include <QElapsedTimer>
#include <QFont>
#include <QImage>
#include <QQuickItem>
#include <array>
#include <memory>
#include <optional>

namespace vardel {

class MarkUpPhotoCommand;
class PhotoContext;
class SessionContext;

// A photo on which the running mark-up command draws. Each finished mark is stored at once.
//
// It lies in three layers: the bare photo, the finished marks, which a worker paints, and what is being
// drawn, painted at once by the same code. So a stroke follows the pen however many marks there are, and
// nothing jumps when the pen is lifted.
class MarkUpCanvas : public QQuickItem
{
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(std::shared_ptr<vardel::PhotoContext> photo READ photo WRITE setPhoto NOTIFY photoChanged)
    Q_PROPERTY(QSizeF room READ room WRITE setRoom NOTIFY roomChanged) // into which the photo is fitted
    Q_PROPERTY(QSize photoSize MEMBER _photoSize NOTIFY pictureChanged) // empty: only its thumbnail is here
    Q_PROPERTY(bool isMissing MEMBER _isMissing NOTIFY pictureChanged) // its files are not on this device
    Q_PROPERTY(bool isTyping READ isTyping NOTIFY typingChanged)
    Q_PROPERTY(QPointF textPosition READ textPosition NOTIFY typingChanged)
    Q_PROPERTY(QFont textFont READ textFont NOTIFY typingChanged)
public:
    explicit MarkUpCanvas(QQuickItem *parent = nullptr);
    ~MarkUpCanvas() override;

    const std::shared_ptr<PhotoContext> &photo() const { return _photo; }
    void setPhoto(const std::shared_ptr<PhotoContext> &photo);
    QSizeF room() const { return _room; }
    void setRoom(QSizeF room);

    enum Pointer { Finger, Pen, Eraser }; // a mouse counts as a finger
    Q_ENUM(Pointer)
    Q_INVOKABLE void press(Pointer pointer, QPointF at, double pressure);
    Q_INVOKABLE void move(Pointer pointer, QPointF at, double pressure);
    Q_INVOKABLE void release(Pointer pointer);
    Q_INVOKABLE void cancel(Pointer pointer);

    bool isTyping() const { return _text.has_value(); }
    QPointF textPosition() const;
    QFont textFont() const;
    Q_INVOKABLE void type(const QString &text); // all of it, as it stands
    Q_INVOKABLE void finishText(); // stores it

    bool isSettled() const; // for tests and benchmarks

signals:
    void photoChanged();
    void roomChanged();
    void pictureChanged();
    void typingChanged();

protected:
    void updatePolish() override;
    QSGNode *updatePaintNode(QSGNode *old, UpdatePaintNodeData *) override;
    void itemChange(ItemChange change, const ItemChangeData &data) override;
    bool eventFilter(QObject *receiver, QEvent *event) override;

private:
    std::shared_ptr<MarkUpPhotoCommand> command() const; // null while something else runs
    MarkUp newMark(const char *color, const char *size, decltype(MarkUp::shape) shape) const;
    void addInk(QPointF at, double pressure);
    void tap(QPointF at);
    void finishDrawing();
    void store(MarkUp mark); // and shows it
    void makeClean(MarkUp &stroke);
    void erase(qsizetype index);

    enum Layer { Picture, Marks, Drawing, LayerCount };
    struct LayerState {
        QImage image;
        QRectF rect; // null: all of it
        bool isNew = false; // it has not reached the scene yet
        bool isStale = false; // asked for again while a worker is at it
        bool isPainting = false;
    };
    double pixelRatio() const;
    QRectF placeOf(const LayerState &layer) const;
    void fit();
    void readPicture();
    void paintMarks();
    void install(Layer layer, const QImage &image, const QRectF &rect = {});
    void clear(); // what belongs to the photo before

    std::shared_ptr<PhotoContext> _photo;
    std::weak_ptr<SessionContext> _session; // of the photo
    QSizeF _room;
    QSize _fileSize, _photoSize; // the file shown may be the thumbnail
    bool _isMissing = false;

    std::optional<MarkUp> _drawing, _text;
    Points _passed; // by the stroke being drawn since its last point but one
    std::size_t _pointsShown = 0; // of a stroke that its layer holds, alone and in this size
    std::vector<MarkUp> _finished; // shown with what is being drawn until the layer of marks has them
    std::vector<quint32> _strokes; // drawn since the photo is shown: what can become a shape together
    std::optional<Pointer> _pointer; // that is down
    QPointF _pressedAt;
    bool _isTap = false;
    QElapsedTimer _sincePen;
    QPointF _penAt;
    double _penPressure = 0;

    std::array<LayerState, LayerCount> _layers;
    ImageNodes _nodes{LayerCount};
};

} // namespace vardel
