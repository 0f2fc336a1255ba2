#pragma once

#include "data/missions/npcmissionvo.h"
#include "platform/data.h"
#include "platform/ref.h"

#include <functional>
#include <memory>
#include <vector>

struct Base_openFunc;

/// Accepts a mission or hands it in at the end of a talk. Afterwards it plays the mission's cutscene, shows the awards and the unlocked
/// features of the game, and leads the player to the next part of the mission. It lives on after the talk's window has been closed.
class MissionHandOver : public std::enable_shared_from_this<MissionHandOver> {
public:
    explicit MissionHandOver(Ptr<NpcMissionVO> talk)
        : talk_(std::move(talk))
    {
    }

    /// Returns whether the mission is done, so that the player can claim its award.
    bool IsDone() const;
    /// Returns the groups of awards, of which the player gets only one.
    std::vector<std::string> Groups() const;
    void Accept();
    /// Claims the group of awards with this index; -1 if there is only one.
    void Claim(int32_t group);
    /// Refuses a side story. Asks the player first if there are no free refusals left today.
    void Refuse();

    /// Plays a cutscene unless the player has seen it on this device. `begin` is called only if it is played, `then` in any case.
    static void PlayOnce(const std::string& plot, const std::function<void()>& begin, std::function<void()> then);

private:
    using Step = std::function<void()>;

    bool TakesTurn();
    /// Closes the talk's window. Unless `isDirect`, the window stays open if the same NPC gives the next mission.
    void CloseTalk(bool isDirect);
    void Accepted(int32_t guide);
    void ShowNext(int32_t guide);
    void GoOn(int32_t guide);
    void GoToStages(std::function<void(const Ptr<NpcMissionVO>&)> arrived);
    void AcceptedDrama();
    void Claimed(const json::object& reply);
    void AfterClaim();
    void ClaimedDrama(const json::object& reply);
    bool ShowNews(int32_t openType, Step then);
    std::vector<Ptr<Base_openFunc>> Opened(int32_t openType) const;
    void ShowNewHeroes(const std::string& awards);
    void SendRefusal();

    Ptr<NpcMissionVO> talk_;
    std::vector<MissionNpcTalk::OldPetVO> heroes_; // the player's heroes before the award was claimed
    int32_t since_ = 0; // when the last request was sent, in seconds of the server's clock
    int32_t guide_ = -1; // the feature of the game whose guide starts after the award; -1 for none
    bool hasClosed_ = false;
};
