#pragma once

#include "platform/orderedmap.h"
#include "ui/common/equipment/equipworkpanel.h"

class AttributeRows;
class CommonCell;
class EquipStoneBagController;
class EquipStoneSlotCell;
struct User_equip;
struct User_gem;

/// The panel of the equipment screen for the gems in a piece of equipment. Next to the sockets, it shows the player's other gems.
class EquipStoneController : public EquipWorkPanel {
public:
    /// Updates the sockets and the attributes that the gems give. With `updateBag`, also updates the list of the player's gems.
    void UpdateCurrentPosition(bool updateBag);

private:
    using Buttons = OrderedMap<std::string, std::function<void()>>;

    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;
    void UpdateUI() override;
    void UpdateUINull() override;
    void OnEquipmentChanged();
    void OnGemsChanged();
    void ShowBag(bool isGems);

    void UpdateEquipStoneSlot();
    void UpdateEquipBag();
    void UpdateProperty();

    void OnPointerClickSlotCell(const Ref<EquipStoneSlotCell>& cell);
    void OnClickBagStoneCell(const Ref<CommonCell>& cell);
    void Open(const Buttons& buttons, const Ptr<User_gem>& gem);
    void AddUpgrade(Buttons& buttons, const Ptr<User_gem>& gem);
    void OpenComposing(std::vector<std::string> gems);
    bool IsInThere(const User_gem& gem) const;

    void AskToPunch();
    void Punch(const std::string& cost);
    void OfferMaterial(const std::string& cost);
    /// Sends a request about the chosen socket. When it has succeeded, `name` is reported to the guide as an event.
    void Ask(const char* request, json::object parameters, const char* name = nullptr);
    void Inlay(int32_t gid);
    void AddSlotEffGemUp(int32_t slotIndex);

    void OnClickOneUnEquipStone();
    void OnClickOneComposeEquipStone();
    void OnClickOpenStonesComp() { OpenComposing({}); }
    void OnClickGoToStoneUI();
    void onClickEquip();
    void OnClickHelp();

    Ref<EquipStoneBagController> equipStoneBagController;
    std::vector<Ref<EquipStoneSlotCell>> equipStoneSlotCell;
    Ref<AttributeRows> txtProperty;
    Ref<CommonCell> equipCell;
    Ref<Label> txtEquipName;
    Ref<Button> btnOneKeyUnDown;
    Ref<Widget> bagPlace; // contains the list of gems or the list of equipment
    int32_t selected = 0; // the position of the chosen socket
    int32_t shownId = 0; // the record id of the piece that was shown last
    bool firstEnter = true;
};
