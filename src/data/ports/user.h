#pragma once

#include "data/base/cachedtable.h"
#include "data/base/recordlist.h"
#include "data/tables/missions.h"
#include "data/ports/port.h"

struct User;
struct User_pet;
struct User_pk_match;

/// The player's own record, and what depends on it: the heroes shown for the player, features that missions open,
/// and the plot that a scene plays once.
class UserPort : public Port {
public:
    UserPort();

    void Load(const json::value& value);
    /// The tutorial's step may also come alone.
    void LoadTeachID(const json::value& value);
    /// Null before the first load.
    const Ptr<User>& GetUser() const { return data; }
    // 0 before it.
    int32_t Uid() const;
    int32_t Lv() const;

    /// The main role's hero.
    Ptr<User_pet> Role() const;
    /// The hero that walks the town for the player.
    Ptr<User_pet> RoleTown();
    void RoleTown(Ptr<User_pet> hero) { roleTown = std::move(hero); }

    void LoadProficencyEXP(const json::value& value);
    /// Returns another player's progress in matches, or the player's own for -1.
    Ptr<User_pk_match> GetExpProficiency(int32_t uid) const;

    bool HasMid(int32_t opentype, int32_t mid) const;
    /// Whether the progress in the main missions opens a feature. `opentype` is the kind of its rule; with `isOpenTip` a
    /// refusal is explained.
    bool IsMissionOpenFun(int32_t opentype, int32_t mid, bool isOpenTip);
    Ptr<Base_mission> GetOpenCopyMission(const Ptr<Base_mission>& mission) const;
    Ptr<Base_mission> SearchBMIS(int32_t mid) const;

    /// How much the player has of a currency, by its key: "gold".
    int64_t Has(std::string_view currency) const;
    // Changes currencies before the server confirms it. -1 leaves one as it is.
    void SetMoney(int32_t gold, int32_t spar);
    void AddMoney(int32_t gold, int32_t spar);
    void SetAction(int32_t action);
    void AddAction(int32_t action);

    /// Writes a line into a file of the game's folder.
    void CreateText(const std::string& path, const std::string& info, bool add);
    void CreateTextUID();

    /// Plays a scene's opening plot if this player hasn't seen it, then goes on. `loader` waits meanwhile.
    void CheckPlayPlot(Ref<Object> loader, const std::string& plotId, std::function<void()> onCompleted);
    Ptr<Base_plot> GetBasePlot(std::string_view name);
    bool IsExistPlotId(std::string_view id) const;
    const std::vector<Ptr<Base_plot>>& ListBasePlot();

    /// After every load but the first.
    Signal<Ptr<User>> onValueChanged;
    /// After every load, with what was loaded.
    Signal<Ptr<User>, json::value> OnValueChanged;

    Ptr<User> data;
    RecordList<User_pk_match> expProficiency; // by player
    Ptr<User_pet> roleTown;

private:
    bool IsMissionTaken(int32_t mid, bool isOpenTip) const;
    void TipMission(int32_t opentype, int32_t mid) const;

    CachedTable<Base_plot> listBasePlot { "base_plot" };
};
