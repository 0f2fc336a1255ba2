#pragma once

#include "platform/ui/widgets.h"
#include "platform/any.h"

struct Base_openFunc;

// Elements of the main screen that update themselves.

/// A button for a feature of the game. It takes its name from the table unless it has a text, is locked until the feature is unlocked, and
/// opens its screen: `<BtnFuncCell look="menu" btnType="801" view="HeroPet" icon="func/hero"/>`
class BtnFuncCell : public Button {
public:
    /// Changes the feature, given by its row or its number.
    void setIco(const Base_openFunc& rule);
    /// If the table has no row for this number whose `tip` is 1, the name and the picture stay.
    void setIco(int32_t btnCellType);
    /// Moves the button by an offset with an animation.
    void moveTo(float x, float y, float time, float delay, std::function<void()> arrived = {});

    int32_t btnType = 371;
    std::string view;

protected:
    void OnClick(const Touch&) override;

private:
    void OnStart() override;
};

/// The state of the first mission of the main story.
enum class MainMissionState : int32_t { None, LevelTooLow, NotTaken, Doing, Done, Other };
MainMissionState MainMissionStatus();

/// Shows the main mission and its progress.
class MainMissionBtn : public Component {
private:
    void OnCreate() override;
    void OnStart() override { Refresh(); }
    void OnEnable() override { Refresh(); }
    void Refresh();

    Ref<Widget> boxMission, imgTan, imgWen; // a tick for a finished mission, and another mark otherwise
    Ref<Label> txt;
};

/// The light behind the main mission, which differs for a mission that can be accepted, one in progress, and one whose award can
/// be collected.
class MainMiddleBtn : public Component {
private:
    void OnCreate() override;
    void OnStart() override { Refresh(); }
    void OnEnable() override { Refresh(); }
    void Refresh();

    std::vector<Ref<Widget>> particles; // one for each state of the mission
};

/// Shows the portrait of the main hero, with its headgear, on a button.
class MainHeroIcon : public Component {
private:
    void OnCreate() override;
    void Refresh();
};

/// A button that is visible while the player stands near a character to talk to.
class MainMenuNpcTalkBtn : public Component {
public:
    /// Shows or hides the button. A click passes `npc` to `talk`.
    static void setNpcTalkBtn(bool isShow, Any npc, std::function<void(Any npc)> talk);
    /// Shows or hides the button as setNpcTalkBtn has demanded last.
    static void EnabledReset();
    /// Does the same as a click, if the button is visible.
    static void Talk();

private:
    void OnCreate() override;
    void onClickNpcTalk();

    bool currStatus = false;
    Any npc_;
    std::function<void(Any)> talk_;
};

/// Positions on the main screen to which awards fly, by name.
class MainPoints {
public:
    /// Returns the centre of the first visible element whose name contains the text, or (0, 0).
    static glm::vec2 getPoint(std::string_view name);
    static glm::vec2 getPoint(const Base_openFunc& rule);
    /// Returns the centre of an element on the screen.
    static glm::vec2 changPoint(const Widget& target);
};

/// The button of an activity. It is visible while an activity of its type runs.
class MainActivityBtn : public Component {
public:
    void UpdateUI();

    int32_t typeID = 0;
    bool hasOpenFunc = true;
    int32_t type = 0; // the number of the feature that must be unlocked

private:
    void OnStart() override;
};

/// A panel of buttons that opens over the main screen. A click beside it closes it. It doesn't open if all its buttons are
/// hidden.
class MainMenuList : public Component {
private:
    void OnEnable() override;
    void OnAfterFrame() override;
    void onClick() { object->Active(false); }
    /// Opens the first running activity of that type.
    void OnClickPlan(int32_t type);

    Ref<Widget> ContParent, btnYueCard;
};

/// Collapses and expands two groups of buttons. The state is saved for each player.
class MainBtnAnimCtrl : public Component {
public:
    static Ref<MainBtnAnimCtrl> instance();
    /// Expands the buttons without animation, for a guide that points to one of them.
    void ShowDirect();

    float time = 0.25f;

private:
    void OnStart() override;
    void onClickMain();
    void Pose(float open);
    void Arrived();

    Ref<Widget> mainBtn, btnDown, btnRight;
    int32_t show = 1; // 1 if the menu is open, otherwise 0
    bool isCandClick = true; // false while the menu opens or closes
};

/// Shows the next feature that will be unlocked, and its condition.
class MainFuncTrailer : public Component {
public:
    /// Returns the features that are unlocked with the next level, or with the missions of that level.
    static std::vector<Ptr<Base_openFunc>> OpenListNextLv();

private:
    void OnStart() override;
    void updateUI();
    void OnChangeLv();
    void onClick();

    Ref<Label> txt_name;
    int32_t ulv = 0, vipLV = 0;
    std::vector<Ptr<Base_openFunc>> listBaseAll;
};
