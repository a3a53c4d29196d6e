#pragma once

#include "core/TextOf.h"
#include "session/Designer.h"

namespace vardel {

// Before slabs that are not as they should be go to the shop
inline PromptText slabQuestion(const QString &problems)
{
    return PromptText::yesNo(
        textOf("ProblemFoundWithLayout_Title"), textOf("ProblemFoundWithLayout_Content").arg(problems));
}

} // namespace vardel
