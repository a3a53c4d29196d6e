#include "commands/CommandTable.h"

#include "core/TextOf.h"

#include <gtest/gtest.h>

using namespace vardel;

TEST(CommandTable, EachCommandHasANameAndAHint)
{
    for (const CommandRow &row : commandTable())
        for (const QString &key : {QString(row.type), QString(row.type) + "_Hint"})
            EXPECT_NE(textOf(key), key);
}
