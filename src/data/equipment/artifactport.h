#pragma once

#include "data/base/cachedtable.h"
#include "data/base/port.h"
#include "data/base/recordlist.h"
#include "data/equipment/artifactrows.h"
#include "data/fights/property.h"

#include <array>

struct User_artifact;
struct User_artifact_wish;
struct User_artifact_wish_log;
struct User_mission_addup;

/// Attributes that the main role gains, and those that every other hero gains.
using RoleAndHeroes = std::array<Property, 2>;
RoleAndHeroes& operator+=(RoleAndHeroes& sum, const RoleAndHeroes& other);
/// Reads both from property texts such as `{"hp":100}`. An empty text adds nothing.
RoleAndHeroes PropertiesOf(std::string_view role, std::string_view heroes);

/// The player's artifacts with their slots, souls and stars, and the wishes made at them.
class Port_Artifact : public Port {
public:
    using Artifacts = std::vector<Ptr<User_artifact>>;

    Port_Artifact();

    void Load(const json::value& value);
    void LoadAddup(const json::value& value);
    void LoadUserArtifactWish(const json::value& value);
    /// Loads the wishes, and removes those whose reward has been collected.
    void LoadUserArtifactWishLog(const json::value& value);

    Ptr<User_artifact> GetUserAritfact(int32_t aid) const { return queue.Find(aid); }
    Ptr<Base_artifact_spec> SelectFirstBase(int32_t id) { return ListBaseSpec.Find(id); }
    /// Return the row of a soul level, the first row whose factor is above `sp`, and all rows of an artifact.
    Ptr<Base_artifact_soul> SelectFirstBaseSoul(int32_t aid, int32_t lv);
    Ptr<Base_artifact_soul> SelectFirstBaseSoulSp(int32_t aid, float sp);
    std::vector<Ptr<Base_artifact_soul>> SelectBaseSouls(int32_t aid);

    /// Returns how many slots of an artifact are active.
    int32_t GetActivityNum(int32_t aid) const;
    static int32_t GetActivityNum(const User_artifact& artifact);
    /// Returns how far the condition of a slot is met. `tipType` says what it counts: 1 monsters, 2 maids, 3 mounts, 4 stages.
    int32_t GetArtifactSpecNum(int32_t tipType) const;
    /// Returns whether all slots of the artifact are active.
    static bool IsUserArtifactActivedAll(const User_artifact& artifact);

    // Attributes that artifacts add. With `isPlayer`, the list must be the player's own, and the sum is cached until his artifacts change.
    /// Returns what the active slots of an artifact add. If many of them are active, everything grows by a percentage.
    RoleAndHeroes GetArtifactProperty(const User_artifact& artifact);
    RoleAndHeroes GetArtifactPropertySoul(int32_t aid, int32_t slv);
    /// Returns what the slots and souls of these artifacts add.
    RoleAndHeroes GetArtifactPropertyAll(const Artifacts& list, bool isPlayer);
    /// Returns what the grades of these artifacts add.
    RoleAndHeroes GetUserDiskUpgradeProperty(const Artifacts& list, bool isPlayer);
    /// Returns what the lit stars of these artifacts add.
    RoleAndHeroes GetUserDiskProperty(const Artifacts& list, bool isPlayer);
    /// Returns the attributes from the disk of one artifact, whose `aid` is index + 1, or from all disks if `index` is -1.
    RoleAndHeroes GetUserDiskProperty(const Artifacts& list, int32_t index);

    /// Returns whether the bag contains the items of a cost such as "i_1001:5".
    bool IsUpgradeItemEnough(std::string_view costs) const;

    // An artifact's disk is upgraded star by star. After the last star of a grade, the next grade follows.
    /// Returns the row of a star by its number from 1, or null. Artifacts without rows of their own use the first ones.
    Ptr<Base_artifact_star_upgrade> StarRow(int32_t aid, int32_t lv, int32_t sort);
    /// Returns what it takes to reach a grade, which is the same for all artifacts, or null.
    Ptr<Base_artifact_upgrade> UpgradeRow(int32_t lv);

    // The player feeds soul points to an artifact. The client counts each step at once and reports them to the server when the player
    // pauses.
    enum class SoulStep : uint8_t { Fed, LevelUp, NoSoul, Highest };
    SoulStep FeedSoul(const Ptr<User_artifact>& artifact);
    /// Returns how much soul the last step cost.
    int32_t SoulSpent() const { return soulSpent_; }
    /// Reports steps that the server doesn't know yet. Steps made while a request is running are reported after it. If the server refuses,
    /// its numbers are loaded again.
    void ReportSoul();
    /// Adds the soul points that the player regained since the last call. Returns whether there were any.
    bool RecoverSoul();

    // Whether red dots show on the artifact buttons.
    /// Returns whether a slot of the artifact is ready to be activated.
    bool IsCheckCurArtifactActivity(int32_t aid) const;
    bool IsCheckArtifactActivity() const;
    bool IsCheckArtifactEvo() const { return false; }
    bool IsCheckCurArtifactEvo(int32_t) const { return false; }
    /// Returns whether the player's soul points have reached this percentage of their maximum.
    bool IsCheckSoulMax(int32_t percent) const;
    bool IsCheckSoulSave() const;
    bool IsSoulActived(int32_t aid) const { return GetActivityNum(aid) > 7; } // all eight slots are active
    /// Returns whether the soul level can still rise, in spite of the name.
    bool IsChectSoulLvMax(int32_t aid);
    /// Returns whether the player can pay for the next star of the artifact or, after the last star, for the next grade.
    bool IsArtifactDiskRed(int32_t aid);
    bool IsArtifactDiskRed();

    // Wishes that the player makes at artifacts; each takes some time.
    /// Returns the wishes at one artifact, or at all of them if `aid` is -1.
    std::vector<Ptr<User_artifact_wish_log>> GetUserArtifactWishByAid(int32_t aid) const;
    Ptr<User_artifact_wish_log> GetUserArtifactWishByID(int32_t id) const { return listUserArtifactWishLog.Find(id); }
    /// Return the finished wish whose reward waits, and the wish that is still running. -1 means any artifact.
    Ptr<User_artifact_wish_log> GetUserArtifactWishOnWished(int32_t aid) const;
    Ptr<User_artifact_wish_log> GetUserArtifactWishOnWishing(int32_t aid) const;
    /// Returns whether the player can make a wish at the artifact, free or paid.
    bool IsCanWish(const User_artifact& artifact);
    /// Returns how many free wishes are left today.
    int32_t FreeWishes(const Base_artifact_wish& wish) const;
    Signal<> onValueChanged;
    Signal<> onSoulChanged; // the server has answered, or the player has regained soul
    RecordList<User_artifact> queue;
    Ptr<User_mission_addup> userMissionAddup;
    Ptr<User_artifact_wish> userWish;
    RecordList<User_artifact_wish_log> listUserArtifactWishLog;

    CachedTable<Base_artifact_spec> ListBaseSpec { "base_artifact_spec" };
    CachedTable<Base_artifact_soul> ListBaseSoul { "base_artifact_soul" };
    CachedTable<Base_artifact_upgrade> ListBaseArtifactUpgrade { "base_artifact_upgrade" };
    CachedTable<Base_artifact_star_upgrade> ListBaseArtifactStarUpgrade { "base_artifact_star_upgrade" };
    CachedTable<Base_artifact_wish> ListBaseArtifactWish { "base_artifact_wish" };
    CachedTable<Base_artifact_wish_upgrade> ListbaseArtifactWishUpgrade { "base_artifact_wish_upgrade" };

private:
    SoulStep Step(User_artifact& artifact);
    void SendSoul();
    RoleAndHeroes UpgradeProperty(const Artifacts& list);
    RoleAndHeroes DiskProperty(const Artifacts& list);

    struct SoulReport {
        int32_t aid = 0, steps = 0;
    };
    std::vector<SoulReport> soulFed_; // steps that aren't reported yet; a request with the first entry may be running
    int32_t soulSent_ = 0, soulSpent_ = 0; // the steps of the running request, and the cost of the last step

    std::optional<RoleAndHeroes> selfPro, caheUserDiskProperty, caheUserUpgradeProperty;
};
