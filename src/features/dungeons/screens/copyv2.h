#pragma once

#include "features/dungeons/model/openstages.h"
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
    /// The chosen chapter stands out to the right.
    void Slide();

    Ref<Widget> objRect;
    Ref<Backdrop> loadBG;
    Ref<Label> textName, txt_number;
    Ref<Widget> lock;
    Ref<RedNodeController> rnode;
};

/// The stage map: three difficulties, their chapters, and the way through each. It opens on a stage when it gets a Vo_CopySelect.
class CopyV2 : public UIViewController<Vo_CopySelect> {
public:
    void onClickSelectChapter(int32_t row);
    void onClickPass(Ptr<CopySelectChapterVO> stage);
    void OnClickTab(int32_t index);
    /// Returns the chapter that shows.
    Any LeftWith() const override;

private:
    void OnCreate() override;
    void OnBeforeShow() override;
    void OnAfterShow() override;
    void OnDestroy() override;
    void UpdateUI() override;
    void UpdateUINull() override { Open(1, 0); }
    /// Chapter 0 is that of the furthest stage.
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
    Ptr<Vo_CopySelect> opened_; // with what it was opened last
    bool isOpened_ = false, isToJump_ = false;
};
