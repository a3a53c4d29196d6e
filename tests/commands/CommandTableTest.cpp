/*
 * Checks that the texts named by the command table can be found: type and hint for a command,
 * caption for an input, one text per option for a choice. As the checks are EXPECTs, a missing key
 * doesn't stop the run from trying the rest.
 */
#include "commands/CommandTable.h"

#include "core/TextOf.h"

#include <gtest/gtest.h>

using namespace vardel;

static bool hasText(const QString &key)
{
    // A key that comes back unchanged counts as having no text.
    return textOf(key) != key;
}

TEST(CommandTable, EachCommandHasItsTexts)
{
    for (const CommandRow &row : commandTable()) {
        EXPECT_TRUE(hasText(row.type) && hasText(QString(row.type) + "_Hint")) << row.type;
        for (const CommandInputRow &input : row.inputs) {
            const QString caption = QString("Input_") + input.setting;
            EXPECT_TRUE(hasText(caption) || hasText(QString("Input_%1_%2").arg(row.type, input.setting)))
                << row.type << ' ' << input.setting;
            // Options count from 0 and most is one past the last: 3 asks for _0, _1 and _2.
            for (int i = 0; input.kind == CommandInputRow::Choice && i < input.most; ++i)
                EXPECT_TRUE(hasText(caption + '_' + QString::number(i))) << input.setting << i;
        }
    }
    const std::pair<const char *, int> steps[] // whose hints are found by their numbers
        = {{"CaptureArcCommand_Hint%1", 2},        {"CaptureArcCommand_Hint%1", 3},
           {"CaptureProjectionCommand_Hint%1", 2}, {"CaptureProjectionCommand_Hint%1", 3},
           {"LabelAngleCommand_Hint%1", 1},        {"LabelAngleCommand_Hint%1", 2}};
    for (const auto &[key, number] : steps)
        EXPECT_TRUE(hasText(QString(key).arg(number))) << key << number;
}
