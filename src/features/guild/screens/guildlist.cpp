#include "features/guild/screens/guildlist.h"

#include "data/base/dataport.h"
#include "data/base/dbhandle.h"
#include "data/guild/port.h"
#include "data/guild/records.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/texts/language.h"
#include "features/guild/model/guildrules.h"
#include "features/guild/screens/guildcreate.h"
#include "game/func.h"
#include "game/singleton.h"
#include "net/replykeys.h"
#include "net/replyloader.h"
#include "net/request.h"
#include "platform/values/convert.h"
#include "platform/values/lists.h"
#include "ui/common/notices/tipport.h"
#include "ui/common/widgets/guildicon.h"
#include "ui/framework/main/maintopbtn.h"

#include <fmt/format.h>

DESCRIBE(Guild_List, txtID, txt_ColdTime, timeObj, contList, contSearch, btnSearchClear, guildInfo, viewSearch, _Guild_Create, addsubimg,
    OnPick, OnClickClose, OnClickCreate, OnClickAllApply, OnClickSearch, onClickSearchClear, onChangeText, OnClickBtnIdSort, OnClickSort,
    UpdateColdTime)
DESCRIBE(Guild_ListCell, txt_id, txt_name, txt_num, txt_info, txt_ephor, txt_lv, btn_Apply, icoCell, isApplyObj, OnClickApply)
DESCRIBE(Guild_ApplyInfo, txtName, txtLv, txtID, txtInfo, slide, btnApply, img_icon, OnClickApply)

using M::Language;

namespace {

Ref<Guild_List> running;

/// Shows a notice. `text` is the number of its text.
void Tell(int32_t text) { TipPort::ViewSys(Language::DebugGet(text)); }

/// The server reports that a guild has accepted the player's application.
const bool hearsOfAdmission = OnBroadcast("joinGuild", [](const json::object& push) {
    LoadReplyKeys(push);
    Tell(18068); // "You are a member now."
    if (const auto list = Guild_List::instance())
        list->OnClickClose();
});

int32_t Now() { return Singleton::Instance()->curServerTime(); }

bool IsMember()
{
    const auto my = DataPort::guild->GetMyMember();
    return my && my->gid != 0;
}

void AskAgain()
{
    if (const auto list = Guild_List::instance())
        list->AskAgain();
}

/// Returns the seconds until a player who has left a guild may join one again. Ten more seconds compensate differences of the clocks.
int32_t WaitOf(const User_guild_member& member) { return member.exitTime - Now() + 10; }
/// Returns a time from WaitOf as text. Without the ten more seconds it is rounded up to whole minutes, as the server does it.
std::string HoursAndMinutes(int32_t seconds) { return Func::dateFormat("h:m", std::max(60, seconds - 10 + 59)); }

/// Returns a function that reads the number by which a column of the list is sorted.
auto KeyOf(int32_t column)
{
    return [column](const Guild_ListCellVO& row) -> int64_t {
        const User_guild& guild = *row.data;
        switch (column) {
        case 0: return guild.id;
        case 2: return guild.lv;
        case 3: return int64_t(guild.lvclaim) + guild.fightclaim; // the level and the power that a new member needs
        case 4: return guild.num;
        default: return 0;
        }
    };
}

/// Updates a button for applying to a guild. If the player can't apply, a button in the list can't be pressed; the one of the chosen guild
/// can, and then explains the reason.
void ShowApply(Button& button, const User_guild& guild, const Ptr<Base_guild>& level, bool isPanel)
{
    const bool hasApplied = bool(DataPort::guild->GetMyApplyBuyGID(guild.id));
    const bool isPossible = GuildRules::ObjectionTo(guild, level.get(), *DataPort::user->data) == GuildRules::Objection::None;
    button.text = Language::DebugGet(hasApplied ? 18324 : 18309); // "Applied", "Apply"
    button.grey = hasApplied || !isPossible;
    button.touch = hasApplied || (!isPanel && !isPossible) ? Touchable::Off : Touchable::On;
}

}

// ---- The list ----

Ref<Guild_List> Guild_List::instance() { return running; }

void Guild_List::OnCreate()
{
    DataListController::OnCreate();
    running = *this;
    _Guild_Create->Shown(false);
    sort_.Reset(addsubimg);
}

void Guild_List::OnDestroy() { DataPort::guild->DeleteMyApply(); }

void Guild_List::OnBeforeShow()
{
    Build();
    Reload();
}

void Guild_List::OnStart()
{
    ReloadToTop();
    userm = DataPort::guild->GetMyMember();
    Repeat(0, 1, "UpdateColdTime");
    ShowSearch(false);
    guildInfo->Shown(!dataList.empty());
    if (currSelect)
        guildInfo->setData(currSelect->data);
}

/// Creates a row for each guild that was received, and keeps the chosen guild.
void Guild_List::Build()
{
    dataList.clear();
    for (const auto& guild : DataPort::guild->userGuildList.All())
        dataList.push_back(New<Guild_ListCellVO>(Guild_ListCellVO { guild, currSelect && currSelect->data->id == guild->id }));
    SortById();
    sort_.SortAgain(dataList, KeyOf(sort_.Column()));
    if (!dataList.empty() && !currSelect)
        Select(dataList.front());
}

/// Chooses a guild, and shows its details beside the list.
void Guild_List::Select(const Ptr<Guild_ListCellVO>& row)
{
    currSelect = row;
    for (const auto& each : dataList)
        each->isSelect = each->data->id == row->data->id;
    guildInfo->Shown(true);
    guildInfo->setData(row->data);
}

void Guild_List::OnPick(int32_t index)
{
    if (size_t(index) >= dataList.size())
        return;
    Select(dataList[size_t(index)]);
    ReloadAll();
}

void Guild_List::ReloadAll()
{
    Reload();
    reloadSearchData();
    if (currSelect)
        guildInfo->setData(currSelect->data);
}

void Guild_List::reloadSearchData()
{
    if (contSearch->Shown())
        viewSearch->Refresh();
}

/// Called when a row becomes visible. Near the end of the list, more guilds are requested.
void Guild_List::OnUpdateCell(Ref<Cell>, int32_t index)
{
    if (index >= nextIndex && contList->Shown())
        AskForMore();
}

/// Requests further guilds. The server leaves out those whose numbers are sent, because the list has them already.
void Guild_List::AskForMore()
{
    nextIndex += 50; // so many guilds come with each reply
    std::vector<int32_t> known;
    for (const auto& row : dataList)
        known.push_back(row->data->id);
    Request("Guild.open", { { "idstr", values::Join(known) } }).Quietly().Send(*this, [](Guild_List& list, const json::object& reply) {
        if (!reply.contains("guildlist") || !list.contList->Shown())
            return;
        list.Build();
        list.Reload();
    });
}

void Guild_List::AskAgain()
{
    // "idstr" is empty, so that no guild is left out
    Request("Guild.open", { { "idstr", "" } }).Quietly().Send(*this, [](Guild_List& list, const json::object& reply) {
        const json::value* guilds = reply.if_contains("guildlist");
        if (!guilds || !list.contList->Shown())
            return;
        DataPort::guild->userGuildList.Replace(*guilds);
        list.nextIndex = firstPage;
        list.Build();
        const auto isChosen = [](const auto& row) { return row->isSelect; };
        const auto chosen = std::ranges::find_if(list.dataList, isChosen);
        if (!list.dataList.empty())
            list.Select(chosen == list.dataList.end() ? list.dataList.front() : *chosen);
        list.Reload();
    });
}

// ---- Searching ----

/// Removes minus signs from the guild's number that the player types.
void Guild_List::onChangeText()
{
    std::erase_if(txtID->text, [](char letter) { return letter == '-'; });
}

void Guild_List::OnClickSearch()
{
    constexpr int32_t pause = 2; // seconds between two searches
    if (Now() - clicktime < pause)
        return;
    clicktime = Now();
    const std::string& typed = txtID->text;
    // Guilds have numbers with at most nine digits.
    if (typed.empty() || typed.size() > 9 || typed.find_first_not_of("0123456789") != typed.npos)
        return Tell(18321); // "Type the number of a guild."
    Request("Guild.search", { { "id", values::ParseInt(typed) } }).Send(*this, [](Guild_List& list, const json::object& reply) {
        if (const json::value* guild = reply.if_contains("guild"); guild && guild->is_object())
            list.ShowFound(guild->get_object());
    });
}

/// Shows the guild that a search has found, in place of the list.
void Guild_List::ShowFound(const json::object& guild)
{
    if (contList->Shown())
        currSelectOld = currSelect;
    dataList = { New<Guild_ListCellVO>(Guild_ListCellVO { NewRecord<User_guild>(guild), /*isSelect=*/false }) };
    guildInfo->Shown(false); // its button would still apply to the guild that was chosen before
    ShowSearch(true);
    viewSearch->Rows(dataList);
    viewSearch->ReloadData(-1); // -1: the rows slide in
}

void Guild_List::ShowSearch(bool isShown)
{
    contSearch->Shown(isShown);
    btnSearchClear->Shown(isShown);
    contList->Shown(!isShown);
}

/// Returns from the search result to the whole list, with the guild that was chosen before.
void Guild_List::onClickSearchClear()
{
    currSelect = currSelectOld;
    txtID->text = "";
    ShowSearch(false);
    Build();
    guildInfo->Shown(bool(currSelect));
    if (currSelect)
        guildInfo->setData(currSelect->data);
    Reload();
}

// ---- Sorting ----

/// Sorts the list by the guilds' numbers. The next click reverses the order.
void Guild_List::OnClickBtnIdSort()
{
    sortindex = sortindex == 0 ? 1 : 0;
    sort_.Reset(addsubimg);
    SortById();
    Reload();
}

/// Sorts the list by the guilds' numbers, if the player has chosen that.
void Guild_List::SortById()
{
    if (sortindex == 0)
        std::ranges::stable_sort(dataList, {}, [](const auto& row) { return row->data->id; });
    else if (sortindex == 1)
        std::ranges::stable_sort(dataList, std::greater(), [](const auto& row) { return row->data->id; });
}

void Guild_List::OnClickSort(int32_t column)
{
    if (contSearch->Shown())
        return;
    sort_.Sort(dataList, column, addsubimg, KeyOf(column));
    ReloadToTopWithAnimation();
}

// ---- Joining ----

/// Applies to all guilds, until one accepts the player at once. "inguild" is 1 then.
void Guild_List::OnClickAllApply()
{
    Request("Guild.oneKeyApplyGuild").Send(*this, [](Guild_List& list, const json::object& reply) {
        if (const json::value* isIn = reply.if_contains("inguild")) {
            const bool hasJoined = values::ParsedInt(*isIn) == 1;
            Tell(hasJoined ? 18319 : 18320); // "You have joined a guild.", "Your application has been sent."
            if (hasJoined)
                return list.OnClickClose();
        }
        list.ReloadAll();
    });
}

/// Shows how long the player must still wait after leaving a guild.
void Guild_List::UpdateColdTime()
{
    const int32_t left = userm ? WaitOf(*userm) : -1;
    timeObj->Shown(left >= 0);
    if (left >= 0)
        txt_ColdTime->text = Language::DebugGet(18318, { HoursAndMinutes(left) }); // "You can join a guild in {0}."
}

void Guild_List::OnClickCreate() { _Guild_Create->Shown(true); }

void Guild_List::OnClickClose()
{
    if (const auto bar = MainTopBtn::instance(); bar && view->Shown())
        bar->OnClickBack();
}

// ---- A row ----

void Guild_ListCell::UpdateUI()
{
    vo = data->data;
    baseGuild = DBH().SelectFirstDB<Base_guild>("base_guild", fmt::format("lv={}", vo->lv));
    frame = data->isSelect ? "cardon" : "card";
    txt_id->text = std::to_string(vo->id);
    txt_name->text = Escaped(vo->name);
    txt_lv->text = std::to_string(vo->lv);
    txt_ephor->text = Escaped(vo->leadername);
    txt_num->text = fmt::format("{}/{}", vo->num, baseGuild ? baseGuild->max : 0);
    std::string claims;
    if (vo->lvclaim >= 1)
        claims += Language::DebugGet(18338) + std::to_string(vo->lvclaim) + (vo->fightclaim > 0 ? "<br>" : ""); // "Level "
    if (vo->fightclaim > 0)
        claims += Language::DebugGet(18339) + std::to_string(vo->fightclaim); // "Power "
    txt_info->text = claims.empty() ? Language::DebugGet(18340) : claims; // "Anybody"
    icoCell->setData(vo->iconid, vo->border, vo->bg);
    isApplyObj->Shown(bool(DataPort::guild->GetMyApplyBuyGID(vo->id)));
    ShowApply(*btn_Apply, *vo, baseGuild, /*isPanel=*/false);
}

/// Applies to the guild, unless its conditions or the waiting time after leaving another guild forbid it.
void Guild_ListCell::OnClickApply()
{
    using GuildRules::Objection;
    switch (GuildRules::ObjectionTo(*vo, baseGuild.get(), *DataPort::user->data)) {
    case Objection::Full: return Tell(18325); // "This guild is full."
    case Objection::Level: return Tell(18341); // "Your level is too low."
    case Objection::Power: return Tell(18342); // "Your heroes aren't strong enough."
    case Objection::None: break;
    }
    if (const auto my = DataPort::guild->GetMyMember(); my && WaitOf(*my) > 0)
        return TipPort::ViewSys(Language::DebugGet(18067, { HoursAndMinutes(WaitOf(*my)) })); // "You can join a guild again in…"
    Request("Guild.applyGuild", { { "gid", vo->id } })
        .Finishes()
        .Send(
            *this,
            [](Guild_ListCell&) {
                const auto list = Guild_List::instance();
                if (IsMember()) {
                    Tell(18068); // "You are a member now."
                    if (list)
                        list->OnClickClose();
                } else if (list) {
                    list->ReloadAll();
                }
            },
            [](Guild_ListCell&) { AskAgain(); });
}

// ---- The chosen guild ----

void Guild_ApplyInfo::setData(Ptr<User_guild> guild)
{
    data = std::move(guild);
    updataUI();
}

void Guild_ApplyInfo::updataUI()
{
    if (!data)
        return;
    baseData = DBH().SelectFirstDB<Base_guild>("base_guild", fmt::format("lv={}", data->lv));
    txtID->text = Language::DebugGet(18044, { data->id }); // "No. {0}"
    txtInfo->text = Escaped(data->note);
    txtName->text = Escaped(data->name);
    txtLv->text = Language::DebugGet(340, { data->lv }); // "Lv. {0}"
    img_icon->setData(data->iconid, data->border, data->bg);
    const int32_t needed = baseData ? baseData->exp : 0;
    // "Highest level"
    slide->text = needed != 0 ? Language::DebugGet(18323, { fmt::format("{}/{}", data->exp, needed) }) : Language::DebugGet(18322);
    slide->value = needed != 0 ? std::clamp(float(data->exp) / float(needed), 0.f, 1.f) : 1;
    ShowApply(*btnApply, *data, baseData, /*isPanel=*/true);
}

/// Applies to the shown guild, unless it is full or the player doesn't meet its conditions.
void Guild_ApplyInfo::OnClickApply()
{
    using GuildRules::Objection;
    if (!data)
        return;
    const Objection objection = GuildRules::ObjectionTo(*data, baseData.get(), *DataPort::user->data);
    if (objection != Objection::None)
        return Tell(objection == Objection::Full ? 18325 : 18326); // "This guild is full.", "This guild wants stronger members."
    Request("Guild.applyGuild", { { "gid", data->id } })
        .Finishes()
        .Send(
            *this,
            [](Guild_ApplyInfo&, const json::object& reply) {
                const auto list = Guild_List::instance();
                if (reply.contains("user_guild_member") && IsMember()) {
                    Tell(18327); // "You are a member now."
                    if (list)
                        list->OnClickClose();
                    return;
                }
                if (reply.contains("user_guild_apply"))
                    Tell(18328); // "Your application has been sent."
                if (list)
                    list->ReloadAll();
            },
            [](Guild_ApplyInfo&) { AskAgain(); });
}
