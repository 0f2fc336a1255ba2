#include "features/social/screens/titles.h"

#include "battle/modes/room/roombattle.h"
#include "data/base/dataport.h"
#include "data/base/search.h"
#include "data/dots/redmessage.h"
#include "data/heroes/port.h"
#include "data/heroes/records.h"
#include "data/heroes/rows.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/social/newtitleport.h"
#include "data/social/titleport.h"
#include "data/social/titlerecords.h"
#include "data/texts/language.h"
#include "features/social/screens/people.h"
#include "game/func.h"
#include "game/singleton.h"
#include "game/uiviewname.h"
#include "net/request.h"
#include "platform/audio/mixer.h"
#include "platform/values/lists.h"
#include "ui/common/notices/tipport.h"
#include "ui/common/things/tipproperty.h"
#include "ui/framework/main/maincontroller.h"
#include "ui/framework/views/tabcontroller.h"

#include <fmt/format.h>

DESCRIBE(TitleMessageCell, titleName, conditionInfo, proInfo, ProgressText, txt_time, icon, complete, progress, dressUp, dressDown, red,
    OnClickDressUp, OnClickDressDown)
DESCRIBE(TitleController, titles, tabController, canDressTip, flowerPanel, txtFlowerNum, panel_property, OnClickTab, OnPick, UIUpdateFresh,
    OnPropertyVisible, OnClickHelp, OnClickOpenSocial)
DESCRIBE(TitleReceiveController, text_title)

using M::Language;

namespace {

constexpr int32_t vipGenre = 1002, heroGenre = 1005, socialGenre = 1006, firstGenre = 1000; // groups of titles (`genre`)
constexpr char titleKey[] = "role/property/title", flowerKey[] = "menu/title/flower";

}

// ---- One title ----

/// Shows a title with its bonus, the progress towards it if that is counted, and buttons for wearing an earned special title.
void TitleMessageCell::UpdateUI()
{
    constexpr int32_t special = 1;
    const bool isSpecial = data->bt->type == special, isComplete = data->isComplete();
    icon->src = "title/" + data->bt->urlPic;
    icon->grey = !isComplete;
    titleName->text = data->bt->name;
    conditionInfo->text = data->bt->info;
    const auto gives = Property(*data->bt).ToStringArray(" +");
    proInfo->text = Language::DebugGet(257, { values::Join(gives, "  ") }); // "Gives {0}"
    proInfo->color = isComplete ? "gold" : "";
    complete->Shown(isComplete && !isSpecial);
    const bool isCounted = !isComplete && data->bt->orderfunc == 1; // 1: the player's progress is counted
    progress->Shown(isCounted);
    const float share = isCounted && data->Target() > 0 ? float(data->count) / float(data->Target()) : 0;
    progress->value = share;
    ProgressText->Shown(isCounted);
    ProgressText->text = fmt::format("{}%", int32_t(share * 100));
    dressUp->Shown(isSpecial && isComplete && !data->isEquip);
    dressDown->Shown(isSpecial && isComplete && data->isEquip);
    const int32_t left = data->timeEnd - Singleton::Instance()->curServerTime();
    txt_time->Shown(isSpecial && isComplete && data->timeEnd > 0 && left >= 0);
    txt_time->text = Language::DebugGet(12013, { Func::dateFormat("xx:xx:xx", std::max(left, 0)) }); // "Time left: {0}"
    red->Shown(
        data->bt->type != 0 && data->status == 1 && DataPort::redMessage->ReadRedRecord(titleKey, std::to_string(data->bt->id)) == 0);
}

void TitleMessageCell::OnClickDressUp()
{
    if (const auto screen = Above<TitleController>(*this))
        screen->Wear(data->bt->id, /*isWorn=*/true);
}

void TitleMessageCell::OnClickDressDown()
{
    if (const auto screen = Above<TitleController>(*this))
        screen->Wear(data->bt->id, /*isWorn=*/false);
}

// ---- The list of titles ----

void TitleController::OnBeforeShow()
{
    const Any data = GetPinelineData();
    const auto* page = data.Value<std::string>();
    tabController->OnSwitchTab(page && *page == "special" ? Special : page && *page == "flower" ? Flower : Normal);
    Repeat(1, 1, "UIUpdateFresh");
}

void TitleController::OnRecordsChanged()
{
    BaseDataInit();
    UIUpdateView();
}

void TitleController::MarkSeen(const TitleMessageCellVo& vo)
{
    const std::string id = std::to_string(vo.bt->id);
    if (DataPort::redMessage->ReadRedRecord(titleKey, id) == 0)
        DataPort::redMessage->SaveRedRecord(titleKey, 1, id);
}

/// Removes the red dots of the titles on the page.
void TitleController::MarkSeen()
{
    for (const auto& vo : rows_)
        MarkSeen(*vo);
}

/// Removes the red dot of the title that the player has touched.
void TitleController::OnPick(int32_t row)
{
    MarkSeen(*rows_.at(size_t(row)));
    titles->Refresh();
}

/// Shows a group of titles. Those of the previous page now count as seen.
void TitleController::OnClickTab(int32_t page)
{
    const bool isOther = page != currentPage;
    if (isOther)
        MarkSeen();
    currentPage = Page(page);
    BaseDataInit();
    UIUpdateView();
    if (isOther)
        titles->BeginAt(-1); // -1: the rows slide in
    if (currentPage != Normal)
        DataPort::redMessage->onUpdateTitleRec(currentPage == Flower ? flowerKey : titleKey, 0); // 0: the player has seen them
    for (const char* key : { flowerKey, "menu/title", titleKey, "role/property", "role" })
        DataPort::redMessage->UpdateMessageByName(key);
}

/// Returns the player's progress towards a title. Some numbers are counted here, as the record may be outdated.
int32_t TitleController::CountOf(const Base_title& title, const User_title& record)
{
    const auto& user = DataPort::user->data;
    switch (title.genre) {
    case vipGenre: return user->vip;
    case socialGenre: return user->social;
    case heroGenre:
        return int32_t(std::ranges::count_if(DataPort::pet->GetAllUserPet(), [](const auto& hero) {
            return PetPort::IsPetUserHave(*hero) && hero->BasePet()->lead == 0; // main heroes aren't counted
        }));
    default: return record.progress;
    }
}

/// Collects the titles of the page, sorted by group. Of the chain of VIP titles, only the last earned one and the next one are shown.
void TitleController::BaseDataInit()
{
    const auto& records = DataPort::title->user_title_manager->ListUserTitleData();
    const auto vips = DataPort::title->GetLastTitleAndNextTitle(vipGenre, Special, records);
    std::vector<Ptr<TitleMessageCellVo>> all;
    for (const auto& title : DataPort::title->GetBaseTitle.All()) {
        const auto record = First(records, [&](const User_title& each) { return each.tid == title->id; });
        const bool isOnPage = currentPage == Special ? title->type == Special : title->type == currentPage && record;
        if (!isOnPage)
            continue;
        const bool isVipShown = title->nextId == 0 || AnyOf(vips, [&](const User_title& each) { return each.tid == title->id; });
        if (title->genre == vipGenre && !isVipShown)
            continue;
        const auto vo = New<TitleMessageCellVo>(title);
        if (record) {
            vo->status = record->status;
            vo->count = record->status == 1 ? vo->Target() : title->orderfunc == 1 ? CountOf(*title, *record) : 0;
            vo->timeEnd = record->status == 1 && title->type == Special ? record->endTime : 0;
            vo->isEquip = record->tid == DataPort::user->data->tid;
        }
        all.push_back(vo);
    }
    rows_.clear();
    const auto& orders = DataPort::title->ListBaseTitleOrder.All();
    for (int32_t genre = firstGenre; genre < firstGenre + std::ssize(orders); ++genre) {
        auto group = Where(all, [genre](const TitleMessageCellVo& vo) { return vo.bt->genre == genre; });
        const auto order = First(orders, [genre](const Base_title_order& row) { return row.genre == genre; });
        const int32_t way = order ? order->orderfunc : 1; // 1 sorts upwards, -1 downwards
        std::ranges::stable_sort(group, {}, [way](const auto& vo) { return vo->bt->sort * way; });
        std::ranges::copy(group, std::back_inserter(rows_));
    }
    // Earned titles come first on the page for special ones, and last on the others.
    std::ranges::stable_partition(rows_, [this](const auto& vo) { return vo->isComplete() == (currentPage == Special); });
}

void TitleController::UIUpdateView()
{
    const auto& user = DataPort::user->data;
    flowerPanel->Shown(currentPage == Flower);
    txtFlowerNum->text = std::to_string(user->social);
    titles->Rows(rows_);
    const auto earned = Where(DataPort::title->user_title_manager->ListUserTitleData(),
        [](const User_title& title) { return title.IsOwned() && title.baseTitle() && title.baseTitle()->type == Special; });
    panel_property->Data(New<TipPropertyVo>(TipPropertyVo { DataPort::title->GetOwnUserProperty() }));
    canDressTip->Shown(!earned.empty() && !AnyOf(earned, [&](const User_title& title) { return title.tid == user->tid; }));
}

/// Called each second: updates the remaining time of the special titles.
void TitleController::UIUpdateFresh()
{
    if (currentPage == Special)
        titles->Refresh();
}

void TitleController::Wear(int32_t tid, bool isWorn)
{
    Request("Title.EquipTitle", { { "tid", tid }, { "equip", int32_t(isWorn) } }).Send(*this, [](TitleController& screen) {
        DataPort::title->UpdateEquipTitle();
        screen.MarkSeen();
        screen.BaseDataInit();
        screen.UIUpdateView();
    });
}

// 1 shows the panel, -1 hides it
void TitleController::OnPropertyVisible(bool isVisible) { panel_property->setDirection(isVisible ? 1 : -1); }

void TitleController::OnClickHelp()
{
    constexpr int32_t titles = 33;
    TipPort::ViewExplain(titles);
}

void TitleController::OnClickOpenSocial()
{
    if (RoomBattle::KeepsPlayer())
        return;
    // This screen may have been opened from the window for sending flowers, and that from the one with the records of flowers. Both would
    // stay open behind the friends. The records close first, as they are requested again when the other window closes over them.
    MainController::CloseUI(UIViewName::SOCIALFLOWERRECORD);
    MainController::CloseUI(UIViewName::SOCIALSENDFLOWER);
    OnBackKey();
    MainController::OpenUI(UIViewName::SOCIAL);
}

// ---- The window for a new title ----

void TitleReceiveController::UpdateUI()
{
    world.Get<audio::Mixer>().Play("GetTitle", { .bus = "UI" });
    text_title->text = data->name;
}
