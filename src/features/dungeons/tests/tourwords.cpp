#include "features/dungeons/screens/tipresetfight.h"
#include "platform/values/numbers.h"
#include "testing/tourwords.h"

static const tour::Kind attempts("attempts", [](const std::string& left) -> Any {
    return New<TipResetFightVO>(TipResetFightVO { .resetNum = values::ParseInt(left), .cost = 50, .EnterCB = {} });
});
