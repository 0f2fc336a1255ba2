#include "data/base/dataport.h"
#include "data/dungeons/port.h"
#include "data/dungeons/records.h"
#include "features/dungeons/screens/raidsv2.h"
#include "features/dungeons/screens/tipresetfight.h"
#include "platform/values/lists.h"
#include "platform/values/numbers.h"
#include "testing/tourwords.h"

static const tour::Kind attempts("attempts", [](const std::string& left) -> Any {
    return New<TipResetFightVO>(TipResetFightVO { .resetNum = values::ParseInt(left), .cost = 50, .EnterCB = {} });
});

/// The data of the window that sweeps a stage.
static const tour::Kind stage("stage",
    [](const std::string& id) -> Any { return New<RaidsV2VO>(RaidsV2VO::Panel, Any(DataPort::copy->GetCopyBuyID(values::ParseInt(id)))); });

static const tour::Kind costs("costs", [](const std::string& pearls) -> Any {
    const auto vo = New<RaidsTipVO>();
    vo->money = values::Numbers(pearls);
    vo->info.assign(vo->money.size(), "A try");
    return vo;
});
