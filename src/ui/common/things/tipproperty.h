#pragma once

#include "data/base/property.h"
#include "platform/ui/widgets.h"
#include "ui/framework/views/uiviewcontroller.h"

struct Base_gem;
struct User_gem;

struct TipPropertyVo {
    Property propData;
    bool animationPlay = false; // the values jump into sight
    std::vector<PropertyField> propertyfield { PropertyField::Hp, PropertyField::PAtk, PropertyField::PDef, PropertyField::MAtk };
};

/// Attributes by name and value. It slides out of the way at once unless the screen says isPlay="false", and up again
/// when the screen wants it.
class TipProperty : public UIDataController<TipPropertyVo> {
public:
    /// The lowest and the highest place, upwards from where the layout puts it.
    void SetTarget(glm::vec2 lowestAndHighest) { target = lowestAndHighest; }
    /// 1 up, -1 down, 0 stays.
    void setDirection(int32_t value) { direction = value; }
    /// Its attributes, or a word that there are none.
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

/// What came of one composition of gems.
struct EquipStoneComposeAnimationVo {
    int32_t result = 0; // 1 success, 0 failure
    Ptr<Base_gem> GetGem;
    std::string award; // given back after a failure
    bool isEquipGem = false, isPetGem = false;
};

class TipStoneComposeGetController : public Box {
public:
    void SetData(const EquipStoneComposeAnimationVo& outcome);
    void OnClickBtnClose() { Shown(false); }

private:
    Ref<Widget> obj_succeed, obj_fail;
    Ref<Image> img_get;
    Ref<Label> txt_succeed, txt_fail;
};

/// Asks before gems are used up.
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
