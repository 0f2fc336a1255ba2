#pragma once

#include "platform/audio/mixer.h"
#include "platform/ui/lights.h"
#include "platform/ui/widgets.h"

#include <map>

class CommonCellData;
class LotteryDrawCardV2;
class TipAwardNewCell;
struct Base_pet;

/// A draw that the player paid for, or the free one of the main screen.
enum class LotteryType : int32_t { Common, Free };

/// Reveals what was in a chest, one thing after the other. Each waits for a tap on the chest, or comes by itself. New heroes interrupt it
/// with their own celebration.
class LotteryDrawCardV2_award : public Box {
public:
    void SetData(const std::string& awards);
    /// Remembers the heroes as they are before the next draw.
    void TakeSnapshot();

    Ref<LotteryDrawCardV2> panel;
    Ref<Button> btnAgain;

private:
    void OnCreate() override;
    void OnDisable() override;
    /// The chest shakes; then the next award comes out.
    void EventEffShow();
    void OnClickToken();
    void OnClickQuickJump();
    void ButtonShowHide();
    void OnClickConfirm();
    void OnClickAgain();
    void CloseUI();
    void OnViewHidden(const std::string& name);

    void Clear();
    bool IsOver() const { return iGetAward >= commonCellDatas.size(); }
    /// Celebrates a hero who joins or would join once more. Returns whether that has opened a screen.
    bool CallChipHero(const CommonCellData& award);
    bool ChipChangeHero(const Ptr<Base_pet>& hero, bool isWhole);
    bool ShowHero(const Ptr<Base_pet>& hero, int32_t index);
    bool HoldsWhole(int32_t pid) const;

    struct Held {
        int32_t lv = 0, cards = 0;
    };

    Ref<Image> obj_token;
    Ref<Widget> eff_token, txtTap, btns, btnsFree;
    Ref<Button> btn_QuickJump;
    Ref<Grid> grid;
    Ref<Sparks> burst, ring;
    std::vector<Ref<TipAwardNewCell>> dataCells;
    std::vector<std::string> awards_;
    std::vector<Ptr<CommonCellData>> commonCellDatas; // of these
    std::map<int32_t, Held> user_PetArray; // by hero
    std::vector<int32_t> ChangPid; // heroes that have joined during this draw
    size_t iGetAward = 0;
    bool isShow = true, isFirstEff = true, isHeroShown_ = false;
    bool isQuiet_ = false; // the music has stopped for the reveal
    audio::Voice playSoundResult = 0;
};
