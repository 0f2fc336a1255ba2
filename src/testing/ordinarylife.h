#pragma once

#include "servers/gameserver.h"
#include "testing/rehearsal.h"

#include <set>

/// Plays for a sensible player who pays no money, without a client: by the requests that a client would send. What the fights, the
/// missions and the chests bring goes into the heroes who fight. So the player has what the game gives, and a bag with what is usually
/// left over.
class OrdinaryLife {
public:
    OrdinaryLife(server::Game& game, server::Player& player)
        : game_(game)
        , player_(player)
    {
    }

    /// Plays the story until the player has just reached that level; where it ends earlier, stages are played again.
    void RaiseTo(int32_t lv);
    /// One visit on an ordinary day: does what the day offers, and fights until the stamina is used up.
    void Visit();
    /// Uses up what makes the heroes stronger, and collects what is ready.
    void Spend();

    int64_t Fights() const { return fights_; }

    /// How strong the line-up is, as the client works it out. Without it the player wins every fight.
    std::function<int64_t()> power;
    /// Plays fights that are neither easy nor hopeless, so that their results count. Without it their advised power does.
    std::function<std::vector<tour::Fought>(const std::vector<std::string>& fights)> play;

    /// A fight that was played, the latest time.
    struct Attempt {
        int64_t power = 0;
        bool isWon = false;
    };
    const std::map<std::string, Attempt>& Attempts() const { return attempts_; }

private:
    using Challenges = std::vector<std::pair<std::string, int64_t>>; // names and advised powers
    /// Returns whether the server agreed. A refusal changes nothing.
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
    /// Those who fight, the main role first.
    std::vector<int64_t> Fighters() const;

    server::Game& game_;
    server::Player& player_;
    int64_t fights_ = 0, power_ = 0;
    bool hasGrown_ = true; // since power_ was worked out
    std::map<std::string, Attempt> attempts_;
    std::set<int32_t> opened_; // chests of chapters
};
