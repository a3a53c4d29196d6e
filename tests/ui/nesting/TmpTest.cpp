/*
 * Saves a picture of the nesting page after adding a layout.
 */
#include "ui/nesting/OpenNesting.h"
using namespace vardel;
TEST(Tmp, Look) {
        OpenNesting open(0, {1600,1000});
        open.page->addLayout();
        QTest::qWait(600);
        open.window->grabWindow().save("/tmp/as1.png");
}
