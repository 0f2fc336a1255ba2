#include "features/dungeons/screens/worldboss/worldbossready.h"

#include "data/base/dataport.h"
#include "data/base/rows.h"
#include "data/dungeons/challengerows.h"
#include "data/fights/rows.h"
#include "data/heroes/formationvo.h"
#include "data/heroes/port.h"
#include "data/heroes/records.h"
#include "data/heroes/rows.h"
#include "data/player/port.h"
#include "data/texts/language.h"
#include "features/dungeons/model/worldboss.h"
#include "features/dungeons/screens/worldboss/worldbossfight.h"
#include "game/uiviewname.h"
#include "net/request.h"
#include "platform/values/lists.h"
#include "ui/common/heroes/heromodel.h"
#include "ui/common/notices/tipport.h"
#include "ui/common/things/cellitemlist.h"
#include "ui/framework/main/maincontroller.h"

DESCRIBE(WorldBossReadyFight, figure, txtBossName, txtBossInfo, txt_power, txtNum, heros, cellItemList, cellHeroList, btnFight,
    OnClickFormation, OnClickFight)

using M::Language;

namespace {

const Ptr<Base_worldboss>& Boss() { return DataPort::worldBoss->baseWorldbossToday; }

}

bool WorldBossReadyFight::IsOwn() const { return data->fid == DataPort::user->Uid(); }

/// Returns how many fights the player has left today against his own boss, or for other players.
int32_t WorldBossReadyFight::Left() const
{
    const auto& own = DataPort::worldBoss->userWorldBossRank;
    if (!own)
        return 0;
    return std::max(0, IsOwn() ? Boss()->times - own->times : Boss()->invite - own->invite);
}

/// Without an argument, the screen prepares the fight against the player's own boss.
void WorldBossReadyFight::UpdateUINull() { Data(New<WorldBossReadyFightData>(DataPort::user->Uid())); }

/// Shows the boss, which must be requested first if the client doesn't have its data yet.
void WorldBossReadyFight::UpdateUI()
{
    if (Boss())
        return init();
    btnFight->grey = true;
    Request("WorldBoss.init").Send(*this, [](WorldBossReadyFight& screen) {
        if (Boss())
            screen.init();
    });
}

void WorldBossReadyFight::init()
{
    constexpr std::array figures { 2201, 2202 }; // the enemies' ids for the two bosses
    btnFight->grey = false;
    txtBossName->text = Language::DebugGet(Boss()->name);
    txtBossInfo->text = Language::DebugGet(Boss()->info);
    figure->Data(Rows<Base_enemy>().Find(figures.at(size_t(Boss()->type - 1) % figures.size())));
    updataUI();
    SuperHero();
}

void WorldBossReadyFight::updataUI()
{
    txt_power->text = std::to_string(User_pet::UserFightPower());
    cellItemList->setData(IsOwn() ? Boss()->award : Boss()->award2, /*isShowNum=*/false);
    txtNum->text = fmt::format("{}{}/{}", Language::DebugGet(7036), Left(), IsOwn() ? Boss()->times : Boss()->invite); // "Fights left: "
}

/// Returns the heroes that are strong against this boss, as an award text.
std::string WorldBossReadyFight::GetPetStr()
{
    std::vector<std::string> heroes;
    for (const std::string& id : values::Split(Boss()->pet))
        heroes.push_back(fmt::format("p_{}:1", id));
    return values::Join(heroes);
}

/// Shows the heroes that are strong against this boss. Those that aren't in the line-up are grey.
void WorldBossReadyFight::SuperHero()
{
    superRoleNum = 0;
    cellHeroList->OnUpdateCommonCell = [this](int32_t, Ref<CommonCell> cell) {
        const auto row = cell->Data()->originData.Record<Base_pet>();
        const auto hero = row ? DataPort::pet->GetUserPetPID(row->id) : nullptr;
        const bool isThere = hero && hero->lv > 0 && hero->position > 0;
        cell->setDefaultBg(false);
        cell->setGrey(!isThere);
        superRoleNum += isThere;
    };
    cellHeroList->setData(GetPetStr(), /*isShowNum=*/false);
    heros->Shown(!Boss()->pet.empty());
}

/// Opens the screen for the line-up. When that closes, this screen is updated.
void WorldBossReadyFight::OnClickFormation()
{
    const auto lineup = New<FormationV2VO>();
    lineup->type = FormationType::NORMAL;
    lineup->DestroyCB = [self = Ref<WorldBossReadyFight>(*this)] {
        if (self)
            self->FormatCB();
    };
    MainController::OpenUI(UIViewName::FORMATION, { .data = lineup });
}

/// Called when the screen for the line-up has closed.
void WorldBossReadyFight::FormatCB()
{
    if (!Boss())
        return;
    SuperHero();
    updataUI();
}

/// Starts the fight against the player's own boss, or against that of the player who needs help.
void WorldBossReadyFight::OnClickFight()
{
    if (!Boss())
        return;
    if (Left() < 1)
        return TipPort::ViewSys(Language::DebugGet(17017)); // "Nothing left for today."
    const auto begin = [](WorldBossReadyFight& screen) { StartWorldBoss(screen.data->fid); };
    if (IsOwn())
        Request("WorldBoss.accept_self").Send(*this, begin);
    else
        Request("WorldBoss.accept", { { "fid", data->fid } }).Send(*this, begin);
}
