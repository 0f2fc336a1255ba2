#pragma once

#include "data/fights/property.h"
#include "platform/ui/widgets.h"
#include "ui/framework/views/uiviewcontroller.h"

struct Base_gem;
struct User_gem;

struct TipPropertyVo {
    Property propData;
    bool animationPlay = false; // whether the values appear with an animation
    std::vector<PropertyField> propertyfield { PropertyField::Hp, PropertyField::PAtk, PropertyField::PDef, PropertyField::MAtk };
};

/// A panel that lists attributes with their values. It slides down out of view at once, unless its template has isPlay="false". The screen
/// lets it slide up again with setDirection.
class TipProperty : public UIDataController<TipPropertyVo> {
public:
    /// Sets the lowest and the highest position, as distances upwards from its place in the layout.
    void SetTarget(glm::vec2 lowestAndHighest) { target = lowestAndHighest; }
    /// Starts sliding up (1) or down (-1), or stops (0).
    void setDirection(int32_t value) { direction = value; }
    /// Shows the attributes, or a text that says that there are none.
    void SetVisible(bool isVisible);

private:
    void UpdateUI() override;
    void OnFrame() override;

    bool isPlay = true;
    glm::vec2 target { -255, 0 };
    int32_t direction = -1;
    Ref<Column> rows;
    Ref<Widget> mainNon;
};

/// The result of composing gems.
struct EquipStoneComposeAnimationVo {
    int32_t result = 0; // 1 success, 0 failure
    Ptr<Base_gem> GetGem;
    std::string award; // what the player gets back after a failure
    bool isEquipGem = false, isPetGem = false;
};

/// A panel that shows how composing gems has ended.
class TipStoneComposeGetController : public Box {
public:
    /// Shows the result of composing: the gem that was made or, after a failure, the dust that the player gets back.
    void SetData(const EquipStoneComposeAnimationVo& outcome);
    void OnClickBtnClose() { Shown(false); }

private:
    Ref<Widget> obj_succeed, obj_fail;
    Ref<Image> img_get;
    Ref<Label> txt_succeed, txt_fail;
};

/// The data of a window that asks for confirmation before gems are used up.
struct TipStoneConfirmVo {
    std::vector<Ptr<User_gem>> gemData;
    std::function<void()> OnConfirm;
};

class TipStoneConfirmController : public UIViewController<TipStoneConfirmVo> {
public:
    void OnClickConfirm();
    void OnClickClose();

private:
    void UpdateUI() override;

    Ref<List> tableView;
};
