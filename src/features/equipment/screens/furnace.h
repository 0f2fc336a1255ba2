#pragma once

#include "features/equipment/screens/materialinterface.h"

class FurnaceSys;
class TabController;

/// The base class of the furnace's panels. It has places for the materials, and a window in which the player chooses them.
class FurnacePanel : public Column {
public:
    using Materials = MaterialInterface::Materials;

    void Init(DisplayType kind);

protected:
    void OnCreate() override;
    /// Updates the panel. If the kind of materials has changed, the places are emptied first.
    void resert(bool isSameType);
    void resertTop(); // empties the places
    void Click();
    void oneKeyAdd();
    void showRule();
    /// Plays the animation, then empties the places and shows the awards. If the panel is closed before, the awards are shown at once.
    void Burn(std::string awards);

    virtual void Draw() = 0;
    /// Plays the animation of the fire.
    virtual Routine Play();
    virtual size_t Places() const { return 4; }
    virtual bool chkConRight() const = 0; // whether the button can be pressed

    std::vector<Ref<CommonCell>> topMaterialList;
    std::vector<Ref<Widget>> topMaterialTextList; // texts that are visible in empty places
    Ref<Widget> objPart1;
    Ref<Rule> rule;
    Ref<Button> btn_composite;
    Ptr<Materials> materialDataList = New<Materials>();
    DisplayType type = DisplayType::None;

private:
    void OnDisable() override;
    void OnUserChanged();
    Routine Run();
    void Finish();
    std::vector<FurnaceMaterial> Offers() const;

    std::optional<std::string> coming_; // the awards to show after the animation
};

/// The panel that combines cards of heroes with the same quality into better ones.
class CompositeInterface : public FurnacePanel {
private:
    void Draw() override;
    size_t Places() const override;
    bool chkConRight() const override;
    void composite();
    void Answered(const json::object& reply);
    Ptr<Base_composite> bComposite() const;

    Ref<CommonCell> result;
    Ref<Label> resultTxt, txt_cost, txt_gold, txt_suc;
};

/// The panel that breaks spare equipment down into materials.
class DecompositionInterface : public FurnacePanel {
private:
    void Draw() override;
    Routine Play() override;
    void ShowPlaces(bool areShown);
    bool chkConRight() const override { return type != DisplayType::Equip || !materialDataList->empty(); }
    void decomposite();
    void Answered(const json::object& reply);
};

/// The furnace, with one panel that combines cards and one that breaks equipment down.
class FurnaceSys : public UIViewController<> {
public:
    /// True during a request and its animation. Nothing else can be started meanwhile.
    static inline bool isOperating = false;

private:
    void OnCreate() override;
    void OnDestroy() override { isOperating = false; }
    void OnFrame() override;
    void displayInterface(int32_t index);

    Ref<TabController> tabs;
    Ref<CompositeInterface> interface_composite;
    Ref<DecompositionInterface> interface_decomposition;
    DisplayType currentDisplayType = DisplayType::None;
};
