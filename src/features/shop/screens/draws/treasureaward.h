#pragma once

#include "platform/audio/mixer.h"
#include "platform/ui/lights.h"
#include "platform/ui/widgets.h"

#include <map>

class CommonCellData;
class LotteryDrawCardV2;
class TipAwardNewCell;
struct Base_pet;

/// A draw for a price, or the free draw on the main screen.
enum class LotteryType : int32_t { Common, Free };

/// Reveals the content of a chest, one award after the other: automatically or with a tap on the chest. New heroes are presented on a
/// screen of their own in between.
class LotteryDrawCardV2_award : public Box {
public:
    void SetData(const std::string& awards);
    /// Stores the player's heroes before the next draw, to tell afterwards which ones are new.
    void TakeSnapshot();

    Ref<LotteryDrawCardV2> panel;
    Ref<Button> btnAgain;

private:
    void OnCreate() override;
    void OnDisable() override;
    /// Shakes the chest, then reveals the next award. If the awards are revealed automatically, the chest is only shaken for the first
    /// one.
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
    /// Presents the hero of an award if it is new or the player gets its cards instead. Cards can also summon a new hero, if the player
    /// has enough of them together with earlier ones. Returns whether a screen has been opened for that.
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
    std::vector<Ptr<CommonCellData>> commonCellDatas; // the awards of this draw, with all data for their cells
    std::map<int32_t, Held> user_PetArray; // the player's heroes before the draw, by hero id
    std::vector<int32_t> ChangPid; // ids of heroes that this draw has summoned
    size_t iGetAward = 0;
    /// `isShow`: whether the next award can be revealed. `isFirstEff`: whether the chest hasn't been shaken yet. `isHeroShown_`: whether a
    /// hero is being presented.
    bool isShow = true, isFirstEff = true, isHeroShown_ = false;
    bool isQuiet_ = false; // whether the music has been stopped for the awards
    audio::Voice playSoundResult = 0;
};
