#pragma once

#include "ui/common/dialogs/tipexplain.h"
#include "ui/framework/cells/commoncell.h"

struct Base_composite;

/// Something that may go into the furnace.
struct FurnaceMaterial {
    Ptr<CommonCellData> thing;
    int32_t amount = 1;
};

/// The furnace's window in which the player moves things between a list and the few places of the furnace.
class MaterialInterface : public UIViewController<> {
public:
    using Materials = std::vector<Ptr<CommonCellData>>;

    /// Offers `data` beside what is chosen already. The window edits the caller's own choice, and `cb` hears when it closes.
    void displayMaterials(std::vector<FurnaceMaterial> data, Ptr<Materials> topMaterialDataList, std::function<void()> cb = {});

    /// Chooses by itself: what goes with the things chosen already, or else the first kind that there is enough of. Returns whether
    /// it had anything to do.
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
    Ptr<Base_composite> _bComposite; // the rule for what is chosen; taking things apart needs none
    std::function<void()> closeCall;
};

/// One of the things to choose.
class Furnace_Material : public Cell {
public:
    void Show(const Any& data) override;

private:
    Ref<CommonCell> itemcell;
};
