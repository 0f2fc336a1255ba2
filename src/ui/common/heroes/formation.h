#pragma once

#include "data/heroes/port.h"
#include "ui/common/heroes/heropetcard.h"
#include "ui/framework/cells/commoncell.h"
#include "ui/framework/views/uiviewcontroller.h"

/// One place in a line-up of heroes. Higher levels of the player unlock more places.
class FormationPosCell : public Box {
public:
    /// Shows a hero, or an empty place if it is null.
    void SetData(Ptr<User_pet> hero);
    const Ptr<User_pet>& Data() const { return data; }
    bool isOpen() const { return isOpen_; }

    int32_t index = 1; // the number of the place, from 1; place 4 is for the lieutenant, who only assists
    Signal<int32_t> clickCB;

private:
    bool TakesPress() const override { return true; }
    void OnClick(const Touch&) override;

    Ref<CommonCell> cellIcon;
    Ref<Label> txtOpenTip;
    Ref<Widget> lockObj;
    Ptr<User_pet> data;
    bool isOpen_ = true;
};

/// The heroes who fight in one mode of play, and their total power. A click opens the screen where the player changes them:
/// `<FormationIcons id="team" type="4"/>`.
class FormationIcons : public Row {
public:
    void UpdateUI();
    void OnClickFormation();

    FormationType type = FormationType::NORMAL;
    std::function<bool()> actionClick; // called for a click; returns whether the screen may open
    std::function<void()> actionClose; // called when that screen has closed

private:
    void OnCreate() override;

    std::vector<Ref<FormationPosCell>> posCell;
    Ref<Label> txtFight;
};

/// The hero for a mode of play in which only one fights.
class Formation1V1HeadCell : public Box {
public:
    void UpdateUI();

    FormationType formationType = FormationType::NORMAL;
    Signal<> evtClick; // emitted for a click, which then doesn't open the line-up

private:
    void OnCreate() override;
    bool TakesPress() const override { return true; }
    void OnClick(const Touch&) override;

    Ref<CommonCell> cell;
    Ref<class StarImageV2> stars;
};

/// A hint that advises the player to place more heroes, or better ones.
class FormationTip : public Label {
public:
    void UpdateUI();

    FormationType formationType = FormationType::NORMAL;
    bool isChectQuilty = true;

private:
    void OnCreate() override;
};

/// The data of a card for a player in a room. It is null while the place is free.
struct FormationPVPCard_VO {
    int32_t fight = 0, lv = 0, pid = 0, grow = 0, upgrade = 0;
    std::string userName;
    bool showClose = true;
};

class FormationPVPCard : public UIDataController<FormationPVPCard_VO> {
public:
    Signal<> close;

private:
    void UpdateUI() override;
    void UpdateUINull() override;
    void OnClickClose() { close(); }

    Ref<HeroPetCard> card;
    Ref<Widget> obj_Wait, closeBtn;
    Ref<Label> txtUserName;
};
