#include "features/guild/screens/guildmember.h"

#include "core/languagecoverdata.h"
#include "data/base/dataport.h"
#include "data/base/dbhandle.h"
#include "data/dots/redmessagev2.h"
#include "data/guild/port.h"
#include "data/guild/rows.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/texts/language.h"
#include "data/unlocks/btnfunccelltype.h"
#include "data/unlocks/openfunc.h"
#include "features/guild/screens/activitycell.h"
#include "features/guild/screens/addition.h"
#include "features/guild/screens/guildmain.h"
#include "features/guild/screens/information.h"
#include "features/guild/screens/setting.h"
#include "net/request.h"
#include "platform/values/convert.h"
#include "ui/common/notices/tipport.h"
#include "ui/common/widgets/playerrow.h"
#include "ui/framework/views/tabcontroller.h"

#include <fmt/format.h>

DESCRIBE(Guild_Member, tbView, TableViewActivity, tabCont, btnApply, btnsContManage, btnsContApply, objManage, objApply, listPage,
    btnSetting, txt_member, txt_Online_Num, btnLeft, btnRight, btnInfo, _GuildInformation, _GuildAdditionController, addsubimg, OnTab,
    OnPick, onClickLeft, onClickRight, onClickExitGuild, OnClickFriend, OnClickSort, OnClickSetting, OnClickOneKeyYes, OnClickOneKeyNo,
    LookAgain)
DESCRIBE(Guild_MemberCell, player, contManage, contApply, imgLabel, txtManageOfferAll, txtManageOfferWeek, txtManageStatus, OnClickYes,
    OnClickNo)

using M::Language;

namespace {

Ref<Guild_Member> running;

/// Shows a notice. `text` is the number of its text.
void Tell(int32_t text) { TipPort::ViewSys(Language::DebugGet(text)); }

enum Duty : int32_t { Ordinary, Elder, Leader };

/// The values of "type" in the request "Guild.manageGuild".
enum Order : int32_t { ToHandOver, ToDismiss, ToAppoint, ToRemove };

}

Guild_ManageVo::Guild_ManageVo(const Ptr<User_guild_member>& member)
    : name(member->name)
    , lv(member->lv)
    , fight(member->fight)
    , uid(member->uid)
    , roleId(member->roleId)
    , dressId(member->dressid)
    , userMember(member)
{
}

// ---- The panel ----

Ref<Guild_Member> Guild_Member::instance() { return running; }

void Guild_Member::Show(int32_t openType)
{
    const auto home = GuildMain::instance();
    const auto my = DataPort::guild->GetMyMember();
    if (!my)
        return Tell(18039); // "Join a guild first."
    if (!home)
        return GuildMain::OpenUI("GuildMember", { .data = openType });
    DataPort::guild->DeleteMenberOther();
    Request("Guild.guildMember", { { "gid", my->gid } }).Send(*home, [openType](GuildMain&) {
        if (running)
            running->OnBeforeEnter(openType);
    });
}

void Guild_Member::OnCreate()
{
    running = *this;
    DataPort::guild->onValueChangedMember.Add(*this, &Guild_Member::changeMenber);
    DataPort::redV2->onUpdated.Add(*this, &Guild_Member::OnNews);
    CountOnline();
}

/// Requests how many members are online, and shows the number.
void Guild_Member::CountOnline()
{
    Request("Guild.onlineNum", { { "gid", DataPort::user->data->gid } })
        .Quietly()
        .Send(*this, [](Guild_Member& panel, const json::object& reply) {
            if (const json::value* num = reply.if_contains("num"))
                panel.txt_Online_Num->text = Language::DebugGet(18030) + values::TextForm(*num); // "Online: "
        });
}

void Guild_Member::OnStart() { updataUI(); }

/// Updates the panel after changes, at most once in a frame, since a reply may change many members.
void Guild_Member::OnFrame()
{
    if (!std::exchange(isChanged_, false))
        return;
    updataUI();
    // When the player has a new duty, or the guild another size, somebody else's row has changed, too.
    if (type_curr == Members && askedAt_ != Standing())
        AskForTheOthers();
    else
        CountOnline();
}

/// Returns whether the player comes back from one of the guild's activities. The activity's screen is still open at this moment; it closes
/// after this one has opened.
static bool IsActivityClosing()
{
    return UIViewManager::HasPanelActiv("GuildDevote") || UIViewManager::HasPanelActiv("GuildEnemyList")
        || UIViewManager::HasPanelActiv("GuildScienceList");
}

void Guild_Member::OnBeforeEnter(const Any& data)
{
    const int32_t* asked = data.Value<int32_t>();
    switch (asked ? *asked : IsActivityClosing() ? int32_t(Activities) : DataPort::guild->GuildMemberType) {
    case Activities: return tabCont->OnSwitchTab(Activities);
    case Members: return tabCont->OnSwitchTab(Members);
    case Additions: return tabCont->OnSwitchTab(OpenFunc::IsOpen(g公会个人研究) ? Additions : Information); // a locked tab shows nothing
    default: return tabCont->OnSwitchTab(Information);
    }
}

void Guild_Member::BeforeLeave() { DataPort::guild->GuildMemberType = 0; } // 0: the first tab, with the guild's information

void Guild_Member::OnTab(int32_t tab)
{
    switch (tab) {
    case Members: return OnClickManage();
    case Activities: return OnClickActivity();
    case Additions: return OnClickAddition();
    case Applications: return OnClickApply();
    default: return OnClickInformation();
    }
}

/// Hides the content of all tabs before one of them is shown.
void Guild_Member::CloseAllObj()
{
    for (const Ref<Widget>& part : { btnsContManage, btnsContApply, objManage, objApply, listPage, Ref<Widget>(TableViewActivity),
             Ref<Widget>(_GuildInformation), Ref<Widget>(_GuildAdditionController) })
        part->Shown(false);
    sort_.Reset(addsubimg);
}

void Guild_Member::OnClickInformation()
{
    type_curr = Information;
    CloseAllObj();
    _GuildInformation->Shown(true);
}

/// Opens the tab with the members.
void Guild_Member::OnClickManage()
{
    CloseAllObj();
    listPage->Shown(true);
    type_curr = Members;
    updataUI();
    AskForTheOthers();
}

/// Returns the number of members and the player's own duty.
std::pair<int32_t, int32_t> Guild_Member::Standing()
{
    const auto my = DataPort::guild->GetMyMember();
    const auto& guild = DataPort::guild->userGuild;
    return { guild ? guild->num : 0, my ? my->duty : 0 };
}

/// Requests the other members, who may have changed since the last request.
void Guild_Member::AskForTheOthers()
{
    askedAt_ = Standing();
    if (const auto my = DataPort::guild->GetMyMember()) {
        Request("Guild.guildMember", { { "gid", my->gid } }).Quietly().Send(*this, &Guild_Member::ForgetTheOthers);
        CountOnline();
    }
}

/// Removes members that are missing in the reply, because they have left the guild.
void Guild_Member::ForgetTheOthers(const json::object& reply)
{
    const json::value* rows = reply.if_contains("user_guild_member");
    if (!rows || !rows->is_array())
        return;
    for (const auto& member : DataPort::guild->GetDataAllUserMember()) {
        const auto isThere = [&](const json::value& row) { return values::ParsedInt(row.at("uid")) == member->uid; };
        if (std::ranges::none_of(rows->get_array(), isThere))
            DataPort::guild->UserMember.Remove(member->uid);
    }
    isChanged_ = true;
}

void Guild_Member::OnClickActivity()
{
    type_curr = Activities;
    CloseAllObj();
    TableViewActivity->Shown(true);
    std::vector<Ptr<Guild_ActivityCellVo>> cards;
    for (const auto& row : DBH().SelectDB<Base_guild_activity>("base_guild_activity", "isshow=1"))
        cards.push_back(New<Guild_ActivityCellVo>(Guild_ActivityCellVo { row->id, row->img, row->title, row->info, row->viewName }));
    TableViewActivity->Rows(cards);
}

void Guild_Member::OnClickAddition()
{
    type_curr = Additions;
    CloseAllObj();
    _GuildAdditionController->Shown(true);
    _GuildAdditionController->SetData();
}

/// Updates the rows of the open tab, and the buttons, which depend on the player's rank in the guild.
void Guild_Member::updataUI()
{
    dataMy = DataPort::guild->GetMyMember();
    const auto& guild = DataPort::guild->userGuild;
    if (!dataMy || !guild)
        return;
    btnApply->Shown(dataMy->duty != Ordinary);
    btnSetting->Shown(dataMy->duty == Leader);
    if (!baseGuild || baseGuild->lv != guild->lv)
        baseGuild = DBH().SelectFirstDB<Base_guild>("base_guild", fmt::format("lv={}", guild->lv));
    txt_member->text = fmt::format("{}{}/{}", Language::DebugGet(18031), guild->num, baseGuild ? baseGuild->max : 0); // "Members: "
    if (type_curr == Members)
        FillMembers();
    else if (type_curr == Applications)
        std::ranges::stable_sort(dataList, {}, [](const auto& row) { return row->time; });
    else
        return;
    objManage->Shown(type_curr == Members);
    objApply->Shown(type_curr == Applications);
    btnsContApply->Shown(type_curr == Applications && !dataList.empty());
    ShowRows(std::exchange(currSelectVO, nullptr));
    DataPort::redV2->UpdateAllNode("root/guild");
}

/// Shows the rows. The chosen player stays chosen if he is still in the list; otherwise it is the first one.
void Guild_Member::ShowRows(const Ptr<Guild_ManageVo>& old)
{
    const auto same = std::ranges::find_if(dataList, [&](const auto& row) { return old && row->uid == old->uid; });
    const auto next = same != dataList.end() ? *same : dataList.empty() ? nullptr : dataList.front();
    for (const auto& row : dataList)
        row->isSelect = row == next;
    tbView->Shown(true);
    tbView->Rows(dataList);
    OnSelect(next);
    if (!old || same == dataList.end())
        tbView->ReloadData(-1); // -1: the rows slide in
}

// ---- Members ----

/// Lists the members: first the leader, then the elders, then the others. Among equals, those who have donated more today come first, then
/// those with more power.
void Guild_Member::FillMembers()
{
    sort_.Reset(addsubimg);
    dataList.clear();
    for (const auto& member : DataPort::guild->GetDataAllUserMember())
        dataList.push_back(New<Guild_ManageVo>(Guild_ManageVo(member)));
    numZhangLao = int32_t(std::ranges::count_if(dataList, [](const auto& row) { return row->userMember->duty == Elder; }));
    std::ranges::stable_sort(dataList, std::greater(), [](const auto& row) {
        const User_guild_member& member = *row->userMember;
        return std::tuple(member.duty, member.todayDevote, member.fight);
    });
}

void Guild_Member::OnPick(int32_t index)
{
    if (size_t(index) < dataList.size())
        OnSelect(dataList[size_t(index)]);
}

void Guild_Member::OnSelect(const Ptr<Guild_ManageVo>& row)
{
    const bool isMember = row && type_curr == Members;
    currSelectVO = isMember ? row : nullptr;
    btnsContManage->Shown(isMember);
    if (!isMember)
        return;
    ShowButtons();
    for (const auto& each : dataList)
        each->isSelect = each == row;
    tbView->Refresh();
}

/// Shows the buttons for what the player may do with the chosen member, which depends on the duties of both.
void Guild_Member::ShowButtons()
{
    const bool isOwn = currSelectVO->uid == dataMy->uid;
    const int32_t my = dataMy->duty, duty = currSelectVO->userMember->duty;
    clickTypeLeft = Left::None;
    clickTypeRight = Right::None;
    if (my == Leader && duty == Elder)
        clickTypeLeft = Left::HandOver, clickTypeRight = Right::Dismiss;
    else if (my > duty)
        clickTypeLeft = my == Leader ? Left::Appoint : Left::None, clickTypeRight = Right::Remove;
    btnInfo->Shown(!isOwn);
    btnLeft->Shown(clickTypeLeft != Left::None);
    btnRight->Shown(clickTypeRight != Right::None);
    btnLeft->text = Language::DebugGet(clickTypeLeft == Left::HandOver ? 18010 : 18006); // "Make leader", "Make elder"
    btnRight->text = Language::DebugGet(clickTypeRight == Right::Dismiss ? 18011 : 18007); // "Demote", "Remove"
}

/// Sends one of the orders (see Order) about the chosen member.
void Guild_Member::Manage(int32_t type)
{
    if (!currSelectVO)
        return;
    Request("Guild.manageGuild", { { "type", type }, { "gid", currSelectVO->userMember->gid }, { "fid", currSelectVO->uid } })
        // the member may have left or got another duty, so the list is requested again
        .Send(*this, [](Guild_Member&) { }, &Guild_Member::AskForTheOthers);
}

/// The left button appoints the chosen member as an elder, or hands the guild over to him.
void Guild_Member::onClickLeft()
{
    if (!currSelectVO)
        return;
    if (clickTypeLeft == Left::Appoint) {
        if (baseGuild && numZhangLao >= baseGuild->elders)
            return Tell(18034); // "There are enough elders for now."
        Manage(ToAppoint);
    } else if (clickTypeLeft == Left::HandOver) {
        if (currSelectVO->userMember->LoginDay() > 1) // days since the member's last login
            return Tell(18032); // "This elder has been away too long."
        TipPort::ViewAnswer(Language::DebugGet(18033), [panel = Ref<Guild_Member>(*this)] { // "Hand the guild over? You will be an…"
            if (panel)
                panel->Manage(ToHandOver);
        });
    }
}

/// The right button makes an elder an ordinary member again, or removes a member from the guild.
void Guild_Member::onClickRight()
{
    if (!currSelectVO)
        return;
    switch (clickTypeRight) {
    case Right::Dismiss: return Manage(ToDismiss);
    case Right::Remove:
        if (currSelectVO->userMember->LoginDay() > 0) // a member who was here today is removed only after a question
            return Manage(ToRemove);
        return TipPort::ViewAnswer(Language::DebugGet(18037), [panel = Ref<Guild_Member>(*this)] { // "This member was here today. Remove…"
            if (panel)
                panel->Manage(ToRemove);
        });
    case Right::None: return;
    }
}

/// Asks whether the player really wants to leave the guild, then leaves it.
void Guild_Member::onClickExitGuild()
{
    const auto my = DataPort::guild->GetMyMember();
    const auto& guild = DataPort::guild->userGuild;
    if (!my || !guild)
        return;
    const bool isAlone = my->duty == Leader && guild->num <= 1; // the guild ends with its last member
    // "You are the last member. If you leave, the guild is disbanded…", "Leave the guild? You can't join another for a day."
    TipPort::ViewAnswer(Language::DebugGet(isAlone ? 18035 : 18036), [panel = Ref<Guild_Member>(*this), gid = my->gid] {
        if (!panel)
            return;
        DataPort::guild->isLeaving = true;
        Request("Guild.exitGuild", { { "gid", gid } })
            .Finishes()
            .Send(
                *panel,
                [](Guild_Member&, const json::object& reply) {
                    if (const json::value* isGone = reply.if_contains("deletguild"); isGone && values::ParsedInt(*isGone) == 1)
                        DataPort::guild->DeleteGuild();
                    DataPort::guild->CloseGuildPanel();
                    Tell(18038); // "You have left the guild."
                },
                [](Guild_Member&) { DataPort::guild->isLeaving = false; });
    });
}

/// Shows the profile of the chosen member.
void Guild_Member::OnClickFriend()
{
    if (currSelectVO && currSelectVO->uid != DataPort::user->Uid())
        TipPort::ViewUserInfoCity(std::to_string(currSelectVO->uid));
}

void Guild_Member::OnClickSetting() { Guild_Setting::Show(MainController::ContainerFrontTop()); }

void Guild_Member::OnClickSort(int32_t column)
{
    if (type_curr != Members)
        return;
    sort_.Sort(dataList, column, addsubimg, [column](const Guild_ManageVo& row) -> int32_t {
        const User_guild_member& member = *row.userMember;
        switch (column) {
        case 0: return member.duty;
        case 2: return member.lv;
        case 3: return member.fight;
        case 4: return member.todayDevote;
        case 5: return member.devote;
        default: return 0;
        }
    });
    tbView->Rows(dataList);
    tbView->ReloadData(-1); // -1: the rows slide in
}

// ---- A row of the list ----

/// Shows a member, or a player who has applied to join the guild.
void Guild_MemberCell::UpdateUI()
{
    guard_.Shows(world, data->uid);
    const bool isApplication = bool(data->userApply), isOwn = data->uid == DataPort::user->Uid();
    frame = data->isSelect ? "cardon" : isOwn ? "cardgold" : "card";
    contManage->Shown(!isApplication);
    contApply->Shown(isApplication);
    imgLabel->Shown(!isApplication);
    PlayerOfRow shown { .name = data->name, .lv = data->lv, .power = data->fight, .roleId = data->roleId, .dressId = data->dressId };
    if (const auto& member = data->userMember) {
        shown.isOnline = member->LoginDay() == 0;
        ShowMember();
    }
    player->Show(shown);
}

void Guild_MemberCell::ShowMember()
{
    const User_guild_member& member = *data->userMember;
    txtManageOfferAll->text = std::to_string(member.devote);
    txtManageOfferWeek->text = std::to_string(member.todayDevote);
    const int32_t days = member.LoginDay();
    txtManageStatus->text = days == 0 ? "<color=#D8FF00>" + Language::DebugGet(18040) + "</color>" // "Online today"
                                      : "<color=#E7CA96>" + Language::DebugGet(18041, { days }) + "</color>"; // "{0} d ago"
    // "Member", "Elder", "Leader"
    imgLabel->text = Language::DebugGet(std::array { 19042, 19043, 19044 }.at(size_t(std::clamp(member.duty, 0, 2))));
    imgLabel->tint = theme::Color::Read(std::array { "steel*0.6", "jade*0.7", "coral*0.8" }.at(size_t(std::clamp(member.duty, 0, 2))));
}
