#pragma once

#include "platform/hold.h"
#include "platform/ui/list.h"
#include "ui/framework/views/uiviewcontroller.h"

class CellItemList;
class HeroModel;
struct Base_career;

/// A career to choose.
class SelectProfessionCell : public UIDataController<Base_career> {
private:
    void UpdateUI() override;

    Ref<Widget> img_light_select;
    Ref<Image> img_profession;
    Ref<Label> text_profession_name;
};

/// A new player chooses the main role's career, and sees what it begins with.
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
    Hold quiet_; // the music is lower meanwhile
};
