#include "data/activities/gamerecords.h"
#include "data/activities/luckygame.h"
#include "data/activities/planrows.h"
#include "data/activities/port.h"
#include "data/base/dataport.h"
#include "data/shop/openshop.h"
#include "features/activities/screens/chests/gulfchest.h"
#include "features/activities/screens/games/luckygame.h"
#include "platform/values/lists.h"
#include "platform/values/numbers.h"
#include "testing/run.h"
#include "testing/tourwords.h"
#include "town/scene/localrolecreater.h"

namespace {

/// Taps the nearest visible chest.
void TouchChest(tour::Run& run, const tour::Args& args)
{
    const bool isGuarded = args.Text(0) == "guarded";
    const Ref<stage::Set> gulf = run.TheClient().world.Find<stage::Set>();
    const glm::vec3 own = Quorl2::Walk::LocalRoleCreater::role->WorldPosition();
    float least = 1e6f;
    glm::vec2 nearest { 0 };
    for (const auto& chest : gulf->object->FindAll<GulfTreasureChest>()) {
        const glm::vec3 place = chest->transform->WorldPosition(), at = gulf->Seen().OnScreen(place + glm::vec3(0, 0.3f, 0));
        const bool isSeen = at.z > 0 && at.x > 350 && at.x < 1200 && at.y > 240 && at.y < 590;
        if ((chest->UserChestCommon()->fightid != 0) != isGuarded || !isSeen || glm::distance(place, own) > least)
            continue;
        least = glm::distance(place, own);
        nearest = at;
    }
    if (least > 1000)
        throw std::runtime_error("there is no such chest to be seen");
    run.TheUi().Down(0, nearest);
    run.TheClient().Pass(0.05);
    run.TheUi().Up(0, nearest);
}

void TurnPieces(tour::Run& run, const tour::Args&)
{
    json::value& status = run.TheClient().game.Find(run.Account()).Record("user_puzzle")["status"];
    std::string turned(status.as_string());
    std::ranges::replace_if(turned, [](char sign) { return sign != ','; }, '2');
    status = turned;
}

const tour::Words words {
    { "chest [KIND]", "touches the nearest treasure chest of the gulf: one without guards, or a `guarded` one", TouchChest },
    { "pieces", "the player has turned over all pieces of the torn picture", TurnPieces },
};

const tour::Kind plans("plan", [](const std::string& id) -> Any { return DataPort::activity->listPlan.Find(values::ParseInt(id)); });

/// The prizes that the wheel has given, with a button to turn it again.
const tour::Kind wheel("wheel", [](const std::string& awards) -> Any {
    const auto result = New<TipLuckyGameAwardsVo>();
    for (const std::string& award : values::Split(awards))
        result->awards.push_back(New<LuckyGameTipCellVo>(LuckyGameTipCellVo { award, 2 }));
    result->type = result->awards.size() > 1 ? 1 : 0;
    result->OnClickAction = [](int32_t type) { LuckyGameController::Instance()->OnClickOnceAgain(type); };
    return result;
});

}
