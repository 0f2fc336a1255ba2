#pragma once

#include "data/dungeons/openstages.h"
#include "features/dungeons/screens/copychaptermap.h"
#include "ui/framework/views/uiviewcontroller.h"

class RedNodeController;
struct User;
class SliderBoxsController;
class TabController;

/// A chapter of the list.
class SelectChapterCell : public Cell {
public:
    void Show(const Any& given) override;

private:
    /// Moves the chapter to the right if it is the chosen one, and back otherwise.
    void Slide();

    Ref<Widget> objRect;
    Ref<Backdrop> loadBG;
    Ref<Label> textName, txt_number;
    Ref<Widget> lock;
    Ref<RedNodeController> rnode;
};

/// The stage map, with three difficulties, their chapters, and a map of each chapter. With a Vo_CopySelect as its argument, it opens with
/// that stage.
class CopyV2 : public UIViewController<Vo_CopySelect> {
public:
    /// Called when a chapter in the list is touched. If it is locked, a notice tells why, and the shown chapter stays selected.
    void onClickSelectChapter(int32_t row);
    void onClickPass(Ptr<CopySelectChapterVO> stage);
    void OnClickTab(int32_t index);
    /// Returns the argument with which the screen shows the same chapter again.
    Any LeftWith() const override;

private:
    void OnCreate() override;
    void OnBeforeShow() override;
    void OnAfterShow() override;
    void OnDestroy() override;
    void UpdateUI() override;
    void UpdateUINull() override { Open(1, 0); }
    /// Shows a chapter. `type` is its difficulty. If `chapter` is 0, the chapter with the player's furthest stage is shown.
    void Open(int32_t type, int32_t chapter);
    void UpdateMap();
    void OnUser(Ptr<User>);
    void ShowBoxes();
    void OnClickBox(int32_t index);
    void GotoJump();

    Ref<TabController> tabCtrl;
    Ref<List> chapterView;
    Ref<CopyChapterMap> currMapObj;
    Ref<Label> txtStars;
    Ref<Widget> boxBar;
    Ref<SliderBoxsController> boxes;
    std::vector<Ptr<CopySelectChapterVO>> chapters_;
    int32_t copyType = 1, chapter = 1;
    bool isToJump_ = false;
};
