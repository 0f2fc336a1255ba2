#pragma once

#include "platform/ui/widgets.h"
#include "ui/framework/views/uiviewcontroller.h"

class CellItemList;
class CommonCell;
struct User_dress;

struct RankingCompetitionTipVo {
    std::string name, sprite; // the name and the picture of the box
    std::string award;
    bool isShowNum = true;
};

/// Shows an award box of a ranking: its picture and its contents.
class RankingCompetitionTip : public Box {
public:
    void SetData(const RankingCompetitionTipVo& vo);
    /// Shows the contents, or hides them again.
    void OnClickPreview();
    void OnClickClose();

    std::function<void()> OnClickCloseA;

private:
    Ref<Image> img_icon;
    /// The box and its contents.
    Ref<Widget> obj_tip_one, obj_tip_two;
    Ref<Label> txtName;
    Ref<CellItemList> list;
};

/// Shows such a box in front of any screen. Only one can be open.
class TipPreviewLook {
public:
    static void Show(Ptr<RankingCompetitionTipVo> vo, Ref<GameObject> parent, std::function<void()> loadAfter = {});
    static void Hide();
};

struct TipDressInfoVo {
    Ptr<User_dress> ud;
    glm::vec2 pos { 0 }; // the position in the coordinates of the sheet
};

/// A card with the details of one of the player's costumes. The screen that shows it determines its position.
class TipDressInfo : public UIDataController<TipDressInfoVo> {
private:
    void UpdateUI() override;

    Ref<CommonCell> cell;
    Ref<Label> txt_name, txt_isEquiped, txt_info;
};
