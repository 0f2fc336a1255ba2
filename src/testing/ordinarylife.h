#pragma once

#include "servers/gameserver.h"
#include "testing/rehearsal.h"

#include <set>

/// Simulates a sensible player who pays no money. It needs no client, but sends the requests that a client would send. Everything that
/// fights, missions and chests bring is used for the heroes who fight. So the player has what the game gives, and a bag with what is
/// usually left over.
class OrdinaryLife {
public:
    OrdinaryLife(server::Game& game, server::Player& player)
        : game_(game)
        , player_(player)
    {
    }

    /// Plays the story until the player has just reached that level. If the story ends earlier, stages are repeated.
    void RaiseTo(int32_t lv);
    /// Simulates one visit on an ordinary day: does what the day offers, and fights until the stamina is used up.
    void Visit();
    /// Uses everything that makes the heroes stronger, and collects awards that are ready.
    void Spend();

    int64_t Fights() const { return fights_; }

    /// Returns the power of the line-up, as the client computes it. If this is null, the player wins every fight.
    std::function<int64_t()> power;
    /// Plays fights that are neither easy nor hopeless, and returns their results. If this is null, a fight is won when the line-up has the
    /// advised power.
    std::function<std::vector<tour::Fought>(const std::vector<std::string>& fights)> play;

    /// The last attempt at a fight.
    struct Attempt {
        int64_t power = 0;
        bool isWon = false;
    };
    const std::map<std::string, Attempt>& Attempts() const { return attempts_; }

private:
    using Challenges = std::vector<std::pair<std::string, int64_t>>; // names and advised powers
    /// Sends a request, and returns whether the server accepted it. A refusal changes nothing.
    bool Ask(std::string_view request, const json::object& params = {});
    bool Fight(int64_t stage);
    bool CanWin(const std::string& fight, int64_t advised);
    bool IsUncertain(int64_t advised) const;
    bool IsWorthATry(const std::string& fight) const;
    Challenges Ahead() const;
    void Try(const std::string& fight);

    bool DoNextMission(int32_t most);
    void ClearNewStages();
    void PlayAgain();
    bool FightForThings();
    void DoDailyThings();
    void ClimbTower();
    void FightInArena();
    void FightInCampaign();
    void WinMasks();

    void Collect();
    void JoinGuild();
    void OpenChests();
    void WearBest();
    void Strengthen();
    bool StrengthenWith(const char* kind, const std::string& things);
    void LineUp();
    void Feed();
    void RaiseHeroes();
    void RaiseSkills();
    void CareForMounts();

    std::vector<json::object> Own(std::string_view key) const;
    /// Returns the heroes who fight, the main role first.
    std::vector<int64_t> Fighters() const;

    server::Game& game_;
    server::Player& player_;
    int64_t fights_ = 0, power_ = 0;
    bool hasGrown_ = true; // whether the heroes may be stronger than when power_ was computed
    std::map<std::string, Attempt> attempts_;
    std::set<int32_t> opened_; // the ids of chapters' chests that were opened
};
