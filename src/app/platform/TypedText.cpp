/*
 * Translates between input methods, which count in bytes of UTF-8, and Qt's fields, which count in
 * UTF-16 units. TextAround asks a field for its text and selection, and TypedText::enter() uses
 * that to turn one step of typing into one QInputMethodEvent, or into a Backspace where a
 * selection is to go.
 */
#include "app/platform/TypedText.h"

#include <QCoreApplication>
#include <QInputMethodEvent>
#include <QTextCharFormat>

namespace vardel {

TextAround::TextAround(QObject *field)
{
    QInputMethodQueryEvent query(
        Qt::ImTextBeforeCursor | Qt::ImTextAfterCursor | Qt::ImCursorPosition | Qt::ImAnchorPosition
        | Qt::ImHints);
    QCoreApplication::sendEvent(field, &query);
    before = query.value(Qt::ImTextBeforeCursor).toString();
    after = query.value(Qt::ImTextAfterCursor).toString();
    selected = query.value(Qt::ImAnchorPosition).toInt() - query.value(Qt::ImCursorPosition).toInt();
    // Qt 6.11 no longer gives passwords ImhHiddenText.
    if (Qt::InputMethodHints(query.value(Qt::ImHints).toInt()) & Qt::ImhSensitiveData) {
        // One star is one byte, so a number of bytes to delete is also the number of characters of
        // the password.
        before.fill('*');
        after.fill('*');
    }
}

// Some count characters where they should count bytes: one that is hit in part counts as a whole.
static bool isInside(const QByteArray &text, qsizetype at)
{
    // Bytes of the form 10xxxxxx continue a character. Both ends of the text count as borders,
    // which keeps the index valid and ends the loops below.
    return at > 0 && at < text.size() && (text[at] & 0xC0) == 0x80;
}

static int charactersAtEnd(const QString &text, int bytes)
{
    const QByteArray all = text.toUtf8();
    // More bytes than there are take the whole text. For 1 byte of "aé" the start is 2, within the
    // "é"; it moves back to 1, and the result is 1.
    qsizetype start = std::max<qsizetype>(0, all.size() - bytes);
    while (isInside(all, start))
        --start;
    return int(QString::fromUtf8(all.sliced(start)).size());
}

static int charactersAtStart(const QString &text, int bytes)
{
    const QByteArray all = text.toUtf8();
    // Here the border moves forward: 1 byte of "éa" becomes 2, which is one character.
    qsizetype end = std::min<qsizetype>(all.size(), bytes);
    while (isInside(all, end))
        ++end;
    return int(QString::fromUtf8(all.first(end)).size());
}

bool TypedText::isEmpty() const
{
    // The cursor does not count, as it means nothing without a composed text.
    return text.isEmpty() && composed.isEmpty() && !bytesBefore && !bytesAfter;
}

void TypedText::enter(QObject *field) const
{
    const TextAround around(field);
    if (bytesBefore && around.selected) { // as the key does it: the selection goes, and nothing beside it
        for (const QEvent::Type type : {QEvent::KeyPress, QEvent::KeyRelease}) {
            QKeyEvent key(type, Qt::Key_Backspace, Qt::NoModifier);
            QCoreApplication::sendEvent(field, &key);
        }
        return;
    }
    QList<QInputMethodEvent::Attribute> looks;
    if (!composed.isEmpty()) {
        QTextCharFormat underlined;
        underlined.setFontUnderline(true);
        // A cursor attribute of length 0 hides the cursor, which is how -1 arrives here.
        looks
            = {{QInputMethodEvent::TextFormat, 0, int(composed.size()), underlined},
               {QInputMethodEvent::Cursor, std::max(0, cursor), cursor >= 0, {}}};
    }
    const int left = charactersAtEnd(around.before, bytesBefore);
    const int right = charactersAtStart(around.after, bytesAfter);
    QInputMethodEvent event(composed, looks);
    // The start is relative to the cursor. In "abc|def" with 2 before and 1 after, it is -2 and
    // the length 3: "bcd" goes and the text takes its place.
    event.setCommitString(text, -left, left + right);
    QCoreApplication::sendEvent(field, &event);
}

} // namespace vardel
