#include "features/equipment/screens/materialinterface.h"

#include "data/base/dataport.h"
#include "data/equipment/furnaceport.h"
#include "data/equipment/records.h"
#include "data/gems-items/itemdata.h"
#include "data/gems-items/records.h"
#include "data/gems-items/rows.h"
#include "data/heroes/records.h"
#include "data/texts/language.h"
#include "ui/framework/main/maincontroller.h"

#include <fmt/format.h>

DESCRIBE(MaterialInterface, vessel, selectList, btnSure, Txt_instructions, materialClick, MakeSure)
DESCRIBE(Furnace_Material, itemcell)

namespace {

constexpr size_t MaxNum = 4; // how many materials can be broken down at once

/// A row of the list: a material, and whether it is grey because it can't be chosen.
struct Offer {
    Ptr<CommonCellData> thing;
    bool isGrey = false;
};

bool IsSame(const CommonCellData& a, const CommonCellData& b) { return &a == &b || IsSameThing(a.originData, b.originData); }
bool IsAlike(const CommonCellData& a, const CommonCellData& b) { return a.quality == b.quality && a.phase == b.phase; }

/// Returns how many of a material are left in the list when the chosen ones are subtracted.
int32_t LeftOf(const FurnaceMaterial& material, const MaterialInterface::Materials& chosen)
{
    return material.amount - int32_t(std::ranges::count_if(chosen, [&](const auto& each) { return IsSame(*each, *material.thing); }));
}

/// Returns the rule for combining a material, or null if it can only be broken down.
Ptr<Base_composite> RuleFor(DisplayType type, const CommonCellData& thing)
{
    return type == DisplayType::Equip
        ? nullptr
        : CompositeBLL::getBaseByQualityAndType(int32_t(type) - int32_t(DisplayType::SoulStone), thing.quality);
}

/// Fills the free places with materials of the same kind as the first one. With `isAnyKind`, everything but equipment is used, which the
/// player must choose himself.
void Fill(MaterialInterface::Materials& chosen, const std::vector<FurnaceMaterial>& offers, bool isAnyKind, size_t places)
{
    for (const FurnaceMaterial& offer : offers)
        if (isAnyKind ? !offer.thing->originData.Record<User_equip>() : IsAlike(*offer.thing, *chosen.front()))
            for (int32_t left = LeftOf(offer, chosen); left > 0 && chosen.size() < places; --left)
                chosen.push_back(offer.thing);
}

}

void Furnace_Material::Show(const Any& data)
{
    const auto offer = data.Record<Offer>();
    itemcell->Data(offer ? offer->thing : nullptr);
    itemcell->setGrey(offer && offer->isGrey, /*isBorderGrey=*/true);
}

void MaterialInterface::OnCreate()
{
    UIViewController::OnCreate();
    for (size_t i = 0; i < selectList.size(); ++i)
        selectList[i]->onPointerClick = [window = Ref<MaterialInterface>(*this), i](auto) { window->ItemDown(i); };
    Draw();
}

void MaterialInterface::displayMaterials(std::vector<FurnaceMaterial> data, Ptr<Materials> topMaterialDataList, std::function<void()> cb)
{
    materialList = std::move(data);
    topMaterialDataList_ = std::move(topMaterialDataList);
    closeCall = std::move(cb);
    Draw();
}

bool MaterialInterface::IsFull() const { return topMaterialDataList_->size() >= (_bComposite ? size_t(_bComposite->materialNum) : MaxNum); }

/// Returns whether a material can be added. Only equal ones can be combined.
bool MaterialInterface::Fits(const CommonCellData& thing) const
{
    return currentDisplayType == DisplayType::Equip || topMaterialDataList_->empty() || IsAlike(thing, *topMaterialDataList_->front());
}

bool MaterialInterface::OneKeyAddMaterial(DisplayType type, const std::vector<FurnaceMaterial>& offers, Materials& chosen)
{
    if (type == DisplayType::Equip || !chosen.empty()) {
        const auto rule = chosen.empty() ? nullptr : RuleFor(type, *chosen.front());
        const size_t places = type == DisplayType::Equip ? MaxNum : rule ? size_t(rule->materialNum) : 0;
        const size_t before = chosen.size();
        Fill(chosen, offers, type == DisplayType::Equip, places);
        return chosen.size() > before;
    }
    for (const FurnaceMaterial& offer : offers) {
        const auto rule = RuleFor(type, *offer.thing);
        if (!rule)
            continue;
        Materials kind { offer.thing };
        Fill(kind, offers, /*isAnyKind=*/false, size_t(rule->materialNum));
        if (std::ssize(kind) < rule->materialNum)
            continue;
        chosen = kind;
        return true;
    }
    return false;
}

/// Chooses the clicked material if there is a free place for it. Worn equipment can't be chosen.
void MaterialInterface::materialClick(int32_t row)
{
    const Ptr<CommonCellData> thing = vessel->Rows().at(size_t(row)).Record<Offer>()->thing;
    const auto worn = thing->originData.Record<User_equip>();
    const bool needsRule = currentDisplayType != DisplayType::Equip;
    if (IsFull() || !Fits(*thing) || (worn && worn->position > 0) || (needsRule && !RuleFor(currentDisplayType, *thing)))
        return;
    topMaterialDataList_->push_back(thing);
    Draw();
}

/// Takes a material out of its place.
void MaterialInterface::ItemDown(size_t slot)
{
    if (slot >= topMaterialDataList_->size())
        return;
    topMaterialDataList_->erase(topMaterialDataList_->begin() + ptrdiff_t(slot));
    Draw();
}

/// Updates the list and the places after each change of the choice.
void MaterialInterface::Draw()
{
    const bool isApart = currentDisplayType == DisplayType::Equip;
    _bComposite = topMaterialDataList_->empty() ? nullptr : RuleFor(currentDisplayType, *topMaterialDataList_->front());
    std::vector<Ptr<Offer>> offers;
    for (const FurnaceMaterial& material : materialList) {
        const int32_t left = LeftOf(material, *topMaterialDataList_);
        if (left < 1)
            continue;
        material.thing->num = left;
        material.thing->hideNum = material.amount == 1;
        offers.push_back(New<Offer>(material.thing, !Fits(*material.thing)));
    }
    vessel->Rows(offers);
    DrawSlots();
    btnSure->text = M::Language::DebugGet("equipment/done")
        + (_bComposite ? fmt::format(" ({}/{})", topMaterialDataList_->size(), _bComposite->materialNum) : "");
    std::vector<Any> records;
    for (const auto& chosen : *topMaterialDataList_)
        records.push_back(chosen->originData);
    // English: "Luck: ", "Only materials of the same quality go together."
    Txt_instructions->text = isApart ? M::Language::DebugGet("幸运值:") + std::to_string(DataPort::composite->LuckTotal(records))
                                     : M::Language::DebugGet("*相同品质的材料才可进行合成");
}

/// Shows the chosen materials in their places.
void MaterialInterface::DrawSlots()
{
    const size_t places = _bComposite ? size_t(_bComposite->materialNum) : MaxNum;
    for (size_t i = 0; i < selectList.size(); ++i) {
        selectList[i]->Shown(i < places);
        const bool isTaken = i < topMaterialDataList_->size();
        const auto shown = isTaken ? New<CommonCellData>(*topMaterialDataList_->at(i)) : nullptr;
        if (shown)
            shown->hideNum = true;
        selectList[i]->Data(shown);
    }
}

void MaterialInterface::MakeSure() { MainController::CloseUI(object->name); }

void MaterialInterface::OnAfterHide()
{
    if (const auto done = std::exchange(closeCall, nullptr))
        done();
}
