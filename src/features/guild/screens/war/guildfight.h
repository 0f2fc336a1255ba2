#pragma once

#include "data/guild/warrecords.h"
#include "features/guild/model/war.h"
#include "platform/ui/widgets.h"
#include "ui/framework/views/pace.h"
#include "ui/framework/views/uiviewcontroller.h"

class CellItemList;
class Request;

/// A city on the map of the guild war.
class GuildFightMapCell : public Box {
public:
    void SetData(Ptr<GuildFightMapCell_VO> city);
    const Ptr<GuildFightMapCell_VO>& VO() const { return vo; }
    /// Shows a city on the map. UpdateTime adds what changes each second.
    void updateUI();
    /// Updates what changes each second, such as countdowns.
    void UpdateTime();
    /// Opens the city's window, or shows a notice why that isn't possible.
    void onClick();

private:
    void OnCreate() override;
    void OnPress();
    void OnRelease();
    void ShowHolders();

    Ptr<GuildFightMapCell_VO> vo;
    Ref<Image> imgRoom;
    Ref<Label> txtName, txtInfo, txtInfoMy, txtLock, txtOpenTip;
    Ref<Widget> imgSelect, infoObj, objTipMy, objTipEnemy, objLock, objOpenTip, objFightTip;
};

/// The map of the guild war, with the city that can be attacked now. Invitations into a city's rooms open the map first, which passes them
/// on.
class GuildFight : public UIViewController<>, public GuildFightMap {
public:
    void SetTopRectShowHide(bool isShow) override;
    void SetContentShowHide(bool isShow) override;
    /// Handles an invitation that the player has accepted: opens the window of its city.
    void JumpFunc(const Any& order);
    const std::vector<Ptr<GuildFightMapCell_VO>>& ListGuildCity() const override { return listGuildCity; }

    void onClickRank();
    void OnClickHelp();

private:
    void OnCreate() override;
    void OnStart() override;
    void OnBeforeShow() override;
    void OnAfterShow() override;
    void OnBeforeHide() override;
    void OnDestroy() override;
    void toApi();
    void toApiAgain(); // sends the same request as toApi(), but without a loading curtain, so that the player can continue meanwhile
    void LookAgain();
    void Ask(Request request);
    void timeToApi();
    void UpdateUI();
    void FollowOrder();
    void updateText();
    void setTime();
    void ShowPhase();
    void Status(int32_t phase);

    Ref<Widget> topRect, content;
    Ref<Label> txtTipAward, txtTimeOver;
    Ref<CellItemList> awardListCell;
    std::vector<Ref<GuildFightMapCell>> mapCells;
    std::vector<Ptr<GuildFightMapCell_VO>> listGuildCity;
    Ptr<User_guild_fight_period> period;
    Ptr<Base_guild_fight> baseFightCurr;
    int32_t status = 0; // the phase of the war
    // serverTime: server time of the last repeated request; uptime: seconds until the phase is checked again
    int32_t serverTime = 0, uptime = 3;
    Any order_;
    Pace pace_;
};

/// A button on other screens that opens the map of the guild war. It is visible from the preparation to the end of the war.
class GuildFightBtnEnter : public Box {
public:
    void onClick();

private:
    void OnCreate() override;
    void initData() { setTime(); }
    void setTime();
};
