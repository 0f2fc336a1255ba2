#include "features/guild/screens/information.h"

#include "data/base/dataport.h"
#include "data/base/dbhandle.h"
#include "data/base/search.h"
#include "data/chat-mail/chatport.h"
#include "data/dots/redmessage.h"
#include "data/guild/port.h"
#include "data/guild/records.h"
#include "data/texts/language.h"
#include "data/things/commoncelldata.h"
#include "features/guild/model/guildrules.h"
#include "features/guild/screens/guildlog.h"
#include "net/request.h"
#include "platform/values/convert.h"
#include "platform/values/lists.h"
#include "ui/common/awards/tipawardbox.h"
#include "ui/common/notices/tipport.h"
#include "ui/common/widgets/boxbar.h"
#include "ui/common/widgets/guildicon.h"
#include "ui/framework/main/maincontroller.h"
#include "ui/framework/views/uicontroller.h"

#include <fmt/format.h>

DESCRIBE(GuildInformation, txtBossName, txtGuildName, txtGuildLv, txtGuildPeople, txtGuildID, txtTodayExpInfo, txtTodaySignNum,
    txtGuildScience, TxtNextPeople, uiSliderController, txtContent, btnChangeNote, btnSaveNote, btnSign, sliderBoxsController,
    GuildIconCont, objChangeTitle, img_icon, guildLog, obj_sign, txt_common_sign, txt_common_expend_number, txt_sumptuous_sign,
    txt_sumptuous_expend_number, imgCommonMoney, imgSumptuousMoney, btn_signs, OnClickCallback, OnClickSignShow, OnClickSignHide,
    OnClickGuildSign, OnClickGuildChangeNote, OnClickChange, OnClickGuildSaveNote, OnClickGuildChangeHead, OnClickGuildLog,
    OnClickGuildChat)
DESCRIBE(GuildInformationView)

using M::Language;

namespace {

/// Shows a notice. `text` is the number of its text.
void Tell(int32_t text) { TipPort::ViewSys(Language::DebugGet(text)); }

/// Returns an award text for players, with a line such as "Gold+100" for each award.
std::string LinesOf(std::string_view awards)
{
    std::string lines;
    for (const std::string& award : values::Split(awards)) {
        const CommonCellData thing(award);
        lines += fmt::format("{}+{}<br>", thing.name, thing.num);
    }
    return lines;
}

}

void GuildInformation::OnStart()
{
    DataPort::guild->onChangedIcon.Add(*this, &GuildInformation::ChangeIcon);
    DataPort::guild->onChangedUserGuild.Add(*this, &GuildInformation::OnChanged);
    DataPort::guild->onValueChangedMember.Add(*this, &GuildInformation::OnChanged);
    obj_sign->Shown(false);
    UpdateUI(); // shows the data that the client has already
    Request("Guild.openSign").Quietly().Send(*this, &GuildInformation::UpdateUI);
}

/// Updates the panel after changes, at most once in a frame. If the player is writing a notice, the text stays.
void GuildInformation::OnFrame()
{
    if (!std::exchange(isChanged_, false))
        return;
    const bool isWriting = btnSaveNote->Shown();
    const std::string draft = txtContent->text;
    UpdateUI();
    if (!isWriting || !btnChangeNote->Shown())
        return;
    txtContent->text = draft;
    btnSaveNote->Shown(true);
}

void GuildInformation::OnDestroy() { TipAwardBox::Close(); }

// If the player has just left the guild, there is no data, and the panel stays as it is.
void GuildInformation::UpdateUI()
{
    const auto& guild = DataPort::guild->userGuild;
    const auto my = DataPort::guild->GetMyMember();
    if (!guild || !my)
        return;
    isBlockChangeEvent = true;
    // A leader who has left the guild is still in the client's list until the members are requested again, so there may be two.
    // 2: leader
    const auto leaders = Where(DataPort::guild->GetDataAllUserMember(), [](const User_guild_member& member) { return member.duty == 2; });
    const auto named = First(leaders, [&](const User_guild_member& member) { return member.name == guild->leadername; });
    const auto leader = named || leaders.empty() ? named : leaders.front();
    txtBossName->text = leader ? Language::DebugGet(18042, { Escaped(leader->name) }) : ""; // "Leader: {0}"
    const auto science = guild->GetUserGuildScience(GuildScienceType::ATTEND);
    txtGuildScience->text = Language::DebugGet(18043, { fmt::format("{}%", science ? science->Count() : 0) }); // "Check-in bonus: {0}"
    ShowLevel();
    ShowNote();
    ShowSign();
    img_icon->setData(guild->iconid, guild->border, guild->bg);
    UpdateRedMessage();
    isBlockChangeEvent = false;
}

void GuildInformation::ShowLevel()
{
    const User_guild& guild = *DataPort::guild->userGuild;
    if (!baseGuild || baseGuild->lv != guild.lv)
        baseGuild = DBH().SelectFirstDB<Base_guild>("base_guild", fmt::format("lv={}", guild.lv));
    const Base_guild level = baseGuild ? *baseGuild : Base_guild();
    const auto next = DBH().SelectFirstDB<Base_guild>("base_guild", fmt::format("lv={}", guild.lv + 1));
    txtGuildName->text = Escaped(guild.name);
    txtGuildID->text = Language::DebugGet(18044, { guild.id }); // "No. {0}"
    txtGuildLv->text = fmt::format("{}{}", Language::DebugGet(44), guild.lv); // "Lv. "
    txtGuildPeople->text = fmt::format("{}{}/{}", Language::DebugGet(18031), guild.num, level.max); // "Members: "
    uiSliderController->text = level.exp != 0 ? fmt::format("{}/{}", guild.exp, level.exp) : Language::DebugGet(18045); // "Highest level"
    uiSliderController->value = level.exp != 0 ? std::min(1.f, float(guild.exp) / float(level.exp)) : 1;
    TxtNextPeople->Shown(level.exp != 0 && next);
    if (next)
        TxtNextPeople->text = Language::DebugGet(18046, { next->max - level.max }); // "Next level: {0} more members"
    txtTodayExpInfo->text = Language::DebugGet(18047, { fmt::format("{}/{}", guild.todayExp, level.todayExp) }); // "Experience today: {0}"
}

/// Shows the notice. Only the leader can change it and the emblem.
void GuildInformation::ShowNote()
{
    const User_guild& guild = *DataPort::guild->userGuild;
    const bool isLeader = DataPort::guild->GetMyMember()->duty == 2; // 2: leader
    txtContent->text = guild.note;
    txtContent->touch = isLeader ? Touchable::On : Touchable::Off;
    btnChangeNote->Shown(isLeader);
    btnSaveNote->Shown(false);
    GuildIconCont->touch = isLeader ? Touchable::On : Touchable::Off;
    objChangeTitle->Shown(isLeader && guild.newicon);
}

/// Shows how many members have signed in today, and the reward boxes that this number opens.
void GuildInformation::ShowSign()
{
    const User_guild& guild = *DataPort::guild->userGuild;
    txtTodaySignNum->text = Language::DebugGet(18048, { fmt::format("{}/{}", guild.signNum, guild.num) }); // "Checked in today: {0}"
    btnSign->grey = DataPort::guild->IsChectSignComplete();
    if (!baseGuildSign)
        baseGuildSign = DBH().SelectFirstDB<Base_guild_sign>("base_guild_sign");
    if (!baseGuildSign)
        return;
    const std::string states = GuildRules::BoxStates(DataPort::guild->GetMyMember()->signAward, baseGuildSign->signNum, guild.signNum);
    sliderBoxsController->SetData(baseGuildSign->award, baseGuildSign->signNum, states, guild.signNum);
    ShowSignChoice();
}

/// Shows the prices and rewards of the two ways to sign in, the common one and the expensive one.
void GuildInformation::ShowSignChoice()
{
    const auto show = [&](size_t kind, Label& awards, Label& number, Image& money) {
        const std::string_view cost = values::EntryOfAll(baseGuildSign->cost, kind, '|');
        number.text = std::string(values::Entry(cost, 1, ':'));
        money.src = fmt::format("money/{}", values::Entry(cost, 0, ':'));
        awards.text = LinesOf(values::EntryOfAll(baseGuildSign->signAward, kind, '|'));
    };
    show(0, *txt_common_sign, *txt_common_expend_number, *imgCommonMoney);
    show(1, *txt_sumptuous_sign, *txt_sumptuous_expend_number, *imgSumptuousMoney);
    for (const auto& button : btn_signs)
        button->grey = DataPort::guild->IsChectSignComplete();
}

void GuildInformation::ChangeIcon(int32_t id) { img_icon->setData(id); }

void GuildInformation::UpdateRedMessage()
{
    for (const char* key : { "guild/info/sign", "guild/info/box", "guild/info", "guild" })
        DataPort::redMessage->UpdateMessageByName(key);
}

// ---- Signing in ----

/// Claims one of the reward boxes for the number of members who have signed in.
void GuildInformation::OnClickCallback(int32_t index)
{
    Request("Guild.AddAward", { { "index", index } }).Send(*this, [](GuildInformation& panel, const json::object& reply) {
        TipPort::ShowAwards(reply);
        panel.UpdateUI();
    });
}

/// Opens the choice between the two ways to sign in.
void GuildInformation::OnClickSignShow()
{
    if (DataPort::guild->IsChectSignComplete())
        return Tell(18050); // "You have already checked in today."
    obj_sign->Shown(true);
}

void GuildInformation::OnClickSignHide() { obj_sign->Shown(false); }

/// Signs the player in for today, in one of the two ways.
void GuildInformation::OnClickGuildSign(int32_t index)
{
    const auto& guild = DataPort::guild->userGuild;
    if (DataPort::guild->IsChectSignComplete())
        return Tell(18051); // "You can check in once a day."
    if (!guild)
        return;
    json::object wish { { "gid", guild->id } };
    if (index == 1) // the expensive way to sign in
        wish["type"] = 1;
    Request("Guild.sign", std::move(wish)).Send(*this, [index](GuildInformation& panel, const json::object& reply) {
        if (TipPort::ShowAwards(reply)) {
            panel.btn_signs.at(size_t(index))->grey = true;
            panel.obj_sign->Shown(false);
        }
        panel.UpdateUI();
    });
}

// ---- The notice and the emblem ----

/// Puts the cursor into the notice.
void GuildInformation::OnClickGuildChangeNote() { UIController::Focus(object->name + "/txtContent"); }

/// Called when the leader edits the notice: shows the button that saves it, and shortens a text that is too long.
void GuildInformation::OnClickChange()
{
    if (isBlockChangeEvent)
        return;
    btnSaveNote->Shown(true);
    txtContent->text = GuildRules::Notice(txtContent->text);
}

void GuildInformation::OnClickGuildSaveNote()
{
    const auto& guild = DataPort::guild->userGuild;
    if (!guild || txtContent->text == guild->note)
        return;
    Request("Guild.changeNote", { { "gid", guild->id }, { "note", txtContent->text } }).Send(*this, [](GuildInformation& panel) {
        Tell(18049); // "Everybody can read it now."
        panel.UpdateUI();
    });
}

/// Opens the dialog to choose another picture for the guild's emblem.
void GuildInformation::OnClickGuildChangeHead()
{
    if (const auto& guild = DataPort::guild->userGuild)
        MainController::OpenUI("GuildChangeIcon", { .parent = MainController::ContainerTop(), .data = guild->iconid });
}

void GuildInformation::OnClickGuildLog() { MainController::OpenUI("GuildLog", { .parent = MainController::ContainerFrontTop() }); }

void GuildInformation::OnClickGuildChat()
{
    MainController::CloseUI("GuildInformation");
    MainController::Reopen("Chat", { .data = ChatJumpType::GUILD });
}
