#pragma once

#include "features/guild/model/war.h"
#include "platform/ui/widgets.h"
#include "ui/framework/views/uiviewcontroller.h"

class FormationPVPCard;
class GuildFightMatching;
class GuildFightRoomView;
class PleyerIconCellV2;
struct User_guild_fight_room;

/// A row of the list of rooms.
struct GuildFightRoomRow {
    Ptr<User_guild_fight_room> room;
    Ptr<GuildFightMapCell_VO> city;
    Ref<GuildFightRoomView> view; // the list
};

/// A room in the list of a city.
class GuildFightRoomCellV2 : public UIDataController<GuildFightRoomRow> {
private:
    void UpdateUI() override;
    void Join();

    std::vector<Ref<PleyerIconCellV2>> _PleyerIconCell;
    Ref<Label> txtNum, txtNames;
    Ref<Button> JoinBtn;
};

/// A member of a team that waits for its fight.
class GuildFightPlayerIcon : public Box {
public:
    /// `player` contains: portrait, level, hero id, user id, name, power, hero pid, grow, upgrade.
    void setData(const std::vector<std::string>& player, bool isMaster);
    void setNull();

    int32_t uid = 0, heroid = 0;

private:
    void OnClickPlayer();
    void SendAway();

    Ref<FormationPVPCard> card;
    Ref<Widget> btncClick;
};

/// The window of a city, with its points, the leading guild, and the list of rooms. The list and the waiting team connect to the
/// room server.
class GuildFightPanelRoom : public UIViewController<GuildFightMapCell_VO> {
public:
    void onClickLeft() { Page(-1); }
    void onClickRight() { Page(1); }
    /// Closes the window. A player who is in a room leaves it.
    void onClickBackRoom();

private:
    void OnCreate() override;
    void OnBeforeShow() override;
    void OnBeforeHide() override { ShowMap(true); }
    void OnDestroy() override { ShowMap(true); }
    void OnFrame() override;
    void UpdateUI() override;
    void ShowPoints();
    static void ShowMap(bool isShown);
    void Page(int32_t step);

    std::vector<Ptr<GuildFightMapCell_VO>> listCityVo;
    int32_t currIndex = 0;
    Ref<Image> imgCity;
    Ref<Label> txtName, txtInfo1, txtInfo2, txtPVP, txtPoint;
    Ref<Widget> rooms;
    std::vector<Ref<Widget>> arrows; // the buttons that switch to other cities
    Ref<GuildFightRoomView> roomView;
    Ref<GuildFightMatching> pipei; // the player's team, which waits for opponents
};
