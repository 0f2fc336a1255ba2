#include "features/guild/screens/plays/manito.h"

#include "assets/packs/assetbundletrack.h"
#include "data/base/dataport.h"
#include "data/base/rows.h"
#include "data/dress/records.h"
#include "data/guild/personalrecords.h"
#include "data/guild/port.h"
#include "data/guild/records.h"
#include "data/heroes/records.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/player/rows.h"
#include "data/social/playertips.h"
#include "data/social/port.h"
#include "data/texts/language.h"
#include "data/things/commoncelldata.h"
#include "features/guild/model/manitoport.h"
#include "game/func.h"
#include "game/singleton.h"
#include "game/uiviewname.h"
#include "net/request.h"
#include "platform/audio/mixer.h"
#include "platform/values/lists.h"
#include "platform/values/members.h"
#include "platform/values/numbers.h"
#include "ui/common/heroes/heromodel.h"
#include "ui/common/notices/tipport.h"
#include "ui/common/widgets/playerrow.h"
#include "ui/framework/main/maincontroller.h"
#include "ui/framework/views/uicontroller.h"
#include "ui/framework/views/whenclosed.h"

DESCRIBE(ManitoRole_controller, img_rank, txt_name, txt_fight, txt_none, effects, stars, fx_select, statusShow, role, OnClickRole,
    OnClickInfo, EndEffects)
DESCRIBE(ManitoInfo_controller, img_num, txt_name, txt_fight, txt_costSpar, txt_costGold, Txt_sparAward, Txt_goldAward, Img_sparAward,
    Img_goldAward, buttonManito, OnClickSpar, OnClickGold, OnClickAdd, OnClickGive, OnClickUserInfo, OnClickClose)
DESCRIBE(Manito_controller, role, info, txt_time, txt_times, txt_show, txt_GetGain, btnName, OnClickAdd, OnClickName, OnClickShow,
    OnClickHelp, Select, OpenLucky, manitoShowtime)
DESCRIBE(ManitoIns_controller, sparAward, goldAward, topGold, topSpar, places)
DESCRIBE(ManitoLucky_controller)

using M::Language;

namespace {

Manito_port& Worships() { return *DataPort::manito; }
/// Returns the parameters that all requests of the worship have: the id of the player's guild.
json::object OfGuild() { return { { "gid", DataPort::user->data->gid } }; }

/// Returns how many worships a day the player's VIP level allows.
int32_t Allowed()
{
    const int32_t lv = DataPort::user->data->vip;
    const auto vip = Rows<Base_vip>().First([lv](const Base_vip& row) { return row.lv == lv; });
    return vip ? vip->manitoNum : 0;
}

bool HasWorships() { return Worships().userData && Worships().userData->num < Allowed(); }

/// Returns the amount of a kind of award as "X500", or "X0" if the list doesn't contain it.
std::string CountOf(std::string_view awards, std::string_view kind)
{
    for (const std::string& award : values::Split(awards))
        if (award.find(kind) != award.npos)
            return "X" + std::string(values::Entry(award, 1, ':'));
    return "X0";
}

/// Returns the amount of one entry of an award text, such as "X500".
std::string CountAt(std::string_view awards, size_t index)
{
    return "X" + std::string(values::Entry(values::Entry(awards, index), 1, ':'));
}

/// Returns the costumes that the figure wears. Costumes of a main role have no hero's id, so for a main role these are all that are worn.
std::vector<Ptr<User_dress>> Worn(User_guild_manito& owner)
{
    std::vector<Ptr<User_dress>> worn = owner.user_dress(owner.user_pet->pid);
    if (worn.empty() && owner.user_pet->IsRole())
        std::ranges::copy_if(owner.dress, std::back_inserter(worn), [](const auto& each) { return each->isequip; });
    return worn;
}

bool IsMe(const User_guild_manito& one) { return one.uid == DataPort::user->Uid(); }

}

// ---- A member who can be worshipped ----

void ManitoRole_controller::setData(Ptr<User_guild_manito> record, int32_t position)
{
    rank = position;
    img_rank->Show(position + 1);
    txt_none->Shown(!record);
    txt_name->text = record ? Escaped(record->name) : "";
    txt_fight->text = record ? Language::DebugGet(23023, { record->fight_show }) : ""; // "Power {0}"
    if (record == uData)
        return;
    uData = std::move(record);
    const Ptr<User_pet> hero = uData ? uData->user_pet : nullptr;
    if (hero)
        hero->belongings.dresses = Worn(*uData);
    role->Data(hero);
}

void ManitoRole_controller::setStatus(int32_t mark)
{
    statusShow->Shown(mark == 1 || mark == 2);
    statusShow->src = mark == 1 ? "item/spar" : "item/gold";
}

void ManitoRole_controller::OnClickInfo()
{
    if (uData)
        OnClickRole(rank);
}

void ManitoRole_controller::rolePlay() { role->Play(PersonModel::WIN); }
void ManitoRole_controller::visbleRole(bool isShown)
{
    role->Shown(isShown);
    statusShow->alpha = isShown ? 1 : 0;
}

void ManitoRole_controller::effectsShow(bool isLucky)
{
    effects->Shown(!isLucky);
    stars->Shown(isLucky);
    CancelLater("EndEffects");
    Later(3, "EndEffects");
}

void ManitoRole_controller::EndEffects()
{
    effects->Shown(false);
    stars->Shown(false);
}

// ---- Details of the chosen member ----

void ManitoInfo_controller::setData(Ptr<User_guild_manito> record, int32_t position)
{
    uData = std::move(record);
    rank = position;
    ShowGains(Txt_goldAward, Img_goldAward, Worships().getBaseDataFirst("GOLD_AWARD"));
    ShowGains(Txt_sparAward, Img_sparAward, Worships().getBaseDataFirst("SPAR_AWARD"));
    Refresh();
}

/// Shows what a worship gives, with a picture and an amount for each award.
void ManitoInfo_controller::ShowGains(const std::vector<Ref<Label>>& counts, const std::vector<Ref<Image>>& icons, std::string_view awards)
{
    const auto entries = values::Split(awards);
    for (size_t i = 0; i < std::min({ counts.size(), icons.size(), entries.size() }); ++i) {
        const CommonCellData item(entries[i]);
        AssetBundleTrack::GetSetImageSprite(icons[i], item.urlPicBundle, item.urlPic);
        counts[i]->text = CountAt(awards, i);
    }
}

void ManitoInfo_controller::Refresh()
{
    Shown(bool(uData));
    if (!uData)
        return;
    txt_name->text = Escaped(uData->name);
    txt_fight->text = Language::DebugGet(101) + std::to_string(uData->fight); // "Power "
    img_num->Show(rank + 1);
    const bool can = HasWorships();
    txt_costSpar->text = "X" + Worships().getBaseDataFirst("SPAR_COST");
    txt_costGold->text = "X" + Worships().getBaseDataFirst("GOLD_COST");
    for (const auto& button : buttonManito)
        button->grey = !can;
}

/// Worships the shown member, for pearls if `type` is 1, otherwise for gold.
void ManitoInfo_controller::Worship(int32_t type)
{
    if (!uData)
        return;
    if (!HasWorships())
        return TipPort::ViewSys(Language::DebugGet(13083)); // "You can't worship again today."
    const User& user = *DataPort::user->data;
    const int64_t cost = values::ParseLong(Worships().getBaseDataFirst(type == 1 ? "SPAR_COST" : "GOLD_COST"));
    if ((type == 1 ? int64_t(user.spar) : int64_t(user.gold)) < cost)
        return TipPort::ViewSys(Language::DebugGet(type == 1 ? 345 : 62)); // "Not enough pearls.", "Not enough gold."
    if (!guard_.Takes())
        return;
    json::object wish = OfGuild();
    wish["manito"] = uData->uid;
    wish["pos"] = rank;
    wish["type"] = type;
    Request("Guild_manito.manitoGod", std::move(wish))
        .Send(
            *this, [position = rank](ManitoInfo_controller& panel, const json::object& reply) { panel.worshipped(position, reply); },
            [](ManitoInfo_controller& panel) { panel.guard_.Reset(); });
}

void ManitoInfo_controller::OnClickAdd()
{
    if (IsMe(*uData))
        return TipPort::ViewSys(Language::DebugGet(13081)); // "You can't be your own friend."
    DataPort::social->MakeFriendAskFor(std::to_string(uData->uid), [] { TipPort::ViewSys(Language::DebugGet(126)); }); // "Your friend…"
}

void ManitoInfo_controller::OnClickGive()
{
    if (IsMe(*uData))
        return TipPort::ViewSys(Language::DebugGet(13082)); // "Flowers are for others."
    figures(false);
    DataPort::social->SendFlowerPerson(std::to_string(uData->uid), {}, [panel = Ref<ManitoInfo_controller>(*this)] {
        if (panel)
            panel->figures(true);
    });
}

void ManitoInfo_controller::OnClickUserInfo() { TipPort::ViewUserInfoCity(std::to_string(uData->uid)); }

void ManitoInfo_controller::OnClickClose()
{
    uData = nullptr;
    Refresh();
}

// ---- The screen ----

void Manito_controller::OnCreate()
{
    UIViewController::OnCreate();
    DataPort::user->OnValueChanged.Add(*this, &Manito_controller::updateUI);
    for (const auto& place : role)
        place->OnClickRole.Add(*this, &Manito_controller::Select);
    info->worshipped.Add(*this, &Manito_controller::OnWorshipped);
    info->figures.Add(*this, &Manito_controller::ShowModels);
    info->Shown(false);
    btnName->alpha = txt_times->alpha = 0; // until the reply comes, there is no text beside the crown and in the frame
    const std::string gains(values::Entry(Worships().getBaseDataFirst("RANK_AWARD"), 0, '|'));
    txt_GetGain.at(0)->text = CountOf(gains, "gold");
    txt_GetGain.at(1)->text = CountOf(gains, "spar");
}

void Manito_controller::OnBeforeShow()
{
    countedTo_ = 0;
    CancelLater("manitoShowtime");
    Ask();
}

void Manito_controller::OnAfterShow() { DataPort::guild->GuildMemberType = 2; } // the back button opens the tab with the activities
void Manito_controller::OnBeforeHide() { CancelLater(); }

/// Requests the members who can be worshipped today, and who was the first to worship.
void Manito_controller::Ask()
{
    Request("Guild_manito.init", OfGuild()).Send(*this, [](Manito_controller& screen, const json::object& reply) {
        const json::value* first = reply.if_contains("first_manito");
        // null if nobody has worshipped yet today
        screen.first_manito = first && first->is_object() ? NewRecord<User_guild_manito>(*first) : nullptr;
        screen.updateUI();
        screen.CancelLater("manitoShowtime");
        screen.Repeat(0, 1, "manitoShowtime");
    });
}

/// Shows the members who can be worshipped, and how many worships the player has left.
void Manito_controller::updateUI()
{
    if (!Worships().userData)
        return; // the server hasn't replied yet
    const int32_t playNum = Allowed();
    txt_times->text = Language::DebugGet(23004, { std::max(0, playNum - Worships().userData->num), playNum }); // "Left today: {0}/{1}"
    ShowPlaces();
    // "First today: {0}", "Nobody has worshipped yet"
    txt_show->text = first_manito ? Language::DebugGet(23006, { Escaped(first_manito->name) }) : Language::DebugGet(23275);
    btnName->touch = first_manito ? Touchable::On : Touchable::Off;
    btnName->alpha = txt_times->alpha = 1;
    const int32_t shown = std::exchange(wasShown_, true) ? curIndex : 0; // the first place at first, later the chosen one
    if (const auto places = int32_t(Worships().listData.size()); places > 0)
        Select(std::min(shown, places - 1)); // a new day may have fewer places
    else
        info->Refresh();
}

/// Shows the members who can be worshipped, with a mark for those whom the player has worshipped today.
void Manito_controller::ShowPlaces()
{
    const auto& marks = Worships().userData->manitoRole;
    for (size_t i = 0; i < role.size(); ++i) {
        role[i]->setData(i < Worships().listData.size() ? Worships().listData[i] : nullptr, int32_t(i));
        role[i]->setStatus(i < marks.size() ? int32_t(std::strtol(marks[i].c_str(), nullptr, 10)) : 0);
    }
}

/// Chooses the member at a place, and shows the details.
void Manito_controller::Select(int32_t position)
{
    if (position < 0 || size_t(position) >= Worships().listData.size())
        return;
    curIndex = position;
    info->setData(Worships().listData[size_t(position)], position);
    for (size_t i = 0; i < role.size(); ++i)
        role[i]->setChosen(int32_t(i) == position);
}

/// Called after the player has worshipped the member at `position`: shows the effects and the award. For the first worship of the day a
/// window opens, too.
void Manito_controller::OnWorshipped(int32_t position, const json::object& reply)
{
    if (reply.contains("isfirst"))
        first_manito = Worships().userData;
    updateUI();
    world.Get<audio::Mixer>().Play("Worship");
    role.at(size_t(position))->rolePlay();
    role.at(size_t(position))->effectsShow(values::IntIn(reply, "islucky") == 1);
    if (const std::string award = values::TextIn(reply, "award"); !award.empty())
        TipPort::ViewAwardList(award);
    if (values::IntIn(reply, "isfirst") == 1)
        Later(1.73, "OpenLucky"); // until then, the figure's answer and the effects can be seen
}

void Manito_controller::OpenLucky()
{
    MainController::directOpen("ManitoLucky", { .parent = UIController::CanvasFront(), .isAdd = true });
    HideWhile("ManitoLucky");
}

/// Counts down to the time when the members to worship change, then requests the new list once. This happens a second late, since the
/// server's clock may be a moment behind. If another reply has already set the time of the following day, the list is requested as well.
void Manito_controller::manitoShowtime()
{
    const auto& guild = DataPort::guild->userGuild;
    const int32_t next = guild ? guild->manitoTime : 0, left = next - Singleton::Instance()->curServerTime();
    if (countedTo_ != 0 && (left < 0 || next != countedTo_)) {
        countedTo_ = 0;
        txt_time->text = Language::DebugGet(23009, { Func::dateFormat("xx:xx:xx", 0) }); // "New list in {0}"
        Ask();
    } else if (left >= 0) {
        countedTo_ = next;
        txt_time->text = Language::DebugGet(23009, { Func::dateFormat("xx:xx:xx", left) }); // "New list in {0}"
    }
}

// ---- Other windows ----

void Manito_controller::ShowModels(bool isShown)
{
    for (const auto& place : role)
        place->visbleRole(isShown);
}

/// Hides the figures while a window is open in front of them.
void Manito_controller::HideWhile(const std::string& view)
{
    ShowModels(false);
    WhenClosed(view, [screen = Ref<Manito_controller>(*this)] {
        if (screen)
            screen->ShowModels(true);
    });
}

void Manito_controller::OnClickAdd()
{
    ShowModels(false);
    const auto back = [screen = Ref<Manito_controller>(*this)] {
        if (screen)
            screen->ShowModels(true);
    };
    const auto enter = [screen = Ref<Manito_controller>(*this), back] {
        back();
        if (screen && MainController::OpenUI("VIP"))
            WhenClosed("VIP", [screen] {
                if (screen)
                    screen->updateUI();
            });
    };
    TipPort::ViewAnswerGo(Language::DebugGet(23007), Language::DebugGet(23008), enter, back); // "Your VIP level sets how often you…", "VIP"
}

void Manito_controller::OnClickName()
{
    if (!first_manito || IsMe(*first_manito))
        return;
    TipPort::ViewTipMenu(New<TipMenuData>(
        TipMenuData { .uid = std::to_string(first_manito->uid), .userInfoFight = first_manito->fight, .positionTranform = btnName }));
    HideWhile(UIViewName::TIP_MENU);
}

void Manito_controller::OnClickShow()
{
    MainController::directOpen("ManitoIns", { .parent = UIController::CanvasFront(), .isAdd = true });
    HideWhile("ManitoIns");
}

void Manito_controller::OnClickHelp() { TipPort::ViewExplain(7); }

void ManitoIns_controller::OnBeforeShow()
{
    const std::string gold = Worships().getBaseDataFirst("GOLD_AWARD"), spar = Worships().getBaseDataFirst("SPAR_AWARD");
    for (size_t i = 0; i < goldAward.size(); ++i)
        goldAward[i]->text = CountAt(gold, i);
    for (size_t i = 0; i < sparAward.size(); ++i)
        sparAward[i]->text = CountAt(spar, i);
    const std::string groups = Worships().getBaseDataFirst("RANK_AWARD");
    for (size_t i = 0; i < topGold.size(); ++i) {
        const std::string_view place = values::Entry(groups, i, '|');
        places.at(i)->Show(int32_t(i) + 1);
        topGold[i]->text = CountAt(place, 0);
        topSpar.at(i)->text = CountAt(place, 1);
    }
}

void ManitoLucky_controller::OnAfterShow() { world.Get<audio::Mixer>().Play("WorshipFirst"); }
