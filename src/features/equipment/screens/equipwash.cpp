#include "features/equipment/screens/equipwash.h"

#include "core/awards.h"
#include "data/base/dataport.h"
#include "data/equipment/port.h"
#include "data/equipment/records.h"
#include "data/equipment/rows.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/player/settings.h"
#include "data/texts/language.h"
#include "features/equipment/screens/growthrow.h"
#include "net/request.h"
#include "platform/values/lists.h"
#include "ui/common/equipment/equipstar.h"
#include "ui/common/notices/tipport.h"
#include "ui/framework/cells/commoncell.h"

#include <fmt/format.h>

DESCRIBE(EquipBtnLock, statusNormal, statusSelect)
DESCRIBE(EquipWashLine, growth, lock)
DESCRIBE(EquipWashPanel, txt_equipName, txt_lv, txt_LockSpart, txt_WashSpart, txt_WashGold, lockPrice, pearlPrice, cell, evoStar, obj_prop,
    btnWash, btnOldSave, btnNewSave, candidates, nothingYet, onClickLock, onClickWash, onClickSaveOld, onClickSaveNew)

using M::Language;

void EquipBtnLock::isSelect(bool value)
{
    _isSelect = value;
    statusNormal->Shown(!value);
    statusSelect->Shown(value);
}

void EquipWashPanel::OnCreate()
{
    DataPort::equip->OnValueChange.Add(*this, &EquipWashPanel::ChangeValue);
    for (size_t i = 0; i < obj_prop.size(); ++i)
        obj_prop[i]->lock->click.Bind(*this, "onClickLock", { json::value(i) });
}

void EquipWashPanel::ChangeValue()
{
    if (!data || !Shown())
        return;
    if (const auto piece = DataPort::equip->GeUserEquipByID(data->id)) {
        data = piece;
        UpdateUI();
    }
}

/// Shows the piece. If it has new attributes from engraving, the player first chooses between these and the old ones.
void EquipWashPanel::UpdateUI()
{
    for (const auto& price : { txt_LockSpart, txt_WashSpart, txt_WashGold })
        price->text = "0";
    txt_equipName->text = data->BaseEquip()->name;
    evoStar->Evo(data->evolv);
    txt_lv->text = Language::DebugGet(204, { fmt::format(". {}", data->lv) }); // "Lv{0}"
    cell->Data(New<CommonCellData>(data));
    cell->onPointerClick = [](auto) { }; // a tap doesn't open the tip
    if (data->DicUserEquipGrowNew().empty())
        setCandWash();
    else
        setSaveWash();
}

void EquipWashPanel::SetUsable(Button& button, bool isUsable)
{
    button.grey = !isUsable;
    button.touch = isUsable ? Touchable::On : Touchable::Off;
}

/// Shows attributes in the four rows that begin with row `first`.
void EquipWashPanel::ShowLines(size_t first, const std::vector<Ptr<User_equip_grow>>& lines, bool isLockable)
{
    for (size_t k = 0; k < obj_prop.size() / 2; ++k) {
        const bool isThere = k < lines.size();
        obj_prop[first + k]->Shown(isThere);
        obj_prop[first + k]->lock->interactable(isLockable);
        if (isThere)
            obj_prop[first + k]->growth->Show(*lines[k], data->evolv, EquipGrowRow::UpTo);
    }
}

/// Shows the attributes before engraving, when the player can lock some of them. The locks are kept as long as the piece has the same
/// attributes.
void EquipWashPanel::setCandWash()
{
    SetUsable(*btnNewSave, false);
    SetUsable(*btnOldSave, false);
    SetUsable(*btnWash, true);
    const auto& lines = data->DicUserEquipGrow();
    ShowLines(/*first=*/0, lines, /*isLockable=*/true);
    ShowLines(obj_prop.size() / 2, {}, /*isLockable=*/false);
    candidates->Shown(false);
    nothingYet->Shown(true);
    const std::string shown = fmt::format("{}/{}", data->id, data->growth);
    if (std::exchange(lockedFor_, shown) != shown)
        for (size_t k = 0; k < std::min(lines.size(), obj_prop.size() / 2); ++k)
            obj_prop[k]->lock->isSelect(lines[k]->isLock == 1);
    mathLockSpart();
}

/// Shows the result of engraving: the player chooses between the old and the new attributes.
void EquipWashPanel::setSaveWash()
{
    SetUsable(*btnNewSave, true);
    SetUsable(*btnOldSave, true);
    SetUsable(*btnWash, false);
    lockedFor_.clear();
    const size_t half = obj_prop.size() / 2;
    const std::vector<Ptr<User_equip_grow>>* sides[] { &data->DicUserEquipGrow(), &data->DicUserEquipGrowNew() };
    candidates->Shown(true);
    nothingYet->Shown(false);
    lockPrice->Shown(false);
    pearlPrice->Shown(false);
    for (size_t side = 0; side < 2; ++side) {
        ShowLines(side * half, *sides[side], /*isLockable=*/false);
        for (size_t k = 0; k < std::min(half, sides[side]->size()); ++k)
            obj_prop[side * half + k]->lock->isSelect(sides[side]->at(k)->isLock == 1);
    }
}

/// Returns how many attributes are locked in the first `upTo` rows.
int32_t EquipWashPanel::Locked(size_t upTo) const
{
    return static_cast<int32_t>(std::ranges::count_if(obj_prop.begin(), obj_prop.begin() + static_cast<ptrdiff_t>(upTo),
        [](const auto& line) { return line->object->Active() && line->lock->isSelect(); }));
}

/// Shows the price of engraving, and of the attributes that the player has locked.
void EquipWashPanel::mathLockSpart()
{
    const auto sum = [](const std::string& prices, std::string_view currency) {
        int32_t found = 0;
        for (const Award& price : ReadAwards(prices, "the price of a recast"))
            found += currency.empty() || price.code == currency ? price.count : 0;
        return found;
    };
    const auto& settings = DataPort::BaseInit;
    lockMoney = settings ? Locked(obj_prop.size() / 2) * sum(settings->growthlock, "") : 0;
    washMoney = settings ? sum(settings->growthcost, "spar") : 0;
    washGold = settings ? sum(settings->growthcost, "gold") : 0;
    lockPrice->Shown(settings && sum(settings->growthlock, "") > 0);
    pearlPrice->Shown(washMoney > 0);
    txt_LockSpart->text = std::to_string(lockMoney);
    txt_WashSpart->text = std::to_string(washMoney);
    txt_WashGold->text = std::to_string(washGold);
}

/// Locks an attribute, so that engraving doesn't change it, or unlocks it.
void EquipWashPanel::onClickLock(int32_t index)
{
    EquipBtnLock& lock = *obj_prop.at(static_cast<size_t>(index))->lock;
    if (!lock.isSelect() && Locked(obj_prop.size()) >= std::ssize(data->DicUserEquipGrow()) - 1)
        return TipPort::ViewSys(Language::DebugGet(3019)); // "At least one line must stay unlocked."
    lock.isSelect(!lock.isSelect());
    mathLockSpart();
}

/// Requests new attributes for the piece. Locked ones stay as they are.
void EquipWashPanel::onClickWash()
{
    const auto& user = DataPort::user->data;
    if (user->spar < int64_t(lockMoney) + washMoney)
        return TipPort::ViewSys(Language::DebugGet(345)); // "Not enough pearls."
    if (user->gold < washGold)
        return TipPort::ViewSys(Language::DebugGet(62)); // "Not enough gold."
    std::vector<std::string> locks;
    for (size_t k = 0; k < obj_prop.size() / 2; ++k)
        locks.emplace_back(!obj_prop[k]->object->Active() || obj_prop[k]->lock->isSelect() ? "1" : "0");
    Request("Equip.Recast", { { "id", data->id }, { "lock", values::Join(locks) } }).Send(*this, &EquipWashPanel::UpdateUI);
}

/// Keeps the old attributes if `type` is 0, or takes the new ones if it is 1.
void EquipWashPanel::Choose(int32_t type)
{
    Request("Equip.updateGrowth", { { "id", data->id }, { "type", type } }).Send(*this, &EquipWashPanel::UpdateUI);
}
