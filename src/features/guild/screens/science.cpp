#include "features/guild/screens/science.h"

#include "data/base/dataport.h"
#include "data/base/dbhandle.h"
#include "data/base/rows.h"
#include "data/dots/redmessage.h"
#include "data/gems-items/port.h"
#include "data/guild/port.h"
#include "data/guild/records.h"
#include "data/guild/rows.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/texts/language.h"
#include "data/things/funcport.h"
#include "net/request.h"
#include "platform/audio/mixer.h"
#include "platform/ui/above.h"
#include "platform/ui/templates.h"
#include "platform/values/numbers.h"
#include "ui/common/notices/tipport.h"
#include "ui/common/widgets/costrow.h"
#include "ui/framework/main/maintopbtn.h"
#include "ui/framework/views/tabcontroller.h"
#include "ui/framework/views/uicontroller.h"
#include "ui/framework/views/uiviewswitcher.h"

#include <fmt/format.h>

DESCRIBE(GuildScienceLibraryController, tabs, txtConsCoin, txtStrength, contConsCoin, contStrength, SwitchPage, OnClickBtnOpenLog)
DESCRIBE(GuildScienceListController)
DESCRIBE(GuildScienceCell, imgPicture, imgFrame, contProgress, contCost, objFull, effects, txtName, txtLv, txtInfo, txtNext, txtCondition,
    slider, cost, btnDonate, OnClickBtnAddContribute)

using M::Language;

namespace {

Ref<GuildScienceLibraryController> running;

/// Returns the value for a level from a list. After the end of the list, the last value is valid for all further levels.
const std::string& AtOrLast(const std::vector<std::string>& list, int32_t index)
{
    static const std::string none = "0";
    return list.empty() ? none : list[std::min(size_t(std::max(0, index)), list.size() - 1)];
}

int32_t GuildLevel() { return DataPort::guild->userGuild ? DataPort::guild->userGuild->lv : 0; }

/// Returns whether a level is the highest one of a field of research.
bool IsTop(const Base_guild_science& row, int32_t lv) { return size_t(lv) + 1 >= row.ListExp().size(); }

}

// ---- The screen ----

Ref<GuildScienceLibraryController> GuildScienceLibraryController::Instance() { return running; }

void GuildScienceLibraryController::OnCreate()
{
    UIViewController::OnCreate();
    running = *this;
}

void GuildScienceLibraryController::OnStart()
{
    DataPort::user->OnValueChanged.Add(*this, &GuildScienceLibraryController::UpdateCost);
    if (const auto bar = MainTopBtn::instance())
        bar->AddHistory_Back("GuildMember");
}

void GuildScienceLibraryController::OnBeforeShow()
{
    const Any data = GetPinelineData();
    const auto* page = data.Value<GuildScienceOpenType>();
    tabs->OnSwitchTab(int32_t(page ? *page : GuildScienceOpenType::Guild));
    UpdateCost();
}

/// When the player goes back to the guild's home, it shows the tab with the activities.
void GuildScienceLibraryController::OnBeforeHide() { DataPort::guild->GuildMemberType = 2; }

/// Shows the player's strength on the page of the personal researches, and the guild coins on the other pages.
void GuildScienceLibraryController::SwitchPage(int32_t page)
{
    contConsCoin->Shown(page != int32_t(GuildScienceOpenType::Personal));
    contStrength->Shown(page == int32_t(GuildScienceOpenType::Personal));
}

void GuildScienceLibraryController::UpdateCost()
{
    const auto& user = DataPort::user->data;
    txtConsCoin->text = std::to_string(user ? user->consCoin : 0);
    txtStrength->text = std::to_string(user ? user->strength : 0);
}

// ---- The list ----

void GuildScienceListController::OnStart()
{
    OnDataInit(); // shows the data that the client has already
    // "idstr" is only used for players without a guild
    Request("Guild.open", { { "idstr", "" } }).Quietly().Send(*this, &GuildScienceListController::OnDataInit);
}

void GuildScienceListController::OnDataInit()
{
    BaseInitData();
    SetUserData();
    ReloadToTop();
}

/// Requests the guild's record again, and updates the levels in the list.
void GuildScienceListController::AskAgain()
{
    // "idstr" is only used for players without a guild
    Request("Guild.open", { { "idstr", "" } }).Quietly().Send(*this, [](GuildScienceListController& list) {
        list.SetUserData();
        list.Reload();
    });
}

/// Lists all fields of research, at first without their levels.
void GuildScienceListController::BaseInitData()
{
    dataList.clear();
    for (const auto& row : ::Rows<Base_guild_science>().All())
        dataList.push_back(New<GuildScienceCellVo>(GuildScienceCellVo { .sid = row->id }));
}

/// Adds the levels that the guild has reached, and the donations for the next ones.
void GuildScienceListController::SetUserData()
{
    if (const auto& guild = DataPort::guild->userGuild)
        for (const auto& row : dataList)
            if (const auto science = guild->GetUserGuildScience(row->sid)) {
                row->progress = science->exp;
                row->lv = science->lv;
            }
}

void GuildScienceListController::OnClickBtnContribute(int32_t sid)
{
    const auto row = ::Rows<Base_guild_science>().Find(sid);
    const auto& guild = DataPort::guild->userGuild;
    const auto science = guild ? guild->GetUserGuildScience(sid) : nullptr;
    if (!row || !science)
        return;
    if (IsTop(*row, science->lv))
        return TipPort::ViewSys(Language::DebugGet(18217)); // "This research has reached its highest level."
    if (guild->lv < values::ParseInt(AtOrLast(row->ListGuildLv(), science->lv + 1)))
        return TipPort::ViewSys(Language::DebugGet(18218)); // "The guild's level is too low."
    if (!DataPort::item->GetUserIsHasNum(row->cost, /*isTip=*/true))
        return;
    Request("Guild.donation", { { "id", sid }, { "gid", guild->id } })
        .Repeatedly()
        .Send(
            *this, [sid](GuildScienceListController& list) { list.Celebrate(sid); },
            &GuildScienceListController::AskAgain); // other members may have donated the missing rest, so the list is requested again
}

/// Plays the effects of a donation, and updates the list and the red dots.
void GuildScienceListController::Celebrate(int32_t sid)
{
    world.Get<audio::Mixer>().Play("MissionOK");
    if (const auto screen = GuildScienceLibraryController::Instance())
        screen->UpdateCost();
    BaseInitData();
    SetUserData();
    Reload();
    for (const auto& cell : tbView->object->FindAll<GuildScienceCell>())
        if (cell->Data() && cell->Data()->sid == sid)
            cell->Flash();
    for (const char* key : { "guild/science", "guild" })
        DataPort::redMessage->UpdateMessageByName(key);
}

void GuildScienceLibraryController::OnClickBtnOpenLog()
{
    UIViewSwitcher::LoadToState(UIController::CanvasFront(), "GuildScienceLogList", ViewState::Show, {}, { .additional = true });
}

// ---- A science in the list ----

/// Returns the effect of a field of research at a level. For the one that allows more members, this is the total number of members,
/// including those that the guild's level allows.
std::string GuildScienceCell::ValueAt(const Base_guild_science& row, int32_t lv) const
{
    const std::string& value = AtOrLast(row.ListCount(), lv);
    if (row.id != int32_t(GuildScienceType::MEMBER))
        return value;
    const auto level = DBH().SelectFirstDB<Base_guild>("base_guild", fmt::format("lv={}", GuildLevel()));
    return std::to_string(values::ParseInt(value) + (level ? level->max : 0));
}

/// Fills a value into the places "#i" of a description.
static std::string FormatInfo(std::string info, const std::string& value)
{
    for (size_t at = info.find("#i"); at != info.npos; at = info.find("#i", at + value.size()))
        info.replace(at, 2, value);
    return info;
}

void GuildScienceCell::UpdateUI()
{
    const auto row = ::Rows<Base_guild_science>().Find(data->sid);
    if (!row)
        return;
    DataPort::func->IconGuild(imgPicture, row->urlPic);
    imgFrame->tint = theme::Color::Read(fmt::format("q{}", std::clamp(values::ParseInt(AtOrLast(row->ListQuility(), data->lv)), 0, 6)));
    txtName->text = row->name;
    txtLv->text = Language::DebugGet(68, { data->lv }); // "Lv. {0}"
    txtInfo->text = Language::DebugGet(18205, { FormatInfo(row->info, ValueAt(*row, data->lv)) }); // "Now: {0}"
    const bool isTop = IsTop(*row, data->lv);
    for (const auto& part : { contProgress, contCost })
        part->Shown(!isTop);
    objFull->Shown(isTop);
    txtNext->text = txtCondition->text = "";
    btnDonate->Shown(false);
    if (!isTop)
        ShowNext(*row);
}

/// Shows the effect of the next level, the donations that are still missing for it, and the guild's level that it needs.
void GuildScienceCell::ShowNext(const Base_guild_science& row)
{
    const int32_t next = data->lv + 1, most = values::ParseInt(AtOrLast(row.ListExp(), next));
    slider->value = most > 0 ? std::min(1.f, float(data->progress) / float(most)) : 1;
    slider->text = fmt::format("{}/{}", data->progress, most);
    const int32_t needed = values::ParseInt(AtOrLast(row.ListGuildLv(), next));
    if (GuildLevel() < needed)
        txtCondition->text = Language::DebugGet(18206, { "#ff0000ff", needed }); // "<color={0}>The guild must reach level {1}…"
    btnDonate->Shown(GuildLevel() >= needed);
    txtNext->text = Language::DebugGet(18207, { FormatInfo(row.info, ValueAt(row, next)) }); // "Next: {0}"
    cost->Show(row.cost);
}

void ShowLearned(Widget& picture)
{
    for (const Widget* earlier : picture.Kids())
        earlier->object->Destroy();
    templates.Make("GuildLevelUp", picture);
}

void GuildScienceCell::Flash() { ShowLearned(*effects); }

void GuildScienceCell::OnClickBtnAddContribute()
{
    if (const auto list = Above<GuildScienceListController>(*this))
        list->OnClickBtnContribute(data->sid);
}
