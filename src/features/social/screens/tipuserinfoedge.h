#pragma once

#include "platform/ui/widgets.h"
#include "ui/framework/views/uiviewcontroller.h"

class HeroModel;
class PlayerRow;
struct User_pet;

/// The card of another player, with buttons for everything that can be done with that player. It is opened with the player's data from
/// "PK.getPlayersData", and requests further details.
class TipUserInfoEdge : public UIViewController<> {
private:
    void OnBeforeShow() override;
    void OnRecordsChanged() override { OnSocial(); }
    void OnDestroy() override;
    void SetData();
    void OnSocial();
    void OnDetails(const json::object& reply);
    void ShowBlack(bool isBlack);

    void OnClickLookInfo();
    void AddLineUp(json::object& known) const;
    void OnClickInfoHide();
    void OnClickSendInfo();
    void OnClickDelectFriend();
    void OnClickHidePlayer();
    void OnClickSendGift();
    bool IsOutOfReach() const;

    Ref<HeroModel> model;
    Ref<PlayerRow> player;
    Ref<Label> txt_guild_name;
    Ref<Widget> obj_main;
    Ref<Button> btn_lookinfo, btn_hideinfo, btn_SendInfo, btn_Friend, btn_HidePlayer, btn_SendGift;

    json::object json, details_;
    std::string uid_;
    Ptr<User_pet> role_; // the other player's main hero
    /// The costume that the player wears, and the number of flowers that the player has received.
    int32_t coat_ = 0, flower = 0;
    bool IsBackFriens = false; // whether this player is blocked
};
