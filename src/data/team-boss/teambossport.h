#pragma once

#include "data/base/port.h"
#include "data/base/record.h"
#include "data/base/recordlist.h"

struct User_teamboss;

/// An invitation to join another player's room.
struct TeamBossInvite_VO : Record<TeamBossInvite_VO> {
    int32_t uid = 0;
    std::string type; // the difficulty of the boss
    std::string name; // the name of the player who sends the invitation
    int32_t invite_uid = 0; // the player who is invited
    std::string room_id;
};

/// The player's fights against team bosses, and invitations to them.
class TeamBossPort : public Port {
public:
    /// Whether the player can buy one more fight. NotNeeded: there are fights left. NotForThisVip: the player's VIP level doesn't allow any
    /// purchase.
    enum class Buy : int32_t { NotNeeded, Possible, UsedUp, NotForThisVip };

    void Load(const json::value& value);

    /// Returns the player's record of fights against that boss, or null before the first one.
    Ptr<User_teamboss> GetTeramBossByBaseID(int32_t cid) const;
    /// Returns whether the player can buy a fight against that boss. With `isTip`, shows the reason if not.
    Buy GetBuyStatus(bool isTip, int32_t cid) const;
    /// Asks the player whether to buy a fight against that boss. `bought` is called after the purchase.
    void OnClickBuyTimes(int32_t tid, std::function<void()> bought);

    /// Stores an invitation to fight a team boss, and asks the player about it if possible.
    void InviteGuildFight(const json::object& push);
    /// Asks the player whether to accept the invitation that was received last. While there is no main screen, keeps the invitation and
    /// calls `declined`.
    void tipTeamBossFight(std::function<void()> declined = {});
    /// Called once a second in town. Shows an invitation that was received during a battle or the guild war.
    void AskPending();

    // GenRoomMessage joins a room's name and its boss into one text for an invitation in the chat. GetRoomMessage splits such a text again.
    static std::string GenRoomMessage(std::string_view roomid, std::string_view roomtype);
    static std::pair<std::string, std::string> GetRoomMessage(std::string_view word);

    Signal<> onValueChanged;
    RecordList<User_teamboss> listTeamboss;
    Ptr<TeamBossInvite_VO> dictTeamboss; // the invitation that hasn't been shown yet, or null

private:
    double invitedAt_ = 0;
};
