#include "features/social/screens/ranking.h"

#include "assets/packs/assetbundletrack.h"
#include "data/base/dataport.h"
#include "data/base/rows.h"
#include "data/dress/port.h"
#include "data/dress/records.h"
#include "data/dress/rows.h"
#include "data/dungeons/rows.h"
#include "data/heroes/otherheroes.h"
#include "data/heroes/records.h"
#include "data/heroes/rows.h"
#include "data/player/namesport.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/social/rows.h"
#include "data/social/titleport.h"
#include "data/texts/language.h"
#include "features/social/screens/people.h"
#include "game/uiviewname.h"
#include "net/request.h"
#include "platform/values/convert.h"
#include "platform/values/members.h"
#include "ui/common/heroes/heromodel.h"
#include "ui/common/notices/tipport.h"
#include "ui/common/widgets/countdown.h"
#include "ui/framework/main/maincontroller.h"
#include "ui/framework/views/tabcontroller.h"
#include "ui/framework/views/whenclosed.h"

DESCRIBE(RankingController, tabController, ranks, heroModel, ownModel, img_role, txt_name, txtSelectName, BigtxtLv, txtCareer,
    txtSelectFight, txtFlowerTime, flowerTime, objPets, btnAddFriend, btnSendFlower, btnPrizes, selectTab, OnSelectCell, OnClickAddFriend,
    OnClickSendFlower, OnClickCard, OnClickPrizes)

using M::Language;
using Rank::RankType;

namespace {

/// Returns the name of the stage with this id, or "-".
std::string StageName(int32_t id)
{
    const auto stage = id > 0 ? Rows<Base_copy>().Find(id) : nullptr;
    return stage ? stage->name : "-";
}

std::string TextOf(const json::object& row, std::string_view key, const char* otherwise)
{
    const json::value* value = row.if_contains(key);
    return value && !value->is_null() ? values::TextForm(*value) : otherwise;
}

/// Returns the title that the first three players of the flower ranking have, or an empty text.
std::string FlowerTitle(int32_t rank)
{
    constexpr int32_t first = 62;
    const auto title = rank >= 1 && rank <= 3 ? DataPort::title->GetBaseTitle.Find(first + rank - 1) : nullptr;
    return title ? fmt::format("<sprite name=title/{}> {}", title->urlPic, title->name) : "";
}

}

RankingVo::RankingVo(const json::object& row, RankType type)
    : point(TextOf(row, "lp", "0"))
{
    player.SetData(row);
    if (type == RankType::Copy2)
        copy2Name = StageName(values::IntIn(row, "copy2"));
}

void RankingController::OnBeforeShow()
{
    const Any data = GetPinelineData();
    if (const auto* given = data.Value<RankType>())
        type = *given;
    if (!selectData)
        objPets->alpha = 0; // until a player is chosen; it keeps its room, so that the figures above stand still
    tabController->OnSwitchTab(int32_t(type));
    loadHero();
}

/// Shows the player's own main hero next to the chosen player's.
void RankingController::loadHero()
{
    const auto role = DataPort::user->Role();
    ownModel->Data(role);
    if (!role)
        return;
    txt_name->text = role->BasePet()->name;
    AssetBundleTrack::GetSetImageSprite(img_role, "icon/head", role->BasePet()->urlPic);
}

void RankingController::selectTab(int32_t tab)
{
    type = RankType(tab);
    GetData();
}

/// Requests the ranking of the chosen page.
void RankingController::GetData()
{
    constexpr std::array names { "Fight", "Pk", "Lv", "Flower", "Copy2" };
    flowerTime->pattern = Language::DebugGet(9085, { "{0}" }); // "Time left: {0}"
    if (answered_ == 0)
        btnPrizes->Shown(false); // later, it appears and disappears together with the ranking of flowers
    Request("Ranking.getRanking", { { "type", names.at(size_t(type)) } })
        .Send(
            *this,
            [asked = ++asked_](RankingController& screen, const json::object& reply) {
                if (asked == screen.asked_) // otherwise the player has chosen another page meanwhile
                    screen.ServerCb(reply);
            },
            [](RankingController& screen) {
                screen.btnPrizes->Shown(screen.type == RankType::Flower); // they can be taken without the ranking
                if (!screen.selectData)
                    screen.SetSelectedContent({});
            });
}

bool RankingController::IsByPower() const { return type == RankType::Fight || type == RankType::Pk; }

/// Returns whether the ranking shows the power of the whole line-up. All others show that of the arena team.
bool RankingController::IsOfAll() const { return type == RankType::Fight || type == RankType::Copy2; }

/// Returns the label of the power in the rows, or an empty text for the usual one. Servers of versions before 2026-12-31 have no other.
std::string RankingController::PowerName() const { return IsOfAll() ? "" : Language::DebugGet("social/arenapower", {}); }

/// Returns the value that the ranking compares, such as the level, as a text. Empty in the rankings whose rows show only the power.
std::string RankingController::ValueOf(const RankingVo& row) const
{
    switch (type) {
    case RankType::Lv: return Language::DebugGet(340, { row.player.lv }); // "Lv. {0}"
    case RankType::Flower: return std::to_string(row.player.flower);
    case RankType::Copy2: return row.copy2Name;
    default: return "";
    }
}

/// Fills the ranking with the players of the reply and selects the first one.
void RankingController::ServerCb(const json::object& reply)
{
    std::vector<Ptr<RankOfList>> rows;
    if (const json::value* ranking = reply.if_contains("ranking"))
        ForEachRow(*ranking, [&](const json::object& each) {
            const auto row = New<RankingVo>(each, type);
            const auto rank = int32_t(rows.size()) + 1;
            PlayerOfRow player = RowOf(row->player);
            player.isOnline = true;
            player.isWhole = IsByPower(); // shows all digits of the power, as neighbours in the ranking differ only slightly
            player.powerName = PowerName();
            if (type == RankType::Flower)
                player.note = FlowerTitle(rank);
            rows.push_back(New<RankOfList>(RankOfList { rank, player, ValueOf(*row), row }));
        });
    if (const json::value* rank = reply.if_contains("myRank"); rank && !rank->is_null())
        myRank = values::ParsedInt(*rank);
    btnPrizes->Shown(type == RankType::Flower);
    flowerTime->Stop();
    txtFlowerTime->text = "";
    if (const json::value* time = reply.if_contains("awardTime"))
        flowerTime->Until(values::ParsedInt(*time));
    if (rows.empty())
        TipPort::ViewSys(Language::DebugGet(16033)); // "Nobody is ranked yet."
    else
        selectData = rows.front()->data.Record<RankingVo>();
    ranks->places = type == RankType::Flower ? RankedPlaces : 0;
    ranks->Show(std::move(rows), Mine());
    answered_ = asked_;
    SetSelectedContent(reply);
}

void RankingController::OnRecordsChanged()
{
    if (answered_ == asked_) // otherwise another page has been chosen, whose reply hasn't arrived
        ranks->Own(Mine());
    if (selectData && DataPort::social->IsFriend(std::to_string(selectData->player.uid)))
        btnAddFriend->Shown(false); // The chosen player has accepted a friend request meanwhile.
}

/// Returns the row with the player's own place.
Ptr<RankOfList> RankingController::Mine() const
{
    const auto& user = DataPort::user->data;
    const auto role = DataPort::user->Role();
    RankingVo mine;
    mine.player.lv = user->lv;
    mine.player.flower = user->flower;
    mine.copy2Name = StageName(user->copy2);
    return New<RankOfList>(RankOfList { myRank,
        PlayerOfRow { .name = user->name,
            .lv = user->lv,
            .power = IsOfAll() ? user->fight : User_pet::UserLadderPower(),
            .roleId = role ? role->pid : 0,
            .dressId = role ? role->CurDress()[1] : 0,
            .vip = user->vip,
            .isWhole = IsByPower(),
            .powerName = PowerName() },
        ValueOf(mine), {} });
}

// ---- The chosen player ----

/// Selects a player, and requests this player's heroes to show the first one.
void RankingController::OnSelectCell(const Ptr<RankOfList>& picked)
{
    selectData = picked->data.Record<RankingVo>();
    if (!selectData)
        return SetSelectedContent({}); // The row is a place without a player.
    Request("Chat.GetChatPlayerData", { { "ouid", std::to_string(selectData->player.uid) } })
        .Send(*this, [row = selectData](RankingController& screen, const json::object& reply) {
            if (row == screen.selectData)
                screen.SetSelectedContent(reply);
        });
}

/// Shows the selected player and the first hero of the reply, or hides the panel if there is none.
void RankingController::SetSelectedContent(const json::object& reply)
{
    const json::value* pets = reply.if_contains("pets");
    const bool isThere = selectData && pets && pets->is_array() && !pets->get_array().empty();
    objPets->Shown(isThere);
    objPets->alpha = 1;
    if (!isThere)
        return heroModel->Data(nullptr);
    json::object alone { { "pets", json::array { pets->get_array().front() } } };
    for (const char* key : { "dresses", "equips" })
        if (const json::value* things = reply.if_contains(key))
            alone[key] = *things;
    const auto heroes = OtherHeroes::GetUserPetsFromJson(alone);
    heroModel->Data(heroes.empty() ? nullptr : heroes.front());
    txtSelectName->text = Escaped(selectData->player.name);
    txtSelectFight->text = std::to_string(selectData->player.fight);
    BigtxtLv->text = Language::DebugGet(340, { selectData->player.lv }); // "Lv. {0}"
    txtCareer->text = heroes.empty() ? "" : DataPort::num2str->GetData(ENumber2String::CAREER_NAME, heroes.front()->curCareer());
    const bool isMe = selectData->player.uid == DataPort::user->Uid();
    btnAddFriend->Shown(!isMe && TextOf(reply, "friend", "0") != "1");
    btnSendFlower->Shown(!isMe);
}

void RankingController::OnClickCard()
{
    if (selectData)
        TipPort::ViewUserInfoCity(std::to_string(selectData->player.uid));
}

void RankingController::OnClickPrizes() { MainController::OpenUI(UIViewName::FLOWER_RANK); }

/// Sends a friend request to the selected player.
void RankingController::OnClickAddFriend()
{
    if (!selectData || selectData->player.uid == DataPort::user->Uid())
        return TipPort::ViewSys(Language::DebugGet(16034)); // "That is you."
    // "Your friend request has been sent."
    DataPort::social->MakeFriendAskFor(std::to_string(selectData->player.uid), [] { TipPort::ViewSys(Language::DebugGet(13031)); });
}

void RankingController::OnClickSendFlower()
{
    if (!selectData)
        return;
    const auto receiver = New<SocialFriendInfo>(selectData->player);
    if (MainController::OpenUI(UIViewName::SOCIALSENDFLOWER, { .data = receiver }))
        WhenClosed(UIViewName::SOCIALSENDFLOWER, WhileThere(*this, &RankingController::GetData));
}
