#pragma once

#include "data/records/guildfight.h"
#include "features/guild/model/guildwar.h"
#include "platform/ui/widgets.h"
#include "ui/framework/views/pace.h"
#include "ui/framework/views/uiviewcontroller.h"

class CellItemList;
class Request;

/// One city on the map.
class GuildFightMapCell : public Box {
public:
    void SetData(Ptr<GuildFightMapCell_VO> city);
    const Ptr<GuildFightMapCell_VO>& VO() const { return vo; }
    void updateUI();
    /// What changes by the second.
    void UpdateTime();
    /// Opens the city's window, or says why not.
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

/// The map of the guild war, with the city that is fought for. Invitations into its rooms come through here.
class GuildFight : public UIViewController<>, public GuildFightMap {
public:
    void SetTopRectShowHide(bool isShow) override;
    void SetContentShowHide(bool isShow) override { content->Shown(isShow); }
    void JumpFunc(const Any& order) override;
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
    void toApiAgain(); // while the player does something else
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
    int32_t serverTime = 0, uptime = 3; // when it last asked the server, and the seconds until it checks the phase again
    Any order_;
    Pace pace_;
};

/// The way to the war, on screens that carry it. It shows from the preparation to the end of the fight.
class GuildFightBtnEnter : public Box {
public:
    void onClick();

private:
    void OnCreate() override;
    void initData() { setTime(); }
    void setTime();

    Ref<Widget> txtObj;
    Ref<Label> txtTime;
};
