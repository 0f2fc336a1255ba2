#pragma once

#include "platform/hold.h"
#include "platform/ui/list.h"
#include "ui/framework/views/uiviewcontroller.h"

class CellItemList;
class HeroModel;
struct Base_career;

/// A cell with a career.
class SelectProfessionCell : public UIDataController<Base_career> {
private:
    void UpdateUI() override;

    Ref<Widget> img_light_select;
    Ref<Image> img_profession;
    Ref<Label> text_profession_name;
};

/// The screen on which a new player chooses the main hero's career. It shows the skills and the equipment with which each career begins.
class SelectProfession : public UIViewController<> {
private:
    void OnBeforeShow() override;
    void OnFrame() override;
    void OnBackKey() override { OnClickClose(); }
    void SetInfoAndStar(int32_t row);
    void toApi();
    void OnClickClose();

    Ref<List> careers;
    Ref<Label> text_pro, text_info;
    Ref<Image> img_pro;
    std::vector<Ref<Widget>> img_Array_star;
    Ref<CellItemList> gift;
    Ref<HeroModel> heroModel;
    Ref<Button> btnClose;
    std::vector<Ptr<Base_career>> shown_;
    Ptr<Base_career> currSelect;
    Hold quiet_; // lowers the music while the screen is open
};
