#pragma once

#include "data/base/fwdrows.h"
#include "features/activities/screens/panels.h"
#include "platform/ui/widgets.h"
#include "ui/common/widgets/clickguard.h"

class CommonCell;
class HeroModel;

/// A piece that covers a part of the picture until the player has reached its goal and claimed its award.
class PuzzlePiece : public Box {
public:
    /// `status` is 1 if the prize can be claimed, and 2 if it has been claimed, which makes the piece invisible.
    void Show(int32_t status, const Ptr<Base_puzzle>& row, int32_t count);

private:
    Ref<Label> txtInfo, txtCount;
    Ref<Widget> anim;
};

/// The puzzle activity: a picture of a hero, covered by pieces. Whoever uncovers it completely gets the hero.
class ActivityPanelPicture : public ActivityPanel {
private:
    void OnCreate() override;
    void OnStart() override;
    void updataUI();
    void ShowHero();
    int32_t CountOf(int32_t index) const;
    void OnClickItem(int32_t index);
    void OnClickCall();

    Ref<Label> txt_title, txtAwardName;
    Ref<HeroModel> model;
    Ref<CommonCell> cell;
    Ref<Button> btnCall;
    Ref<Grid> grid;
    std::vector<Ref<PuzzlePiece>> btns;
    Ptr<Base_pet> basePet;
    ClickGuard guard_ { 1 };
};
