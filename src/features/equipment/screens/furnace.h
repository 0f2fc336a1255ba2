#pragma once

#include "features/equipment/screens/materialinterface.h"

class FurnaceSys;
class TabController;

/// What both panels of the furnace have: four places, and the window that fills them.
class FurnacePanel : public Column {
public:
    using Materials = MaterialInterface::Materials;

    void Init(DisplayType kind);

protected:
    void OnCreate() override;
    /// Redraws. With another kind of materials the places are emptied first.
    void resert(bool isSameType);
    void resertTop();
    void Click();
    void oneKeyAdd();
    void showRule();
    /// Plays the fire, then empties the places and tells what came out. Whoever leaves meanwhile is told at once.
    void Burn(std::string awards);

    virtual void Draw() = 0;
    /// Plays the animation of the fire.
    virtual Routine Play();
    virtual size_t Places() const { return 4; }
    virtual bool chkConRight() const = 0;

    std::vector<Ref<CommonCell>> topMaterialList;
    std::vector<Ref<Widget>> topMaterialTextList; // shown in empty places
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

    std::optional<std::string> coming_; // what the fire is about to bring
};

/// Like cards of heroes become better ones.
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

/// Spare equipment becomes materials again.
class DecompositionInterface : public FurnacePanel {
private:
    void Draw() override;
    Routine Play() override;
    void ShowPlaces(bool areShown);
    bool chkConRight() const override { return type != DisplayType::Equip || !materialDataList->empty(); }
    void decomposite();
    void Answered(const json::object& reply);
};

/// The furnace: one panel puts together, the other takes apart.
class FurnaceSys : public UIViewController<> {
public:
    /// While a request or its fire is under way, nothing else begins.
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
