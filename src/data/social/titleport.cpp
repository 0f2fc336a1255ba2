#include "data/social/titleport.h"

#include "core/above/notices.h"
#include "core/above/screens.h"
#include "core/theworld.h"
#include "data/base/loads.h"
#include "data/base/search.h"
#include "data/dots/redmessage.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/social/newtitleport.h"
#include "data/social/titlerecords.h"
#include "data/texts/language.h"
#include "game/popups.h"
#include "net/socketcontroller.h"

#include <fmt/format.h>

static const bool registered
    = DataPort::title.Register() && DataPort::titleRecevie.Register() && Loads("user_title", DataPort::title, &Port_Title::Load);

void Port_TitleRecevie::Add(const User_title& title)
{
    const auto row = DataPort::title->GetBaseTitle.Find(title.tid);
    if (!row || std::ranges::find(waiting_, title.tid, &TitleReceiveVo::id) != waiting_.end())
        return;
    waiting_.push_back({ title.tid, row->name });
    if (!telling_.Running())
        telling_ = TheWorld().routines.Start(Tell(*this));
}

namespace {

constexpr int32_t special = 1, flower = 2; // values of Base_title::type

/// Returns whether a new title is announced in a window. That is so for special titles, which the player can wear.
bool HasWindow(int32_t id)
{
    const auto row = DataPort::title->GetBaseTitle.Find(id);
    return row && row->type == special;
}

constexpr char titleDot[] = "role/property/title", flowerDot[] = "menu/title/flower";

void UpdateDots()
{
    for (const char* mark : { titleDot, "role/property", "role", flowerDot, "menu/title", "menu" })
        DataPort::redMessage->UpdateMessageByName(mark);
}

/// Sets a red dot for a special title, or for one that is won with flowers. It stays until the player has opened the title's page.
void Announce(const Base_title& title)
{
    if (title.type != special && title.type != flower)
        return;
    DataPort::redMessage->SaveRedRecord(titleDot, 0, std::to_string(title.id));
    DataPort::title->OnReceiveTitle(title.type == special ? titleDot : flowerDot, 1);
}

}

/// Announces the waiting titles one by one, as long as the port exists. The pause lets a screen that the same server reply opens come
/// first.
Routine Port_TitleRecevie::Tell(Ref<Port_TitleRecevie> port)
{
    while (port && !port->waiting_.empty()) {
        co_await RealSeconds(0.1);
        if (port && TheWorld().Get<Popups>().hasArrived)
            port->TellNext();
    }
}

/// Announces the next title. Titles that need only a line of text don't wait for earlier ones that need a window.
void Port_TitleRecevie::TellNext()
{
    const bool isFree = above::screens->IsTownOnTop();
    const auto next = std::ranges::find_if(waiting_, [&](const TitleReceiveVo& title) { return isFree || !HasWindow(title.id); });
    if (next == waiting_.end())
        return;
    const TitleReceiveVo title = *next;
    waiting_.erase(next);
    const auto told = [id = title.id](const json::object&) {
        if (const auto row = DataPort::title->GetBaseTitle.Find(id))
            Announce(*row);
    };
    // Sent without a waiting screen, which would block the player's touches.
    SocketController::api("Title.UpdateGetStatus", { { "tid", title.id } }, told, {}, Curtain::Hide);
    if (!HasWindow(title.id) || !above::screens->OpenAtOnce("TipTitle", New<TitleReceiveVo>(title)))
        above::notices->Say(fmt::format("{}: {}", M::Language::DebugGet("social/newtitle"), title.name));
}

Port_Title::Port_Title()
    : user_title_manager(New<User_title_Manager>())
{
    OnReceiveTitle.Add(*this, &Port_Title::MarkNew);
}

/// Stores that there is a new title, and updates the red dots for it.
void Port_Title::MarkNew(const std::string& key, int32_t value)
{
    DataPort::redMessage->onUpdateTitleRec(key, value);
    UpdateDots();
}

void Port_Title::Load(const json::value& value)
{
    user_title_manager->SetData(value);
    InitProperty();
    UpdateEquipTitle();
    if (DataPort::redMessage)
        UpdateDots();
}

const Property& Port_Title::GetOwnUserProperty(int32_t)
{
    if (!playerProperty)
        playerProperty = GetPropertyFromListUserTitleData(user_title_manager->ListUserTitleData());
    return *playerProperty;
}

Ptr<Base_title> Port_Title::GetUserSpecialEquipTitle() const
{
    const auto title = DataPort::user->data ? user_title_manager->UserSpecialTitle() : nullptr;
    return title ? title->baseTitle() : nullptr;
}

Ptr<User_title> Port_Title::GetUserTitleByTitleID(int32_t id) const
{
    return First(user_title_manager->ListUserTitleData(), [&](const User_title& title) { return title.tid == id; });
}

namespace {

/// The genre of those special titles (type 1) that form a chain. Of these, only the highest earned title counts.
constexpr int32_t ChainGenre = 1002;

void SortHighestFirst(Port_Title::Titles& titles)
{
    std::ranges::stable_sort(titles, std::greater(), [](const auto& title) { return title->baseTitle()->sort; });
}

Port_Title::Titles WithRow(const Port_Title::Titles& titles)
{
    return Where(titles, [](const User_title& title) { return title.baseTitle() != nullptr; });
}

}

Port_Title::Titles Port_Title::GetLastTitleAndNextTitle(int32_t genre, int32_t type, const Titles& titles)
{
    Titles chain = Where(
        WithRow(titles), [&](const User_title& title) { return title.baseTitle()->genre == genre && title.baseTitle()->type == type; });
    const auto order = ListBaseTitleOrder.First([&](const Base_title_order& row) { return row.genre == genre; });
    if (order && order->orderfunc != 0)
        SortHighestFirst(chain);
    if (chain.size() > 1) {
        // If the top title is earned, it is shown alone; otherwise together with the one before it.
        const int32_t status = chain[0]->status;
        chain.resize(status == 1 ? 1 : status == 0 ? 2 : 0);
    }
    return chain;
}

Port_Title::Titles Port_Title::GetLastTitleAndNextTitleGroup(const Titles& titles, int32_t type)
{
    Titles all;
    for (const auto& order : ListBaseTitleOrder.All())
        std::ranges::copy(GetLastTitleAndNextTitle(order->genre, type, titles), std::back_inserter(all));
    return all;
}

Port_Title::Titles Port_Title::GetAddPropListUserTitle(const Titles& titles, int32_t type)
{
    return Where(GetLastTitleAndNextTitleGroup(titles, type), [](const User_title& title) { return title.IsOwned(); });
}

Ptr<User_title> Port_Title::Find1002PropertyTitle(const Titles& titles)
{
    Titles chain = Where(WithRow(titles), [](const User_title& title) { return title.baseTitle()->genre == ChainGenre; });
    SortHighestFirst(chain);
    return First(chain, [](const User_title& title) { return title.IsOwned(); });
}

Property Port_Title::GetPropertyFromListUserTitleData(const Titles& titles)
{
    Titles chosen = GetAddPropListUserTitle(titles, 0);
    std::ranges::copy(GetAddPropListUserTitle(titles, 2), std::back_inserter(chosen));
    // All earned special titles (type 1) count, except those of the chain, of which only the highest does.
    for (const auto& title : WithRow(titles)) {
        if (title->IsOwned() && title->baseTitle()->type == 1 && title->baseTitle()->genre != ChainGenre)
            chosen.push_back(title);
    }
    if (const auto special = Find1002PropertyTitle(titles))
        chosen.push_back(special);
    Property sum;
    for (const auto& title : chosen)
        sum += Property(*title->baseTitle());
    sum.isUpRate = true;
    return sum;
}

Property Port_Title::GetPropertyTitleFromJsonData(const json::value& rows)
{
    return GetPropertyFromListUserTitleData(GetListUserTitleDataFromJson(rows));
}

Port_Title::Titles Port_Title::GetListUserTitleDataFromJson(const json::value& rows)
{
    Titles titles;
    ForEachRow(rows, [&](const json::object& row) { titles.push_back(NewRecord<User_title>(row)); });
    return titles;
}

std::vector<Ptr<Base_title>> Port_Title::GetListBaseTitleFromUserTitleData(const User_title& title) const
{
    const auto row = title.baseTitle();
    const bool counts = row && title.IsOwned() && (row->orderfunc == 1 || row->orderfunc == -1);
    return counts ? std::vector { row } : std::vector<Ptr<Base_title>>();
}

void Port_Title::releaseBaseData()
{
    GetBaseTitle.Clear();
    ListBaseTitleOrder.Clear();
}

void Port_Title::Destroy()
{
    user_title_manager->Destroy();
    releaseBaseData();
    onEquipChange.RemoveAll();
    InitProperty();
}
