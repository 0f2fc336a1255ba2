#pragma once

#include "features/gems-items/model/gemcompose.h"
#include "features/gems-items/screens/gemlists.h"

class GemPage;
class TabController;
class TipStoneComposeGetController;
struct Base_gem;
struct EquipStoneComposeAnimationVo;

namespace motion {
class Animator;
}

/// The screen on which the player makes better gems: by composing equal ones, or by fusing two different ones.
class EquipStonesComposeController : public UIViewController<EquipStonesComposeListVo> {
private:
    void UpdateUI() override { OpenPage(data->GetCurrentData()); }
    void UpdateUINull() override { OpenPage({}); }
    void OnRecordsChanged() override;
    void OpenPage(const EquipStonesComposeVo& open);
    Ref<GemPage> LoadUI(EquipStonesComposeOpenType page);
    void OnClickSwitchPage(int32_t page);
    void OnClickOpenQuestion();

    std::vector<std::string> prefLoad; // the names of the templates for the two pages
    Ref<Widget> container;
    Ref<TabController> tabController;
    int32_t curPage = 0;
    std::vector<Ref<GemPage>> obj_data;
};

/// A slot for a gem. A click on the gem removes it.
class EquipStoneComposeSlot : public Cell {
public:
    /// Shows a gem. `gidData` is the text form of a GemSource.
    void Data(const std::string& gidData);

    std::function<void()> OnClickCell;

private:
    bool TakesPress() const override { return true; }
    void OnClick(const Touch&) override;

    Ref<Image> img_stone;
    Ref<Label> txt_lv;
    GemSource source_;
};

/// The base class of both pages, with slots for gems and a list of gems that can be put there.
class GemPage : public TableViewList<EquipStoneCellVo> {
public:
    /// Empties the slots, or fills them with these gems.
    void SetData(const Ptr<EquipStoneComposeOpenVo>& vo);
    /// Updates the list of gems. Does nothing while there are gems in the slots: the reply to the player's next request will empty these.
    void Renew();

protected:
    void OnCreate() override;
    void OnUpdateCell(Ref<Cell> cell, int32_t index) override;
    void OnClickGemCell(const EquipStoneCellVo& gem);
    virtual void OnSlotClick(size_t slot);
    /// Returns how many of the template's slots are used.
    virtual size_t SlotCount() const { return slots.size(); }
    virtual void UpdateUI() = 0;

    void StoneIDInit() { stoneID.assign(SlotCount(), GemSource().Write()); }
    void ShowSlots();
    void Clear(size_t slot);
    void ShowGem(const Ref<Image>& image, const Ptr<Base_gem>& gem) const;
    static void Switch(const Ref<Button>& button, bool isOn);

    std::vector<Ref<EquipStoneComposeSlot>> slots;
    std::vector<std::string> stoneID; // for each slot, the text form of a GemSource
    Ref<TipStoneComposeGetController> tipStone;
};

/// The animation that shows how the gems melt together, or crumble if composing fails.
class EquipStoneComposeAnimation : public Box {
public:
    void Play(const EquipStoneComposeAnimationVo& vo);
    /// Called at the end of either animation.
    void OnAnimationCompleteFunc() { OnAnimationComplete(); }

    std::function<void()> OnAnimationComplete;

private:
    Ref<Image> imgN, imgNP, imgNPP;
};

/// The page for composing: two or more equal gems become one of the next level. The chance rises with their number. One of the gems can be
/// in a socket of equipment; then the new gem replaces it there.
class EquipStoneComposeSelectController : public GemPage {
private:
    void OnCreate() override;
    void OnDisable() override;
    void OnSlotClick(size_t slot) override;
    size_t SlotCount() const override;
    void UpdateUI() override;
    void ShowOutcome();
    void ListGems();

    void OnClickCompose();
    void OnClickBtnOneKeyCompose();
    void CallForCompose();
    void OnComposed(const json::object& reply, const Ptr<EquipStoneComposeAnimationVo>& wished);
    void ResultGet();
    static std::string ChanceText(float chance);

    Ref<Image> img_mayGet;
    Ref<Label> txt_succeed, txtMayGet;
    Ref<Button> btn_compose, btn_oneKey;
    Ref<EquipStoneComposeAnimation> animationr;
    int32_t curStoneNum = 0, composeGID = -1;
    bool hasOther = false; // whether one of the gems isn't in the bag, but in equipment or with a hero
    float succeedper = 0;
    Ptr<EquipStoneComposeAnimationVo> outcome;
};
