#pragma once

#include "features/missions/model/npcmissionvo.h"
#include "platform/data.h"
#include "platform/ref.h"

#include <functional>
#include <memory>
#include <vector>

struct Base_openFunc;

/// Takes a mission or hands it in at the end of a talk, and leads the player on: through a scene of the story, the awards, the news of
/// what has opened, and then to where the next part is done. It goes on when the talk's window has closed.
class MissionHandOver : public std::enable_shared_from_this<MissionHandOver> {
public:
    explicit MissionHandOver(Ptr<NpcMissionVO> talk)
        : talk_(std::move(talk))
    {
    }

    /// Returns whether the mission is done, so that its award is next.
    bool IsDone() const;
    /// Returns the groups of awards, of which the player gets one.
    std::vector<std::string> Groups() const;
    void Accept();
    /// Collects that group of awards; -1 if there is only one.
    void Claim(int32_t group);
    /// Refuses a side story. If that costs the player something, it asks first.
    void Refuse();

    /// Plays a scene of the story, which each player sees once on a device. `begin` is called only if it plays.
    static void PlayOnce(const std::string& plot, const std::function<void()>& begin, std::function<void()> then);

private:
    using Step = std::function<void()>;

    bool TakesTurn();
    /// Stays open if the same person gives the next mission, unless `isDirect`.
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
    std::vector<MissionNpcTalk::OldPetVO> heroes_; // as they were before the award
    int32_t since_ = 0; // the server's time at the last request
    int32_t guide_ = -1; // the function whose guide begins after the award
    bool hasClosed_ = false;
};
