#pragma once

#include "platform/ui/widgets.h"
#include "ui/framework/views/uiviewcontroller.h"

class CellItemList;
class CommonCell;
struct User_dress;

struct RankingCompetitionTipVo {
    std::string name, sprite; // of the box
    std::string award;
    bool isShowNum = true;
};

/// What a box of a ranking holds: its picture and its contents.
class RankingCompetitionTip : public Box {
public:
    void SetData(const RankingCompetitionTipVo& vo);
    /// Shows and hides the contents.
    void OnClickPreview();
    void OnClickClose();

    std::function<void()> OnClickCloseA;

private:
    Ref<Image> img_icon;
    Ref<Widget> obj_tip_one, obj_tip_two;
    Ref<Label> txtName;
    Ref<CellItemList> list;
};

/// The same over any screen, one at a time.
class TipPreviewLook {
public:
    static void Show(Ptr<RankingCompetitionTipVo> vo, Ref<GameObject> parent, std::function<void()> loadAfter = {});
    static void Hide();
};

struct TipDressInfoVo {
    Ptr<User_dress> ud;
    glm::vec2 pos { 0 }; // on the sheet
};

/// A card about a costume of the player's, placed by the screen that shows it.
class TipDressInfo : public UIDataController<TipDressInfoVo> {
private:
    void UpdateUI() override;

    Ref<CommonCell> cell;
    Ref<Label> txt_name, txt_isEquiped, txt_info;
};
