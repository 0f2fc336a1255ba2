#pragma once

#include "platform/ui/widgets.h"
#include "platform/any.h"

struct Base_openFunc;

// What stands on the main screen and keeps itself up to date.

/// A button for a function of the game: it takes its name from the table unless it has a text, locks itself until the function opens, and
/// opens its screen. `<BtnFuncCell look="menu" btnType="801" view="HeroPet" icon="func/hero"/>`
class BtnFuncCell : public Button {
public:
    /// Shows another function, by its rule or by its type.
    void setIco(const Base_openFunc& rule);
    void setIco(int32_t btnCellType);
    /// Slides by so much.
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

/// The main mission, and how far it is.
class MainMissionBtn : public Component {
private:
    void OnCreate() override;
    void OnStart() override { Refresh(); }
    void OnEnable() override { Refresh(); }
    void Refresh();

    Ref<Widget> boxMission, imgTan, imgWen;
    Ref<Label> txtMission, txtMissionInfo;
};

/// The light behind the main mission: one to be taken, one to do, one whose award waits.
class MainMiddleBtn : public Component {
private:
    void OnCreate() override;
    void OnStart() override { Refresh(); }
    void OnEnable() override { Refresh(); }
    void Refresh();

    std::vector<Ref<Widget>> particles; // in that order
};

/// Puts the main hero's face, with what it wears on its head, on a button.
class MainHeroIcon : public Component {
private:
    void OnCreate() override;
    void Refresh();
};

/// Shown while the player stands near somebody to talk to.
class MainMenuNpcTalkBtn : public Component {
public:
    /// The town tells who is near; a click gives it back to `talk`.
    static void setNpcTalkBtn(bool isShow, Any npc, std::function<void(Any npc)> talk);
    static void EnabledReset();
    /// As a click on it, if it shows.
    static void Talk();

private:
    void OnCreate() override;
    void onClickNpcTalk();

    bool currStatus = false;
    Any npc_;
    std::function<void(Any)> talk_;
};

/// Places on the main screen that awards fly to, by name.
class MainPoints {
public:
    /// The middle of the first shown element whose name contains the text, or (0, 0).
    static glm::vec2 getPoint(std::string_view name);
    static glm::vec2 getPoint(const Base_openFunc& rule);
    static glm::vec2 changPoint(const Widget& target);
};

/// An activity's button: there while a plan of its type runs.
class MainActivityBtn : public Component {
public:
    void UpdateUI();

    int32_t typeID = 0;
    bool hasOpenFunc = true;
    int32_t type = 0; // the function that must be open

private:
    void OnStart() override;
};

/// A panel of buttons that opens over the main screen. A click beside it closes it, and with nothing to show it stays away.
class MainMenuList : public Component {
private:
    void OnEnable() override;
    void OnAfterFrame() override;
    void onClick() { object->Active(false); }

    Ref<Widget> ContParent, btnYueCard;
};

/// Folds two groups of buttons away and back. Each player finds them as they were.
class MainBtnAnimCtrl : public Component {
public:
    static Ref<MainBtnAnimCtrl> instance();
    /// At once, for a guide that points to one of the buttons.
    void ShowDirect();

    float time = 0.25f;

private:
    void OnStart() override;
    void onClickMain();
    void Pose(float open);
    void Arrived();

    Ref<Widget> mainBtn, btnDown, btnRight;
    int32_t show = 1;
    bool isCandClick = true;
};

/// Names the next function that will open, and how.
class MainFuncTrailer : public Component {
public:
    /// What opens with the next level, or with the missions of that level.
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
