/*
 * Passes prefix, current number and total between a form and the settings of the running command,
 * and can find the total by counting. countPieces() notes the ids of the pages and has each one
 * validated; count() takes the answers from the session's drawingSummary signal, adds up the
 * shapes and reports the sum when no id is left. isCounting() reads the same list of ids.
 */
#include "ui/designer/LabelSequence.h"

#include "session/DesignCommand.h"
#include "session/DrawingContext.h"
#include "session/JobContext.h"
#include "session/SessionContext.h"

namespace vardel {

void LabelSequence::begin(CommandInput *input)
{
    _input = input;
    const auto command = input->command();
    if (!command)
        return;
    QString prefix = command->getSetting<QString>("prefix");
    // A stored prefix wins; the page's name stands in only for an empty one.
    if (const DrawingContext *page = command->drawingContext(); page && prefix.isEmpty())
        prefix = page->entity.name;
    emit filled(prefix, command->getSetting<int>("current"), command->getSetting<int>("total"));
}

bool LabelSequence::isValid(const QString &current, const QString &total) const
{
    const auto isNumber = [](const QString &text) {
        bool isNumber = false;
        // The flag tells "0" from text that is no number, for which toInt() returns 0 as well.
        text.toInt(&isNumber);
        return isNumber;
    };
    return isNumber(current) && isNumber(total);
}

void LabelSequence::store(const QString &prefix, const QString &current, const QString &total)
{
    const auto command = _input ? _input->command() : nullptr;
    if (!command)
        return;
    // Text that is no integer would be stored as 0, so isValid() has to be asked before.
    command->setSetting("current", current.toInt());
    command->setSetting("prefix", prefix);
    command->setSetting("total", total.toInt());
}

void LabelSequence::countPieces()
{
    const auto command = _input ? _input->command() : nullptr;
    const DrawingContext *shown = command ? command->drawingContext() : nullptr;
    if (!shown || isCounting())
        return;
    _pageName = shown->entity.name;
    _total = 0;
    _checks
        = connect(&command->session().events, &SessionEvents::drawingSummary, this, &LabelSequence::count);
    DrawingList pages;
    std::ranges::copy_if(shown->job.drawings(), std::back_inserter(pages), [&](const auto &page) {
        // A page without a name is counted alone, or all the unnamed ones would match each other.
        return page.get() == shown || (!_pageName.isEmpty() && page->entity.name == _pageName);
    });
    // All ids are noted before the first check starts, so that an early answer can't end the count
    // while pages are still missing.
    for (const auto &page : pages)
        _uncounted << page->entity.id;
    emit isCountingChanged();
    for (const auto &page : pages)
        page->updateValidation();
}

void LabelSequence::count(DrawingContext *page)
{
    // Summaries of other pages, and a second one of the same page, are not added.
    if (!_uncounted.removeOne(page->entity.id))
        return;
    _total += int(page->validation.shapes.size());
    if (isCounting())
        return;
    end();
    emit counted(_pageName, _total);
}

void LabelSequence::end()
{
    disconnect(_checks);
    _uncounted.clear();
    emit isCountingChanged();
}

} // namespace vardel
