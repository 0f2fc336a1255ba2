#pragma once

#include "data/base/cachedtable.h"
#include "data/base/port.h"
#include "data/base/recordlist.h"
#include "data/player/rows.h"

class UISceneLoader;
struct Base_mission;
struct User;
struct User_pet;
struct User_pk_match;

/// The player's own record, the heroes that represent the player, features that missions unlock, and plot films that play once in a scene.
class UserPort : public Port {
public:
    UserPort();

    void Load(const json::value& value);
    /// Loads the step of the tutorial, which some replies contain without the player's record.
    void LoadTeachID(const json::value& value);
    /// Returns null before the first load.
    const Ptr<User>& GetUser() const { return data; }
    /// Returns the scene of the town that the player is in, such as "scene_2".
    std::string Town() const;
    // Return 0 before the first load.
    int32_t Uid() const;
    int32_t Lv() const;

    /// Returns the hero of the main role.
    Ptr<User_pet> Role() const;
    /// Returns the sex of the main role, for which costumes are chosen.
    int32_t Sex() const;
    /// Returns the hero that represents the player in the town.
    Ptr<User_pet> RoleTown();
    void RoleTown(Ptr<User_pet> hero) { roleTown = std::move(hero); }

    /// Loads the progress in matches, of the player or of others.
    void LoadProficencyEXP(const json::value& value);
    /// Returns another player's progress in matches, or the player's own for -1.
    Ptr<User_pk_match> GetExpProficiency(int32_t uid) const;

    // What missions unlock. The code is in data/unlocks/bymissions.cpp.

    /// Returns whether a main mission has the state that unlocks a feature. `opentype` is the kind of its rule.
    bool HasMid(int32_t opentype, int32_t mid) const;
    /// Returns whether the progress in the main missions unlocks a feature. `opentype` is the kind of its rule. With `isOpenTip`, a message
    /// tells the player what is missing.
    bool IsMissionOpenFun(int32_t opentype, int32_t mid, bool isOpenTip);
    /// Return this mission, or the one with this id, or the nearest earlier one in its chain that requires clearing a stage. Null if there
    /// is none.
    Ptr<Base_mission> GetOpenCopyMission(const Ptr<Base_mission>& mission) const;
    Ptr<Base_mission> SearchBMIS(int32_t mid) const;

    /// Returns the amount of a currency, which is named by its key, such as "gold".
    int64_t Has(std::string_view currency) const;
    // Changes currencies before the server confirms it. With -1, a currency stays unchanged.
    void SetMoney(int32_t gold, int32_t spar);
    void AddMoney(int32_t gold, int32_t spar);
    void SetAction(int32_t action);
    void AddAction(int32_t action);

    /// Writes a line to a file in the game's folder, at its end with `add`, or else replacing the file.
    void CreateText(const std::string& path, const std::string& info, bool add);
    void CreateTextUID();

    /// Plays the opening film of a scene if this player hasn't seen it, and then calls `onCompleted`. `loader` keeps the loading screen
    /// until the film begins. The code is with that of loading screens, in ui/framework/loading/openingfilm.cpp.
    void CheckPlayPlot(Ref<UISceneLoader> loader, const std::string& plotId, std::function<void()> onCompleted);
    Ptr<Base_plot> GetBasePlot(std::string_view name);
    bool IsExistPlotId(std::string_view id) const;
    const std::vector<Ptr<Base_plot>>& ListBasePlot();

    /// Sent after every load but the first.
    Signal<Ptr<User>> onValueChanged;
    /// Sent after every load, with the loaded JSON.
    Signal<Ptr<User>, json::value> OnValueChanged;

    Ptr<User> data;
    RecordList<User_pk_match> expProficiency; // the key is the player's uid
    Ptr<User_pet> roleTown;

private:
    bool IsMissionTaken(int32_t mid, bool isOpenTip) const;
    void TipMission(int32_t opentype, int32_t mid) const;

    CachedTable<Base_plot> listBasePlot { "base_plot" };
};
