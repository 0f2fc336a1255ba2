#pragma once

#include "platform/ui/widgets.h"

struct User_guild_fight_room;

/// A seat in a room: a member's portrait and level, or a free seat. The room's screen handles clicks on it.
class PleyerIconCell : public Box {
public:
    /// Shows a member, given as a list: head picture, level, hero, uid and name. If `isMaster` is true, there is a button for removing the
    /// member.
    void setData(const std::vector<std::string>& member, bool isMaster);
    /// Shows a free seat.
    void setNull();

    const std::string& getLv() const { return txtLV->text; }
    glm::vec2 getPos() const { return OnScreen().Middle(); }

    int32_t uid = 0, heroid = 0;
    std::string playername;
    Ref<Button> btnCloss;

private:
    Ref<Image> _Icon;
    Ref<Label> txtLV;
};

/// The same as PleyerIconCell, for rooms of the guild war.
class PleyerIconCellV2 : public Box {
public:
    /// Shows the member on a seat of a guild war room, or a free seat.
    void SetData(const Ptr<User_guild_fight_room>& room, size_t seat);
    void SetNull();

private:
    Ref<Image> _Icon;
    Ref<Label> txtLV;
};

/// A panel beside a member of a room. It says who that is, and has buttons for actions such as adding a friend.
class PlayerInfoPanel : public Box {
public:
    /// Opens the panel for a member of the room, beside that member's seat. If it is already open for this player, closes it.
    void SetInfo(
        const std::string& lv, const std::string& playername, int32_t uid, const std::string& playericon, const Ref<Widget>& beside);
    void Closs() { Shown(false); }

private:
    void OnClickAddFriend();
    void OnClickSendFlower();

    Ref<Label> PlayerName;
    Ref<Image> PlayerIcon;
    Ref<Button> BtnAddFriend;
    std::string TargetUid;
};
