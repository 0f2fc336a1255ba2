#include "features/activities/screens/chests/gulfrank.h"

#include "data/activities/chestport.h"
#include "data/activities/gamerecords.h"
#include "data/base/dataport.h"
#include "data/base/dbhandle.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/social/rows.h"
#include "data/texts/language.h"
#include "data/texts/rows.h"
#include "net/request.h"
#include "platform/values/members.h"
#include "ui/common/notices/tipport.h"
#include "ui/common/widgets/ranklist.h"
#include "ui/framework/views/tabcontroller.h"

#include <fmt/format.h>

DESCRIBE(GulfTreasureTip)
DESCRIBE(GulfTreasureRank, ranks, tabController, txtRank, txtLv, txtName, txtFight, OnSwitch, OnPick, OnClickClose)

using M::Language;

GulfTreasureRankVo::GulfTreasureRankVo(const json::object& player)
    : uid(values::ParsedInt(player.at("uid")))
    , name(values::TextForm(player.at("name")))
    , lv(values::ParsedInt(player.at("lv")))
{
    values::Read(player, "oldIntegral", oldIntegral);
    values::Read(player, "integral", integral);
    values::Read(player, "roleId", roleId);
    values::Read(player, "dressid", dressId);
    values::Read(player, "fight", data);
    if (const json::value* won = player.if_contains("lp"); won && !won->is_null())
        point = values::TextForm(*won);
}

void GulfTreasureTip::OnStart()
{
    if (const auto row = DBH().SelectFirstDB<Base_explain>("base_explain", "eid = 5"))
        text = row->content;
}

namespace {

/// Creates a row of the ranking. The first player is shown with the title that belongs to this rank.
Ptr<RankOfList> RowOf(const GulfTreasureRankVo& player, int32_t rank)
{
    constexpr int32_t championTitle = 61;
    const auto title = rank == 1 ? DBH().GetBaseData<Base_title>(championTitle) : nullptr;
    const int32_t points = player.oldIntegral == -1 ? player.integral : player.oldIntegral; // -1: not in the reply
    const std::string won = player.point == "0" ? "" : fmt::format("+{} ", player.point);
    // "Level "
    const std::string note = title ? fmt::format("<color=gold>{}</color>", title->name) : Language::Get(36006) + std::to_string(player.lv);
    return New<RankOfList>(rank,
        PlayerOfRow { .name = player.name, .lv = player.lv, .roleId = player.roleId, .dressId = player.dressId, .note = won + note },
        Language::Get(36007) + std::to_string(std::max(0, points)), Any(player.uid)); // "Points "
}

}

void GulfTreasureRank::OnBeforeShow() { tabController->OnSwitchTab(0); }

/// Requests the ranking of a tab: 0 shows this hunt, 1 the last one.
void GulfTreasureRank::OnSwitch(int32_t tab)
{
    curSelectTab = tab;
    if (tab == 0 || tab == 1)
        Request(tab == 0 ? "Chest.CheckNowLog" : "Chest.CheckLastLog").Send(*this, &GulfTreasureRank::Take);
}

/// Shows the ranking that the server has sent.
void GulfTreasureRank::Take(const json::object& reply)
{
    std::vector<Ptr<RankOfList>> rows;
    if (const json::value* players = reply.if_contains("players"); players && players->is_array())
        for (const json::value& player : players->get_array())
            rows.push_back(RowOf(GulfTreasureRankVo(player.as_object()), int32_t(rows.size()) + 1));
    if (rows.empty())
        TipPort::ViewSys(Language::Get(36004)); // "Nobody is in this ranking yet."
    if (const json::value* rank = reply.if_contains("myRank"))
        myRank = values::ParsedInt(*rank);
    ranks->Show(std::move(rows));
    txtRank->text = myRank > 0 ? std::to_string(myRank) : Language::Get(40); // "Unranked"
    OnRecordsChanged();
}

/// Updates the player's own points, level and name.
void GulfTreasureRank::OnRecordsChanged()
{
    const auto own = DataPort::chest->userChest;
    const User& user = *DataPort::user->data;
    txtFight->text = Language::Get(36007) + std::to_string(!own ? 0 : curSelectTab == 0 ? own->integral : own->oldIntegral); // "Points "
    txtLv->text = Language::Get(28013) + std::to_string(user.lv); // "Level "
    txtName->text = Escaped(user.name);
}

void GulfTreasureRank::OnPick(Ptr<RankOfList> row)
{
    if (const int32_t* uid = row->data.Value<int32_t>())
        TipPort::ViewUserInfoCity(std::to_string(*uid));
}
