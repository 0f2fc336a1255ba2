#include "features/guild/screens/boss/guildboss.h"

#include "data/base/dataport.h"
#include "data/base/rows.h"
#include "data/dress/records.h"
#include "data/guild/port.h"
#include "data/guild/records.h"
#include "data/guild/rows.h"
#include "data/heroes/records.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/texts/language.h"
#include "features/guild/model/guildboss.h"
#include "game/singleton.h"
#include "net/request.h"
#include "platform/values/members.h"
#include "platform/values/numbers.h"
#include "ui/common/heroes/heromodel.h"
#include "ui/common/notices/tipport.h"
#include "ui/common/things/cellitemlist.h"
#include "ui/framework/main/maincontroller.h"
#include "ui/framework/views/tabcontroller.h"
#include "ui/framework/views/whenclosed.h"

DESCRIBE(GuildBossCheer, heroModel, txtName, objRole)
DESCRIBE(GuildBossHurtCell, rankImg, rankImg1, txtRankNum, txtName, txtGuild, txtHurtScore, btnRemind, OnClickRemind)
DESCRIBE(GuildBossController, tabs, txtFightNum, txtTitleName, txtNameRank, txtMyRank, txtMyRankNum, txtMyScore, txtGuildScience,
    txtInspire, guildBossHurtRank, objHero, objTipe, cheers, txtTipInspire, txtTipInspireNext, txtTipInspireNum, txtTipInspireSpar,
    btnInspire, btnFight, OnClickSelectTab, OnClickOpenInspire, OnClickCloseInspire, OnClickInspire, OnClickPrize, OnClickExplain,
    OnClickFight, OnClickReady, CheckDay)
DESCRIBE(GuildBossPrizeRankCell, txtName, awards)
DESCRIBE(GuildBossPrizeRank, tabs, list, txtInfo, OnClickSelectTab)

using M::Language;

namespace {

GuildBossRanks& Ranks() { return *DataPort::guild->rankData; }

/// Returns a place in a ranking as text, or the word for "none".
std::string PlaceOf(const json::object& reply, std::string_view key)
{
    const int32_t place = GuildBoss::PlaceIn(reply, key);
    return place != 0 ? std::to_string(place) : Language::DebugGet(40); // "Unranked"
}

/// Returns a bonus in percent, such as "10" for 0.1.
std::string PercentOf(const Ptr<Base_embrave>& row)
{
    return row ? fmt::format("{:.7g}", double(values::ParseFloat(row->buff)) * 100) : "";
}

}

InspireData::InspireData(const json::object& entry)
    : name(values::TextIn(entry, "name"))
{
    if (const json::value* hero = entry.if_contains("user_pet"))
        userPet = NewRecord<User_pet>(*hero);
    if (const json::value* worn = entry.if_contains("user_dress"); worn && worn->is_array() && userPet) {
        std::vector<Ptr<User_dress>> dresses;
        for (const json::value& each : worn->get_array())
            dresses.push_back(NewRecord<User_dress>(each));
        userPet->belongings.dresses = std::move(dresses);
    }
}

// ---- The ranking ----

/// Shows a member's damage. Elders and the leader also get a button that reminds members who haven't fought yet.
void GuildBossHurtCell::UpdateUI()
{
    const User_guild_boss& row = *Data();
    const auto my = DataPort::guild->GetMyMember();
    const bool hasMedal = row.rank >= 1 && row.rank <= 3;
    rankImg->Shown(hasMedal);
    rankImg->src = fmt::format("rank/{}medal", std::array { "gold", "silver", "bronze" }[hasMedal ? size_t(row.rank) - 1 : 0]);
    rankImg1->Shown(row.rank >= 4 && row.rank <= 10);
    txtRankNum->Shown(!hasMedal);
    txtRankNum->font = row.rank == 0 ? "small" : "strong";
    txtRankNum->text = row.rank == 0 ? Language::DebugGet(23272) : std::to_string(row.rank) + Language::DebugGet(162); // "Unranked", "."
    txtName->text = Escaped(row.name);
    txtGuild->text = Escaped(row.gname);
    txtHurtScore->text = std::to_string(row.count);
    // duty 1: an elder, 2: the leader
    btnRemind->Shown(row.uid != DataPort::user->Uid() && row.count <= 0 && my && my->duty >= 1 && row.hitBoss != -1);
    btnRemind->grey = row.hitBoss > 0; // reminded already
}

void GuildBossHurtCell::OnClickRemind()
{
    if (Data()->hitBoss > 0)
        return TipPort::ViewSys(Language::DebugGet(23273)); // "You have reminded them already."
    Request("GuildBoss.remind", { { "fid", Data()->uid } }).Send(*this, [row = Data()](GuildBossHurtCell& cell) {
        row->hitBoss = 1;
        cell.UpdateUI();
        TipPort::ViewSys(Language::DebugGet(23274)); // "The reminder is on its way."
    });
}

void GuildBossController::OnClickSelectTab(int32_t tab)
{
    if (std::exchange(selectTab, tab) == tab || (tab != 0 && tab != 1))
        return;
    Request("GuildBoss.GetRank", { { "type", tab } })
        .Send(
            *this,
            [tab](GuildBossController& screen, const json::object& reply) {
                GuildBossRanks& ranks = Ranks();
                ranks.memberRank = tab == 0 ? PlaceOf(reply, "rank1") : values::TextIn(reply, "rank1");
                ranks.guildRank = tab == 0 ? PlaceOf(reply, "rank2") : values::TextIn(reply, "rank2");
                ranks.guildHurt = values::TextIn(reply, "guildHurt");
                if (screen.selectTab == tab)
                    tab == 0 ? screen.MemberRank() : screen.GuildRank();
            },
            [](GuildBossController& screen) { screen.selectTab = -1; });
}

void GuildBossController::MemberRank()
{
    const auto& mine = DataPort::guild->userGuildBoss;
    // "Damage by member", "Your rank"
    ShowRanking(23049, 23051, DataPort::user->data->name, Ranks().memberRank, std::to_string(mine ? mine->count : 0));
}

void GuildBossController::GuildRank()
{
    const auto& guild = DataPort::guild->userGuild;
    // "Damage by guild", "Your guild's rank"
    ShowRanking(23050, 23053, guild ? guild->name : "", Ranks().guildRank, Ranks().guildHurt);
}

/// Shows the ranking of members or of guilds, with the own place below it. `title` and `own` are the numbers of the texts for both
/// headings.
void GuildBossController::ShowRanking(
    int32_t title, int32_t own, const std::string& name, const std::string& place, const std::string& score)
{
    txtTitleName->text = Language::DebugGet(title);
    txtMyRank->text = Language::DebugGet(own);
    txtNameRank->text = Escaped(name);
    txtMyRankNum->text = place;
    txtMyScore->text = score;
    guildBossHurtRank->Rows(DataPort::guild->GetUserGuildBossList());
}

// ---- The screen ----

void GuildBossController::OnCreate()
{
    UIViewController::OnCreate();
    for (const Ref<Label>& label : { txtGuildScience, txtTitleName, txtMyScore, txtMyRank, txtFightNum })
        label->text = "";
    objTipe->Shown(false);
    UpdateInspire({});
    ShowCheers(false); // until the reply comes, as other members may have cheered
}

void GuildBossController::OnBeforeShow()
{
    btnFight->grey = !DataPort::guild->guildBossPrizeData; // disabled until the server has sent which boss is the current one
    Ask();
    Repeat(1, 1, "CheckDay");
}

/// Loads the data again when a new day begins: at midnight all bosses have their full life again, and the bonuses from cheering end.
void GuildBossController::CheckDay()
{
    if (day_ != GuildBoss::Today())
        Ask();
}

/// Requests the current boss, the members who have cheered, and the ranking.
void GuildBossController::Ask()
{
    day_ = GuildBoss::Today();
    const auto take = [](GuildBossController& screen, const json::object& reply) {
        screen.day_ = GuildBoss::Today(); // calculated again, because the reply has corrected the client's copy of the server time
        if (reply.contains("config"))
            screen.callBack(reply);
        screen.ShowCheers(true);
    };
    Request("GuildBoss.config").Send(*this, take, [](GuildBossController& screen) { screen.ShowCheers(true); });
}

void GuildBossController::ShowCheers(bool isShown) { objHero->alpha = txtInspire->alpha = isShown ? 1 : 0; }

/// Shows the current boss: cheers, places, the fights left and the ranking.
void GuildBossController::callBack(const json::object& reply)
{
    UpdateInspire(reply);
    Ranks().memberRank = PlaceOf(reply, "rank1");
    Ranks().guildRank = PlaceOf(reply, "rank2");
    DataPort::guild->LoadGuildBossPrize(reply.at("config"));
    const auto& mine = DataPort::guild->userGuildBoss;
    btnFight->grey = !mine || mine->num <= 0;
    txtFightNum->text = Language::DebugGet(23048) + std::to_string(mine ? mine->num : 0); // "Fights left: "
    const auto& guild = DataPort::guild->userGuild;
    const auto courage = guild ? guild->GetUserGuildScience(GuildScienceType::COURAGE) : nullptr;
    txtGuildScience->text = fmt::format("{}%", courage ? courage->Count() : 0);
    if (selectTab == 1) // the second tab (the ranking of guilds) is open, so it is loaded again
        return OnClickSelectTab(std::exchange(selectTab, -1));
    selectTab = 0;
    MemberRank();
}

void GuildBossController::OnClickPrize()
{
    const OpenOptions options { .parent = MainController::ContainerMiddle(), .data = DataPort::guild->rankData };
    if (!MainController::OpenUI("GuildBossPrizeRank", options))
        return;
    objHero->Shown(false);
    WhenClosed("GuildBossPrizeRank", [heroes = objHero] {
        if (heroes)
            heroes->Shown(true);
    });
}

void GuildBossController::OnClickExplain() { TipPort::ViewExplain(8); }

void GuildBossController::OnBackKey() { objTipe->object->Active() ? OnClickCloseInspire() : UIViewController::OnBackKey(); }

// ---- Cheering, which gives all members a bonus against the boss ----

void GuildBossCheer::Show(const InspireData* cheer)
{
    heroModel->Data(cheer ? cheer->userPet : nullptr);
    txtName->text = cheer ? Escaped(cheer->name) : "";
    objRole->Shown(!cheer);
}

/// Shows who has cheered for the guild, and the bonus that the cheers give in battle.
void GuildBossController::UpdateInspire(const json::object& reply)
{
    if (const json::value* list = reply.if_contains("inspire"); list && list->is_array()) {
        listInspireData.clear();
        for (const json::value& entry : list->get_array())
            listInspireData.emplace_back(entry.as_object());
    }
    const auto count = int32_t(listInspireData.size());
    for (size_t i = 0; i < cheers.size(); ++i)
        cheers[i]->Show(i < listInspireData.size() ? &listInspireData[i] : nullptr);
    const auto now = Rows<Base_embrave>().Find(count), next = Rows<Base_embrave>().Find(count + 1);
    const std::string bonus = (now ? PercentOf(now) : "0") + "%";
    txtInspire->text = bonus;
    txtTipInspire->text = Language::DebugGet(23054) + bonus; // "Bonus now: "
    // "With one more: ", "It can't grow any further."
    txtTipInspireNext->text = next ? Language::DebugGet(23056) + PercentOf(next) + "%" : Language::DebugGet(23055);
    txtTipInspireNum->text = fmt::format("{}{}/{}", Language::DebugGet(23057), count, cheers.size()); // "Cheers: "
    txtTipInspireSpar->text = std::to_string(next ? next->cost : now ? now->cost : 0);
    const bool isFull = size_t(count) >= cheers.size();
    btnInspire->grey = isFull;
    btnInspire->touch = isFull ? Touchable::Off : Touchable::On;
    if (isFull)
        OnClickCloseInspire();
}

void GuildBossController::OnClickOpenInspire() { objTipe->Shown(true); }
void GuildBossController::OnClickCloseInspire() { objTipe->Shown(false); }

void GuildBossController::OnClickInspire()
{
    const auto& guild = DataPort::guild->userGuild;
    if (guild && guild->HasEmbraved(DataPort::user->Uid()))
        return TipPort::ViewSys(Language::DebugGet(23059)); // "You have cheered already."
    Request("Embrave.embrave")
        .Send(
            *this,
            [](GuildBossController& screen, const json::object& reply) {
                TipPort::ViewSys(Language::DebugGet(23060)); // "Everybody deals more damage now."
                screen.UpdateInspire(reply);
            },
            &GuildBossController::Ask); // other members may have taken the last places, so the data is requested again
}

// ---- The fight ----

void GuildBossController::OnClickFight() { GuildBoss::FightPresent(); }

void GuildBossController::OnClickReady()
{
    if (DataPort::guild->guildBossPrizeData)
        MainController::OpenUI("GuildBossReadyFight", { .parent = MainController::ContainerMiddle() });
}

// ---- Prizes ----

void GuildBossPrizeRankCell::UpdateUI()
{
    txtName->text = Data()->name;
    awards->setData(Data()->award);
}

void GuildBossPrizeRank::UpdateUI()
{
    selectTab = -1;
    tabs->OnSwitchTab(0);
}

void GuildBossPrizeRank::OnClickSelectTab(int32_t tab)
{
    if (!Data() || std::exchange(selectTab, tab) == tab)
        return;
    const int32_t type = tab == 1 ? 1 : 2; // the type of their rows in base_prize_rank
    std::vector<Ptr<Base_prize_rank>> bands = Rows<Base_prize_rank>().All();
    std::erase_if(bands, [type](const auto& band) { return band->type != type; });
    // "Your guild's rank: ", "Your rank: "
    txtInfo->text = tab == 1 ? Language::DebugGet(23065) + Data()->guildRank : Language::DebugGet(23064) + Data()->memberRank;
    list->Rows(bands);
}
