#pragma once

#include "ui/common/dialogs/tipexplain.h"
#include "ui/framework/cells/commoncell.h"

struct Base_composite;

/// A material that the player can put into the furnace, and how many he has.
struct FurnaceMaterial {
    Ptr<CommonCellData> thing;
    int32_t amount = 1;
};

/// The window in which the player chooses materials for the furnace. He moves them between a list and the furnace's places.
class MaterialInterface : public UIViewController<> {
public:
    using Materials = std::vector<Ptr<CommonCellData>>;

    /// Lists the materials. The window changes `topMaterialDataList`, the caller's current choice, and calls `cb` when it closes.
    void displayMaterials(std::vector<FurnaceMaterial> data, Ptr<Materials> topMaterialDataList, std::function<void()> cb = {});

    /// Fills the places automatically: with materials that match the chosen ones, or else with the first kind of which the player has
    /// enough. Returns whether anything could be added.
    static bool OneKeyAddMaterial(DisplayType type, const std::vector<FurnaceMaterial>& offers, Materials& chosen);

    DisplayType currentDisplayType = DisplayType::Equip;

private:
    void OnCreate() override;
    void materialClick(int32_t row);
    void ItemDown(size_t slot);
    void MakeSure();
    void OnAfterHide() override;

    bool IsFull() const;
    bool Fits(const CommonCellData& thing) const;
    void Draw();
    void DrawSlots();

    Ref<List> vessel;
    std::vector<Ref<CommonCell>> selectList;
    Ref<Button> btnSure;
    Ref<Label> Txt_instructions;

    std::vector<FurnaceMaterial> materialList;
    Ptr<Materials> topMaterialDataList_ = New<Materials>();
    Ptr<Base_composite> _bComposite; // the rule for combining the chosen materials; null if there are none, or if they are broken down
    std::function<void()> closeCall;
};

/// A material in the list.
class Furnace_Material : public Cell {
public:
    void Show(const Any& data) override;

private:
    Ref<CommonCell> itemcell;
};
