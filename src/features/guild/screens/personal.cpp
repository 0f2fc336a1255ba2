#include "features/guild/screens/personal.h"

#include "data/base/dataport.h"
#include "data/fights/property.h"
#include "data/guild/personalrecords.h"
#include "data/guild/researchport.h"
#include "data/texts/language.h"
#include "features/guild/model/research.h"
#include "features/guild/screens/science.h"
#include "net/request.h"
#include "platform/audio/mixer.h"
#include "platform/ui/above.h"
#include "platform/values/lists.h"
#include "platform/world.h"
#include "ui/common/notices/tipport.h"

#include <fmt/format.h>

DESCRIBE(GuildSciencePersonalController)
DESCRIBE(GuildSciencePersonalCell, imgIcon, imgCoin, txtName, txtLv, txtProperty, txtInfo, txtCoin, txtStrength, effects, objFull, btnUp,
    OnClickBtn)

using M::Language;

// ---- The list ----

void GuildSciencePersonalController::OnEnable()
{
    BaseInitData();
    SetUserData();
    std::exchange(wasShown_, true) ? Reload() : ReloadToTop();
}

/// Lists all researches, at first without their levels.
void GuildSciencePersonalController::BaseInitData()
{
    dataList.clear();
    for (const auto& row : DataPort::sciencePerson->BaseSciencePerson.All())
        dataList.push_back(New<GuildSciencePersonalCellVo>(GuildSciencePersonalCellVo { .sort = row->sort }));
}

/// Adds the levels that the player has learned.
void GuildSciencePersonalController::SetUserData()
{
    for (const auto& own : DataPort::sciencePerson->UserSciencePerson()->ListUserPerson)
        for (const auto& row : dataList)
            if (row->sort == own->sort)
                row->lv = own->lv;
}

void GuildSciencePersonalController::OnClickBtnContribute(int32_t sort)
{
    Request("Guild.updatePlv", { { "index", sort } }).Repeatedly().Send(*this, [sort](GuildSciencePersonalController& list) {
        list.Celebrate(sort);
    });
}

/// Plays the effects of a newly learned level, and updates the list.
void GuildSciencePersonalController::Celebrate(int32_t sort)
{
    world.Get<audio::Mixer>().Play("RunesUp");
    if (const auto screen = GuildScienceLibraryController::Instance())
        screen->UpdateCost();
    BaseInitData();
    SetUserData();
    Reload();
    for (const auto& cell : tbView->object->FindAll<GuildSciencePersonalCell>())
        if (cell->Data() && cell->Data()->sort == sort)
            cell->Flash();
}

// ---- A research in the list ----

/// Empties the texts, since cells are reused for other researches.
void GuildSciencePersonalCell::InitData()
{
    txtCoin->text = txtStrength->text = "X0";
    txtInfo->text = txtProperty->text = "";
}

void GuildSciencePersonalCell::UpdateUI()
{
    InitData();
    txtLv->text = fmt::format("Lv{}", data->lv);
    bsp = DataPort::sciencePerson->BaseSciencePerson.First([this](const Base_science_person& row) { return row.sort == data->sort; });
    if (!bsp)
        return;
    imgIcon->src = "icon/science/" + bsp->urlPic;
    txtName->text = bsp->name;
    bspLvNext = Research::LevelRow(data->lv + 1);
    ShowNow(data->lv);
    btnUp->Shown(bool(bspLvNext));
    objFull->Shown(!bspLvNext);
    if (bspLvNext)
        ShowNext();
}

/// Shows the current effect, such as "Attack:+10 Attack:+0.4%".
void GuildSciencePersonalCell::ShowNow(int32_t lv)
{
    const auto level = Research::LevelRow(lv);
    const auto lines = [&](int32_t part) -> std::string {
        const std::string text = level ? level->propertyData(data->sort, part) : "";
        if (text.empty())
            return "";
        Property property;
        property.InitValueFromJson(text, part == 1 ? "%" : "");
        return values::Join(property.ToStringArray(":+", part == 1), " ");
    };
    const std::string amounts = lines(0), shares = lines(1);
    txtProperty->text = Research::Effect(bsp->info, amounts.empty() && shares.empty() ? "0" : amounts, shares);
}

/// Shows what the next level costs, and its effect or the guild level that is still missing.
void GuildSciencePersonalCell::ShowNext()
{
    const int32_t guildLv = Research::ObstaclesAt(data->lv).guildLv;
    btnUp->Shown(guildLv == 0);
    if (guildLv > 0)
        txtInfo->text = "<color=red>" + Language::DebugGet(18216, { guildLv }) + "</color>"; // "The guild must reach level {0} first."
    else
        txtInfo->text = Language::DebugGet(18215, // "Next: {0}"
            { Research::Gains(*bspLvNext, data->sort, /*isShare=*/false) + Research::Gains(*bspLvNext, data->sort, /*isShare=*/true) });
    for (const std::string& cost : values::Split(bspLvNext->cost)) {
        const std::string kind(values::Entry(cost, 0, ':')), count = fmt::format("X{}", values::Entry(cost, 1, ':'));
        if (kind == "strength") {
            txtStrength->text = count;
        } else if (kind == "gold" || kind == "consCoin") {
            txtCoin->text = count;
            imgCoin->src = "money/" + kind;
        }
    }
}

void GuildSciencePersonalCell::Flash() { ShowLearned(*effects); }

/// Learns the next level, or tells what the player lacks for it.
void GuildSciencePersonalCell::OnClickBtn()
{
    const Research::Obstacles obstacles = Research::ObstaclesAt(data->lv);
    if (obstacles.isTop)
        return TipPort::ViewSys(Language::DebugGet(18213)); // "There is nothing more to learn here."
    if (!obstacles.lackedMoney.empty())
        return TipPort::ViewSys(Language::DebugGet(obstacles.lackedMoney == "consCoin" ? 382 : 62)); // "Not enough…", "Not enough…"
    if (obstacles.lacksStrength)
        return TipPort::ViewSys(Language::DebugGet(18214)); // "Not enough study points."
    if (const auto list = Above<GuildSciencePersonalController>(*this))
        list->OnClickBtnContribute(data->sort);
}
