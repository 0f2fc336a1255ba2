#pragma once

#include "battle/net/basenetconnection.h"
#include "features/guild/model/war.h"
#include "features/guild/screens/war/guildfightsearch.h"
#include "platform/ui/widgets.h"

class CommonCell;
class GuildFightCallFriend;
class GuildFightPlayerIcon;
class GuildFightRoomView;
class RoomHeroHeads;
struct User_pet;

/// The page of a team that gathers in a guild's room to fight for a city. When the team is complete, its owner starts the search: all
/// members go to a room in which two guilds meet, and a battle server is requested there. If no opponent comes in time, all return.
///
/// The page itself is in guildfightmatching.cpp, the way through the rooms in guildfightflow.cpp, and the start of the battle in
/// guildfightstart.cpp.
class GuildFightMatching : public M::Network::BaseNetConnection {
public:
    /// Sets the list of the guild's rooms, which has created this page. It is shown instead of this page while the player isn't in a room.
    void List(Ref<GuildFightRoomView> list) { list_ = std::move(list); }
    /// Prepares the team's page for a city of the guild war. `oldname` is the name of the room in which the team gathers.
    void init(Ptr<GuildFightMapCell_VO> city, const std::string& oldname);
    void exit();
    /// Starts the search for opponents for the whole team. Only the team's owner can do that.
    void ClickToMatch();
    /// Cancels the search for the whole team. Called by the button "Stop".
    void test();
    /// Invites others to the team. The button is then disabled for a minute.
    void SendWorld();
    /// Opens the screen on which the player chooses the hero for the guild war.
    void OnClickFormation();
    /// Takes the first hero of the line-up into the fight, and shows this hero to the other members.
    void ChangHeroPet();
    /// Starts the search if `tip` is "startPiPei", and ends it if it is "backClose". Other values are ignored.
    void TakeCall(const std::string& tip);
    /// Returns whether the player belongs to the own team. During a search, the team consists of those who began it together; before, of
    /// everybody in the guild's room.
    bool IsOfTeam(const room::Player& player) const;

    /// Returns the keys that both kinds of room have: the guild's room, and the one in which two guilds meet.
    static room::Keys CommonKeys(const Base_guild_fight& city);
    /// Returns the options and keys for a room in which a guild's team gathers.
    static room::Plan GuildRoom(const Base_guild_fight& city, const std::string& scene, const room::Lobby& lobby);

    room::Lobby typedLobby() const override;
    void SetRoomnetPlayerInfo() override { } // GuildFightRoomView has set the player's keys already

    int32_t timeOver = 60; // seconds that a search lasts

private:
    enum class Phase : uint8_t {
        Gathering, // in the guild's room
        Searching, // between rooms, or in one in which two guilds meet
        Starting, // the battle server has called both teams
        Returning, // on the way back into the guild's room
        Leaving, // leaving the guild's room for good
    };

    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnDestroy() override;
    void OnAfterFrame() override;
    void OnServerReached() override;
    void OnRoomJoined() override;
    void OnRoomLeft() override;
    void OnDisconnected(const std::string& why) override;
    bool IsAwaited() const override { return phase_ == Phase::Starting && way_.Running(); }
    void OnPlayerEntered(const Ptr<room::Player>& player) override;
    void OnPlayerLeft(const Ptr<room::Player>& player) override;
    void OnMasterSwitched(const Ptr<room::Player>&) override { playernum = 0; } // redraws the page, as only the master sees some buttons

    Ref<RoomView> PageView() override;

    void UpdataMatchPanel();
    void HandOver();
    bool IsLast() const;
    /// Closes the city's window and removes it from the history, so that "back" doesn't open it again.
    static void CloseCity();
    void Go(Phase phase, Routine way);
    Routine SetOut();
    Routine Search(Leaving how);
    Routine Reach(room::Lobby lobby);
    Routine StayInRoom(Ptr<bool> wasWithTeam);
    void SearchOn();
    void GoHome();
    Routine ComeHome();
    bool IsInFightRoom() const;
    void SendStrangerAway(const Ptr<room::Player>& player);
    void SendIdlersAway();
    void StarDownTime();
    void StopDownTime();
    void RepeatingTime();
    void DelayClose() { TakeCall("backClose"); }
    void TallAllTime();
    void BattleStartD();
    Routine ProcessStartBattle();
    json::object BattleData() const;
    room::Lobby GuildLobby() const;
    void SetFormationIcon();

    Ref<Widget> places, calls; // the parents of the following widgets
    std::vector<Ref<GuildFightPlayerIcon>> MatchPlayerList; // the places of the team's members, of which the first is the owner's
    Ref<GuildFightCallFriend> callFriend; // the members whom the player can invite
    Ref<Widget> ppz; // shown above all screens while an opponent is looked for
    Ref<Label> TxtGuildCityName, txtCitySorce, ppztime;
    Ref<Button> _BtnMatch, btnTellAll;
    Ref<CommonCell> formationCell;
    Ref<RoomHeroHeads> listFroamt;

    Ref<GuildFightRoomView> list_;
    Ptr<GuildFightMapCell_VO> vo;
    Ptr<User_pet> mainRole;
    std::string oldName, Changetime; // the name of the guild's room, and the time stamp of the members shown on the page
    Phase phase_ = Phase::Gathering;
    std::unique_ptr<GuildFightSearch> search_; // null in the guild's room
    bool opensRoom_ = false; // the next search opens a room at once, as the last room was another guild's, or no battle came of it
    double restsUntil_ = 0; // time until which the player doesn't follow another leader into a search
    size_t playernum = 0;
    int32_t timeCurr = 0, sendWordTime = 0;
};
