#pragma once

#include "ui/PageWindow.h"
#include "ui/home/HomePage.h"

namespace vardel {

// The home page of a stored company, once it is shown.
class HomeWindow : public PageWindow
{
public:
    explicit HomeWindow(const QByteArray &letters = "crud")
        : PageWindow(letters)
    {
        settings.general.set("ShowNotWelcomeMessage", true);
    }

    void show(QSize size = {1280, 800})
    {
        shell.showHome();
        open("HomePage", size);
    }
    bool waitForJob() // that the page opens
    {
        return QTest::qWaitFor([this] { return shell.page() == "templating"; });
    }
};

} // namespace vardel
