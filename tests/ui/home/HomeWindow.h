#pragma once

#include "ui/PageWindow.h"
#include "ui/home/HomePage.h"

namespace vardel {

// The home page of a stored company, once it is shown.
class HomeWindow : public PageWindow
{
public:
    using PageWindow::PageWindow;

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
