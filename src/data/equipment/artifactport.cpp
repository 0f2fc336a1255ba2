/*
 * Works out what artifacts add to the attributes of the main role and the other heroes, and
 * whether a red dot should show for them. Server records come in through the loaders registered
 * below, and the sums combine them with the base tables. Three sums over the player's own list are
 * cached. Load() drops all three, while a new soul level drops only selfPro, because grades and
 * stars don't depend on it. Code that changes `lv` or `spec` of a record in place must reset the
 * caches too.
 */
#include "data/equipment/artifactport.h"

#include "data/base/loads.h"
#include "data/base/search.h"
#include "data/equipment/artifactrecords.h"
#include "data/gems-items/port.h"
#include "data/gems-items/records.h"
#include "data/missions/records.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/shop/vipport.h"
#include "game/singleton.h"

// The chain stops at the first call that returns false, so the artifact port has to be registered
// before its loaders.
static const bool registered = DataPort::artifact.Register()
    && Loads("user_artifact_wish", DataPort::artifact, &Port_Artifact::LoadUserArtifactWish)
    && Loads("user_artifact_wish_log", DataPort::artifact, &Port_Artifact::LoadUserArtifactWishLog)
    && Loads("user_artifact", DataPort::artifact, &Port_Artifact::Load)
    && Loads("user_mission_addup", DataPort::artifact, &Port_Artifact::LoadAddup);

RoleAndHeroes& operator+=(RoleAndHeroes& sum, const RoleAndHeroes& other)
{
    sum[0] += other[0];
    sum[1] += other[1];
    return sum;
}

RoleAndHeroes PropertiesOf(std::string_view role, std::string_view heroes)
{
    RoleAndHeroes pair;
    pair[0].InitValueFromJson(role);
    pair[1].InitValueFromJson(heroes);
    return pair;
}

namespace {

/// States of an artifact's slots.
constexpr std::string_view Ready = "1", Active = "2";

RoleAndHeroes Scaled(const RoleAndHeroes& pair, float factor) { return { pair[0] * factor, pair[1] * factor }; }

}

// Both lists are keyed by `aid`, so Find() and Remove() take that number and not the record's
// `id`.
Port_Artifact::Port_Artifact()
    : queue(&User_artifact::aid)
    , listUserArtifactWishLog(&User_artifact_wish_log::aid)
{
}

void Port_Artifact::Load(const json::value& value)
{
    queue.Load(value);
    // The caches are dropped before the signal, so that listeners asking for a sum get it from the
    // new records.
    selfPro.reset();
    caheUserDiskProperty.reset();
    caheUserUpgradeProperty.reset();
    onValueChanged();
}

void Port_Artifact::LoadAddup(const json::value& value) { Refresh(userMissionAddup, value); }

Ptr<Base_artifact_soul> Port_Artifact::SelectFirstBaseSoul(int32_t aid, int32_t lv)
{
    // Null means that the level doesn't exist. Step() asks for slv + 1 to notice that the highest
    // level is reached.
    return ListBaseSoul.First([&](const Base_artifact_soul& row) { return row.aid == aid && row.lv == lv; });
}

Ptr<Base_artifact_soul> Port_Artifact::SelectFirstBaseSoulSp(int32_t aid, float sp)
{
    // The first match in table order wins, so this is the next higher factor only if `sp` rises
    // from row to row.
    return ListBaseSoul.First([&](const Base_artifact_soul& row) { return row.aid == aid && row.sp > sp; });
}

std::vector<Ptr<Base_artifact_soul>> Port_Artifact::SelectBaseSouls(int32_t aid)
{
    return Where(ListBaseSoul.All(), [&](const Base_artifact_soul& row) { return row.aid == aid; });
}

int32_t Port_Artifact::GetActivityNum(int32_t aid) const
{
    const auto artifact = GetUserAritfact(aid);
    return artifact ? GetActivityNum(*artifact) : 0;
}

// From the second grade on, all slots are active.
int32_t Port_Artifact::GetActivityNum(const User_artifact& artifact)
{
    // Above the first grade, sort() reads the same entries as lit stars, so counting them here
    // would give stars instead of slots. The entries 2, 1, 0 give 1 at grade 1, but 3 at grade 2.
    return static_cast<int32_t>(artifact.lv > 1 ? artifact.spec.size() : std::ranges::count(artifact.spec, Active));
}

int32_t Port_Artifact::GetArtifactSpecNum(int32_t tipType) const
{
    if (!userMissionAddup)
        return 0;
    const int32_t counts[] = { userMissionAddup->monster, userMissionAddup->maid, userMissionAddup->ride, userMissionAddup->copy };
    // `tipType` counts from 1, so 3 reads counts[2], the number for `ride`. Anything outside 1 to
    // 4 gives 0 instead of reading past the array.
    return tipType >= 1 && tipType <= 4 ? counts[tipType - 1] : 0;
}

// Above the first grade this is always true, since GetActivityNum() then returns the size of
// `spec`. An empty `spec` passes too, as 0 equals 0.
bool Port_Artifact::IsUserArtifactActivedAll(const User_artifact& artifact)
{
    return GetActivityNum(artifact) == static_cast<int32_t>(artifact.spec.size());
}

RoleAndHeroes Port_Artifact::GetArtifactProperty(const User_artifact& artifact)
{
    RoleAndHeroes sum;
    const auto row = artifact.BaseArtifact();
    if (!row)
        return sum;
    const std::vector<int32_t> slots = values::Numbers(row->spec);
    for (size_t i = 0; i < slots.size(); ++i) {
        // The i-th id of the base row belongs to the i-th entry of the record. If the record has
        // fewer entries, the remaining slots count as inactive at the first grade.
        const bool isActive = artifact.lv > 1 || (i < artifact.spec.size() && artifact.spec[i] == Active);
        if (const auto slot = isActive ? SelectFirstBase(slots[i]) : nullptr)
            sum += PropertiesOf(slot->spec_role, slot->spec_pet);
    }
    const int32_t active = GetActivityNum(artifact);
    const auto [few, fewPercent, many, manyPercent] = row->ListAward();
    // The higher threshold must be tested first, or it would never be used. With the pairs 4, 10
    // and 8, 25, five active slots give 10 percent and a factor of 1.1, eight give 1.25, and three
    // leave the sum as it is.
    const int32_t percent = active >= many ? manyPercent : active >= few ? fewPercent : 0;
    return Scaled(sum, static_cast<float>(percent) / 100 + 1);
}

RoleAndHeroes Port_Artifact::GetArtifactPropertySoul(int32_t aid, int32_t slv)
{
    RoleAndHeroes sum;
    const auto souls = SelectBaseSouls(aid);
    // The position in the list stands for the soul level, so the rows must be in order from level
    // 0. With `slv` 2, rows 0, 1 and 2 are added up.
    for (int32_t i = 0; i <= slv && static_cast<size_t>(i) < souls.size(); ++i)
        sum += PropertiesOf(souls[i]->property_role, souls[i]->property_pet);
    // The factor of the level reached applies to the whole sum, not just to the last row: an `sp`
    // of 1.5 turns 100 into 150. Without a row for that level, the sum stays unscaled.
    const auto reached = SelectFirstBaseSoul(aid, slv);
    return reached ? Scaled(sum, reached->sp) : sum;
}

RoleAndHeroes Port_Artifact::GetArtifactPropertyAll(const Artifacts& list, bool isPlayer)
{
    // A filled cache answers without a look at `list`. Passing another player's list with
    // `isPlayer` would return the wrong sum or leave it behind for later calls.
    if (isPlayer && selfPro)
        return *selfPro;
    RoleAndHeroes sum;
    for (const auto& artifact : list) {
        sum += GetArtifactProperty(*artifact);
        sum += GetArtifactPropertySoul(artifact->aid, artifact->slv);
    }
    if (isPlayer)
        selfPro = sum;
    return sum;
}

/// Returns what the grades that these artifacts have reached add.
RoleAndHeroes Port_Artifact::UpgradeProperty(const Artifacts& list)
{
    RoleAndHeroes sum;
    for (const auto& artifact : list) {
        for (const auto& row : ListBaseArtifactUpgrade.All()) {
            // Grades add up: at `lv` 3, the rows for 1, 2 and 3 all count. `aid` isn't compared,
            // because all artifacts share these rows.
            if (artifact->lv > 1 && row->lv <= artifact->lv) // at the first grade, nothing has been upgraded yet
                sum += PropertiesOf(row->property_role, row->property_hero);
        }
    }
    return sum;
}

/// Returns the attributes of all stars that are lit on these artifacts.
RoleAndHeroes Port_Artifact::DiskProperty(const Artifacts& list)
{
    RoleAndHeroes sum;
    for (const auto& artifact : list) {
        const int32_t lit = artifact->sort();
        for (const auto& star : ListBaseArtifactStarUpgrade.All()) {
            // Lower grades count in full, the current one only up to the lit stars. At `lv` 3 with
            // two lit stars, these are all stars of grades below 3 and stars 1 and 2 of grade 3.
            const bool isLit = star->lv < artifact->lv || (star->lv == artifact->lv && star->sort <= lit);
            if (artifact->lv > 1 && star->aid == artifact->aid && isLit) // artifacts of the first grade have no stars
                sum += PropertiesOf(star->property_role, star->property_hero);
        }
    }
    return sum;
}

RoleAndHeroes Port_Artifact::GetUserDiskUpgradeProperty(const Artifacts& list, bool isPlayer)
{
    if (!isPlayer)
        return UpgradeProperty(list);
    return caheUserUpgradeProperty ? *caheUserUpgradeProperty : caheUserUpgradeProperty.emplace(UpgradeProperty(list));
}

RoleAndHeroes Port_Artifact::GetUserDiskProperty(const Artifacts& list, bool isPlayer)
{
    if (!isPlayer)
        return DiskProperty(list);
    return caheUserDiskProperty ? *caheUserDiskProperty : caheUserDiskProperty.emplace(DiskProperty(list));
}

// The type of the second argument picks the overload: false means all artifacts of another player,
// but 0 means only the artifact with `aid` 1. This one never touches the caches.
RoleAndHeroes Port_Artifact::GetUserDiskProperty(const Artifacts& list, int32_t index)
{
    return DiskProperty(Where(list, [&](const User_artifact& artifact) { return index == -1 || artifact.aid == index + 1; }));
}

bool Port_Artifact::IsUpgradeItemEnough(std::string_view costs) const { return DataPort::item->GetUserIsHasNum(costs, /*isTip=*/false); }

bool Port_Artifact::IsCheckCurArtifactActivity(int32_t aid) const
{
    const auto artifact = GetUserAritfact(aid);
    // Above the first grade the entries stand for stars, so a "1" there must not be taken for a
    // waiting slot.
    return artifact && artifact->lv <= 1 && std::ranges::count(artifact->spec, Ready) > 0;
}

bool Port_Artifact::IsCheckArtifactActivity() const
{
    return AnyOf(queue, [this](const User_artifact& artifact) { return IsCheckCurArtifactActivity(artifact.aid); });
}

bool Port_Artifact::IsCheckSoulMax(int32_t percent) const
{
    const auto& user = DataPort::user->data;
    const auto limits = user ? DataPort::vip->SelectFirstBase(user->vip) : nullptr;
    // Multiplying instead of dividing avoids rounding, and 64 bits keep the products from
    // overflowing. With a maximum of 300 and 50 percent, 149 points fail (14900 < 15000) and 150
    // pass. A maximum of 0 would otherwise always count as reached.
    return limits && limits->soulMax > 0 && int64_t(user->soul) * 100 >= int64_t(limits->soulMax) * percent;
}

bool Port_Artifact::IsCheckSoulSave() const { return DataPort::user->data && DataPort::user->data->saveSoul > 0; }

bool Port_Artifact::IsChectSoulLvMax(int32_t aid)
{
    const auto artifact = GetUserAritfact(aid);
    // Levels count from 0, so with 11 rows `slv` 9 can still rise and 10 can't. The cast comes
    // before the subtraction because an unsigned 0 - 1 would wrap around to a huge limit.
    return artifact && artifact->slv < static_cast<int32_t>(SelectBaseSouls(aid).size()) - 1;
}

Ptr<Base_artifact_star_upgrade> Port_Artifact::StarRow(int32_t aid, int32_t lv, int32_t sort)
{
    // The artifact's own row has to be looked up first, since the second search accepts a row of
    // any artifact. Null from both tells IsArtifactDiskRed() that no further star follows in this
    // grade.
    const auto own = ListBaseArtifactStarUpgrade.First(
        [&](const Base_artifact_star_upgrade& row) { return row.aid == aid && row.lv == lv && row.sort == sort; });
    return own ? own
               : ListBaseArtifactStarUpgrade.First([&](const Base_artifact_star_upgrade& row) { return row.lv == lv && row.sort == sort; });
}

Ptr<Base_artifact_upgrade> Port_Artifact::UpgradeRow(int32_t lv)
{
    return ListBaseArtifactUpgrade.First([lv](const Base_artifact_upgrade& row) { return row.lv == lv; });
}

bool Port_Artifact::IsArtifactDiskRed(int32_t aid)
{
    const auto artifact = GetUserAritfact(aid);
    if (!artifact || !IsUserArtifactActivedAll(*artifact))
        return false;
    const auto next = UpgradeRow(artifact->lv + 1);
    // artifacts of the first grade have no stars
    const auto star = artifact->lv > 1 ? StarRow(aid, artifact->lv, artifact->sort() + 1) : nullptr;
    // The star comes before the grade. With four lit stars, the cost of star 5 decides; if there
    // is no star 5, the cost of the next grade does. At the end of the last grade both are null,
    // and no cost is read.
    return (star || next) && IsUpgradeItemEnough(star ? star->cost : next->cost);
}

bool Port_Artifact::IsArtifactDiskRed()
{
    return AnyOf(queue, [this](const User_artifact& artifact) { return IsArtifactDiskRed(artifact.aid); });
}
