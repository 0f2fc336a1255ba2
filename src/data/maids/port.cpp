/*
 * Holds the maids, the stages of the journey and the log, and derives bonuses and progress from
 * them. Replies reach the load methods through the registered keys. Each loaded maid drops the
 * cached bonus before listeners are told, so a listener that asks for it gets a new sum. The bonus
 * goes from the maids' levels through the rows of getAllProp to GetMaidProperty, while progress
 * follows from the journey's end time and the server's clock.
 */
#include "data/maids/port.h"

#include "data/base/loads.h"
#include "data/base/search.h"
#include "data/heroes/port.h"
#include "data/maids/records.h"
#include "game/singleton.h"

static const bool registered = DataPort::maid.Register() && Loads("user_maid_travelDel", DataPort::maid, &Port_Maid::deleteTravel)
    && Loads("omaid", DataPort::maid, &Port_Maid::AddUserDataFriend) && Loads("user_maid", DataPort::maid, &Port_Maid::Load)
    && Loads("user_maid_travel", DataPort::maid, &Port_Maid::LoadTravel)
    && Loads("user_maid_snatch_log", DataPort::maid, &Port_Maid::LoadLog);

namespace {

constexpr int32_t StageSeconds = 7200;
constexpr size_t LogLength = 50;

bool NewestFirst(const auto& a, const auto& b) { return a->id > b->id; }

}

void Port_Maid::Load(const json::value& value)
{
    ForEachRow(value, [this](const json::object& row) {
        const auto known = queue.Find(queue.IdOf(row));
        // Copied before the row is loaded, so that the old level can still be compared afterwards.
        // An unknown maid counts as -1, so that even a new one at level 0 is a change.
        const int32_t before = known ? known->lv : -1;
        const auto maid = queue.Load(row).record;
        selfPro.reset();
        if (maid->lv != before)
            DataPort::pet->AddKeyWord("maid");
        onValueChanged();
    });
}

void Port_Maid::LoadTravel(const json::value& value)
{
    // Unlike the log, which grows with each reply, the stages are replaced as a whole.
    queueTravel.Replace(value);
    queueTravel.Sort(NewestFirst<Ptr<User_maidTravel>, Ptr<User_maidTravel>>);
}

void Port_Maid::LoadLog(const json::value& value)
{
    queueLog.Load(value);
    queueLog.Sort(NewestFirst<Ptr<User_maidSnatchLog>, Ptr<User_maidSnatchLog>>);
    // After the sort the last record has the lowest id, so with 53 records the three oldest go.
    while (queueLog.size() > LogLength)
        queueLog.Remove(queueLog.All().back()->id);
}

void Port_Maid::deleteTravel(const json::value& value)
{
    ForEachRow(value, [this](const json::object& row) { queueTravel.Remove(queueTravel.IdOf(row)); });
}

void Port_Maid::AddUserDataFriend(const json::value& value) { queueFriend.Load(value); }
void Port_Maid::LoadFriend(const json::value& value) { queueFriend.Replace(value); }

Port_Maid::Maids Port_Maid::GetDataAll() const
{
    // A copy is sorted, because the order of `queue` decides which maid the searches by First and
    // GetBestNew return.
    Maids sorted = queue.All();
    std::ranges::stable_sort(sorted, {}, [](const auto& maid) { return maid->id; });
    return sorted;
}

Ptr<User_maid> Port_Maid::GetDataBuyBaseID(int32_t id) const
{
    return First(queue, [&](const User_maid& maid) { return maid.mid == id; });
}

Ptr<User_maid> Port_Maid::GetCurrMaid() const
{
    return First(queue, [](const User_maid& maid) { return maid.train; });
}

Ptr<User_maid> Port_Maid::GetOutMaid() const
{
    // The clock isn't asked here: a maid whose journey is over still counts as out until a reply
    // sets her `ET` to 0.
    const auto out = First(queue, [](const User_maid& maid) { return maid.ET > 0; });
    return out ? out : GetCurrMaid();
}

Ptr<User_maid> Port_Maid::GetBestNew() const
{
    // Without a current maid the first one stands in, or null if there are none. Only one step of
    // `nextid` is followed, and if several maids match it, the last in the queue wins.
    const auto current = GetCurrMaid();
    if (!current)
        return queue.empty() ? nullptr : queue[0];
    const int32_t next = current->baseData() ? current->baseData()->nextid : 0;
    const auto grown = next == 0 ? Maids() : Where(queue, [&](const User_maid& maid) { return maid.mid == next; });
    return grown.empty() ? current : grown.back();
}

std::vector<Ptr<Base_maidExp>> Port_Maid::getAllProp(const Maids& list)
{
    std::vector<Ptr<Base_maidExp>> rows;
    for (const auto& maid : list) {
        for (const auto& row : ListBaseMaidExp.All()) {
            // Levels add up: a maid at level 3 brings her rows for level 3 and all below. The
            // search in `rows` keeps two maids with the same `mid` from counting a row twice.
            if (row->mid == maid->mid && row->lv <= maid->lv && std::ranges::find(rows, row) == rows.end())
                rows.push_back(row);
        }
    }
    return rows;
}

RoleAndHeroes Port_Maid::GetMaidProperty(const Maids& list, bool isPlayer)
{
    // The cached sum is returned without a look at `list`, so `isPlayer` may only be set together
    // with the player's own maids.
    if (isPlayer && selfPro)
        return *selfPro;
    RoleAndHeroes sum;
    for (const auto& row : getAllProp(list))
        sum += PropertiesOf(row->proRole, row->proPet);
    if (isPlayer)
        selfPro = sum;
    return sum;
}

std::array<std::string, 4> Port_Maid::getAward(std::string_view award) const
{
    const std::vector<std::string> entries = values::Split(award);
    const std::string third = entries.size() == 3 ? entries[2] : "";
    int64_t gold = 0, gift = 0;
    // Starts at 1 if the third entry is a single box. One with "|" starts at 0, since the loop
    // below counts its parts. "gold:100,a|b|c,x" gives 1 for "x" and 3 for "a|b|c", so 4 boxes.
    size_t boxes = !third.empty() && third.find('|') == third.npos;
    for (const std::string& entry : entries) {
        const std::vector<std::string> parts = values::Split(entry, '|');
        if (parts.size() > 1)
            boxes += parts.size();
        else if (entry.starts_with("gold:"))
            gold += values::ParseInt(values::Entry(entry, 1, ':'));
        else if (entry.starts_with("gift:"))
            gift += values::ParseInt(values::Entry(entry, 1, ':'));
    }
    return { std::to_string(gold), std::to_string(gift), std::to_string(boxes), third };
}

Ptr<User_maidTravel> Port_Maid::getOneSmallTravel() const
{
    // Greatest on the negated number finds the smallest: of stages 2 and 5, -2 is greater than -5.
    return Greatest(queueTravel, [](const User_maidTravel& travel) { return -travel.num; });
}

int32_t Port_Maid::getNumTravelOver(int32_t currNum) const
{
    return static_cast<int32_t>(std::ranges::count_if(queueTravel, [&](const auto& travel) { return travel->num <= currNum; }));
}

int32_t Port_Maid::getNumTravel(const User_maid& maid) const
{
    const int32_t remaining = maid.ET - Singleton::Instance()->curServerTime();
    // Time passed, in whole stages. With 6 stages and 10000 seconds left, 43200 - 10000 = 33200
    // seconds have passed, and 33200 / 7200 gives 4.
    if (remaining > 0)
        return (travelMaxNum * StageSeconds - remaining) / StageSeconds;
    // No time is left, or she never went. Stage records that are still there mean a finished
    // journey, none mean no journey.
    return queueTravel.empty() ? 0 : travelMaxNum;
}

bool Port_Maid::IsHasLeastOneMaid() const
{
    return AnyOf(queue, [](const User_maid& maid) { return maid.lv > 0; });
}

bool Port_Maid::IsHasLeasetOneCanLvUpMaid() const
{
    return AnyOf(queue, [](const User_maid& maid) { return maid.baseData() && maid.lv < maid.baseData()->max; });
}
