#pragma once

#include "data/ports/port.h"
#include "data/base/record.h"
#include "data/base/recordlist.h"

struct User_teamboss;

/// An invitation into another player's room.
struct TeamBossInvite_VO : Record<TeamBossInvite_VO> {
    int32_t uid = 0;
    std::string type; // of the boss
    std::string name; // who invites
    int32_t invite_uid = 0;
    std::string room_id;
};

/// The fights against bosses in teams.
class TeamBossPort : public Port {
public:
    /// Whether one more fight can be had.
    enum class Buy : int32_t { NotNeeded, Possible, UsedUp, NotForThisVip };

    void Load(const json::value& value);

    /// Null before the first fight against that boss.
    Ptr<User_teamboss> GetTeramBossByBaseID(int32_t cid) const;
    /// With `isTip` the player is told why there is no buying.
    Buy GetBuyStatus(bool isTip, int32_t cid) const;
    /// Asks whether to buy a fight against that boss.
    void OnClickBuyTimes(int32_t tid, std::function<void()> bought);

    void InviteGuildFight(const json::object& push);
    /// Asks whether to follow the invitation. It waits while there is no main screen.
    void tipTeamBossFight(std::function<void()> declined = {});
    /// Called once a second in town: asks about an invitation that came during a battle or the guild war.
    void AskPending();

    // A room and the boss fought there, as one word that players send each other.
    static std::string GenRoomMessage(std::string_view roomid, std::string_view roomtype);
    static std::pair<std::string, std::string> GetRoomMessage(std::string_view word);

    Signal<> onValueChanged;
    RecordList<User_teamboss> listTeamboss;
    Ptr<TeamBossInvite_VO> dictTeamboss; // the invitation that waits

private:
    double invitedAt_ = 0;
};
