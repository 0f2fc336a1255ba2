#pragma once

#include "features/guild/model/guildwar.h"
#include "features/rooms/model/basenetconnection.h"
#include "features/rooms/screens/guildwar/guildfightsearch.h"
#include "platform/ui/widgets.h"

class CommonCell;
class GuildFightRoomView;
class RoomHeroHeads;
struct User_pet;

/// The team that gathers in a guild's room for a city. When it is complete, its owner starts the search: everybody leaves for a
/// room in which two guilds meet, and a battle server is called there. If none comes within the time, all return.
///
/// The page is in guildfightmatching.cpp, the way through the rooms in guildfightflow.cpp, the start of the battle in guildfightstart.cpp.
class GuildFightMatching : public M::Network::BaseNetConnection, public GuildFightTeam {
public:
    /// Connects the page with the list of the guild's rooms, which created it and is shown in its place outside of a room.
    void List(Ref<GuildFightRoomView> list) { list_ = std::move(list); }
    void init(Ptr<GuildFightMapCell_VO> city, const std::string& oldname);
    void exit() override;
    void ClickToMatch();
    /// Cancels the search for all.
    void test();
    void SendWorld();
    void OnClickFormation();
    void ChangHeroPet();
    /// "startPiPei" or "backClose"; anything else does nothing.
    void TakeCall(const std::string& tip);
    /// During the search, those count who began it together. Before it, whoever is in the guild's room does.
    bool IsOfTeam(const room::Player& player) const;

    /// What the rooms of both kinds hold.
    static room::Keys CommonKeys(const Base_guild_fight& city);
    /// A room in which a guild's team gathers.
    static room::Plan GuildRoom(const Base_guild_fight& city, const std::string& scene, const room::Lobby& lobby);

    room::Lobby typedLobby() const override;
    void SetRoomnetPlayerInfo() override { } // the list of rooms has set it

    int32_t timeOver = 60; // seconds for which an opponent is looked for

private:
    enum class Phase : uint8_t {
        Gathering, // in the guild's room
        Searching, // between the rooms, or in one for the fight
        Starting, // the battle server has called both teams
        Returning, // on the way back into the guild's room
        Leaving, // on the way out of it for good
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
    void OnMasterSwitched(const Ptr<room::Player>&) override { playernum = 0; } // the page is drawn anew for the new leader

    Ref<RoomView> PageView() override;

    void UpdataMatchPanel();
    void HandOver();
    bool IsLast() const;
    /// Closes the city's window, which is no place to come back to.
    static void CloseCity();
    void Go(Phase phase, Routine way);
    Routine SetOut();
    Routine Search(Leaving how);
    Routine Reach(room::Lobby lobby);
    Routine StayInRoom();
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

    // The guild's own screens bring the places of the team, of which the first is the owner's, and the list of whom to call.
    Ref<Widget> places, calls;
    std::vector<Ref<Widget>> MatchPlayerList;
    Ref<GuildFightCalls> callFriend;
    Ref<Widget> ppz; // shown above all screens while an opponent is looked for
    Ref<Label> TxtGuildCityName, txtCitySorce, ppztime;
    Ref<Button> _BtnMatch, btnTellAll;
    Ref<CommonCell> formationCell;
    Ref<RoomHeroHeads> listFroamt;

    Ref<GuildFightRoomView> list_;
    Ptr<GuildFightMapCell_VO> vo;
    Ptr<User_pet> mainRole;
    std::string oldName, Changetime; // the guild's room
    Phase phase_ = Phase::Gathering;
    std::unique_ptr<GuildFightSearch> search_; // null in the guild's room
    bool opensRoom_ = false; // as the last one was somebody else's, or no battle came of it
    double restsUntil_ = 0; // the player follows no other leader before
    size_t playernum = 0;
    int32_t timeCurr = 0, sendWordTime = 0;
};
