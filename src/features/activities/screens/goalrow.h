#pragma once

#include "platform/ui/widgets.h"

class CellItemList;

/// A goal and its prize: how far the player is, what it gives, and the button that claims it. It fills the cell of a list:
///
///     <ActivCellSum name="ActivCellSum" w="*" h="106"><GoalRow id="goal" claim="OnClickBtn"/></ActivCellSum>
class GoalRow : public Row {
public:
    enum class State : uint8_t { Open, Claimable, Claimed };

    void Show(const std::string& title, int64_t done, int64_t goal, const std::string& awards, State state);
    const Ref<Button>& ClaimButton() const { return btnEnter; }

    Signal<> claim;
    std::string icon; // a picture in front of the title; empty if there is none

private:
    void Claim() { claim(); }

    Ref<Widget> medal;
    Ref<Image> img;
    Ref<Label> txt_title, txt_progress;
    Ref<CellItemList> viewAward;
    Ref<Bar> slide;
    Ref<Button> btnEnter;
    Ref<Widget> completeImg;
};
