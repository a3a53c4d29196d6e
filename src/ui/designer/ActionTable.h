#pragma once

#include "ui/designer/DesignerPageModel.h"

#include <concepts>
#include <functional>
#include <vector>

namespace vardel {

class AppSettings;
class SettingsGroup;

// A function on the page that an action belongs to: a free one or a member, for every designer or for one.
template <class R> class OnPage
{
public:
    OnPage() = default;
    template <std::invocable<DesignerPageModel &> F>
    OnPage(F function)
        : _function(std::move(function))
    {
    }
    template <class Page>
    OnPage(R (*function)(Page &))
        : _function([function](DesignerPageModel &page) { return function(static_cast<Page &>(page)); })
        , _fits(&isA<Page>)
    {
    }
    template <class Page>
    OnPage(R (Page::*member)())
        : _function([member](DesignerPageModel &page) { return (static_cast<Page &>(page).*member)(); })
        , _fits(&isA<Page>)
    {
    }
    template <class Page>
    OnPage(R (Page::*member)() const)
        : _function([member](DesignerPageModel &page) { return (static_cast<Page &>(page).*member)(); })
        , _fits(&isA<Page>)
    {
    }

    explicit operator bool() const { return bool(_function); }
    R operator()(DesignerPageModel &page) const { return _function(page); }
    bool fits(const DesignerPageModel &page) const
    {
        return !_fits || _fits(page);
    } // else it must not be called

private:
    template <class Page> static bool isA(const DesignerPageModel &page)
    {
        if constexpr (std::convertible_to<const DesignerPageModel *, const Page *>)
            return true;
        else
            return dynamic_cast<const Page *>(&page);
    }

    std::function<R(DesignerPageModel &)> _function;
    bool (*_fits)(const DesignerPageModel &) = nullptr; // null: every page
};

// What a page offers in a menu or bar, in the order shown. A row without setting does what the ActionCode of
// its name says; else it starts its command, and without one it is disabled.
struct ActionRow {
    const char *place, *name; // place: the menu or bar
    const char *icon = nullptr; // null: the command's own
    const char *command = nullptr; // starts it
    OnPage<bool> isEnabled = {}; // empty: always
    SettingsGroup &(*settings)(AppSettings &) = nullptr;
    const char *setting = nullptr; // toggles it
    bool startsGroup = false; // in its menu
    const char *otherCommand = nullptr; // that the same tool stands for, in another mode
};

// What an action does and when it can. Each file src/ui/.../NameActions.cpp holds the codes of one slice in
// its function nameActions(); the build collects them. Several pages may each have a code of one name.
struct ActionCode {
    const char *name;
    OnPage<void> run;
    OnPage<bool> isEnabled = {}, isVisible = {}; // empty: always
    OnPage<const char *> text = {}; // key of a text that changes
    OnPage<bool> isChecked = {}; // empty: while the command of its row runs

    bool fits(const DesignerPageModel &page) const
    {
        return run.fits(page) && isEnabled.fits(page) && isVisible.fits(page) && text.fits(page)
            && isChecked.fits(page);
    }
};

std::span<const ActionCode> actionCodes(); // of all pages
// The one for this page; null: it is not offered there. Not while the page is still being constructed.
const ActionCode *findActionCode(const char *name, const DesignerPageModel &page);

// Rows for the tables of the pages
inline ActionRow acts(const char *place, const char *name, const char *icon)
{
    return {place, name, icon};
}
inline ActionRow starts(const char *place, const char *name, const char *command, OnPage<bool> isEnabled)
{
    return {place, name, nullptr, command, std::move(isEnabled)};
}
// A group of tools and the one that it begins with
inline ActionRow tools(const char *group, const char *icon, const char *command, OnPage<bool> isEnabled)
{
    return {"groups", group, icon, command, std::move(isEnabled)};
}
inline ActionRow toggles(
    const char *place, const char *name, SettingsGroup &(*settings)(AppSettings &), const char *setting)
{
    return {place, name, "", nullptr, {}, settings, setting};
}
inline ActionRow first(ActionRow row) // of a group in its menu
{
    row.startsGroup = true;
    return row;
}

} // namespace vardel
