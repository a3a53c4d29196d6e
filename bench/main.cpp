#include "UiThread.h"
#include "ui/Ui.h"

#include <malloc.h>

int main(int argc, char **argv)
{
    mallopt(M_ARENA_MAX, 12); // as the program itself
    qputenv("QT_QPA_PLATFORM", "offscreen");
    qputenv("QT_QUICK_BACKEND", "software");
    qputenv("DBUS_SESSION_BUS_ADDRESS", "unix:path=/nowhere"); // keeps off the key store of whoever runs this
    vardel::UiThread app(argc, argv);
    app.setQuitOnLastWindowClosed(false);
    vardel::prepareUi();
    benchmark::Initialize(&argc, argv);
    benchmark::RunSpecifiedBenchmarks();
}
