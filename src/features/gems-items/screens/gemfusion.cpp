#include "features/gems-items/screens/gemfusion.h"

#include "data/base/dataport.h"
#include "data/gems-items/gemport.h"
#include "data/gems-items/gemrecords.h"
#include "data/gems-items/gemrules.h"
#include "data/gems-items/rows.h"
#include "data/texts/language.h"
#include "game/func.h"
#include "net/request.h"
#include "platform/audio/mixer.h"
#include "platform/world.h"
#include "ui/common/notices/tipport.h"
#include "ui/common/things/materialexpend.h"
#include "ui/common/things/tipproperty.h"

#include <fmt/format.h>

DESCRIBE(EquipStoneFushionSelectController, btn_comp, img_Get, txtGet, cost, OnClickBtnFushion)

/// Shows the gems in the slots, the gem that they would become, and the price.
void EquipStoneFushionSelectController::UpdateUI()
{
    ShowSlots();
    const auto& port = *DataPort::gem;
    std::vector<Ptr<Base_gem>> chosen;
    for (const std::string& text : stoneID)
        if (const auto gem = port.GetBaseByID(GemSource::Read(text).gid))
            chosen.push_back(gem);
    const auto fusion = chosen.size() == 2 ? gemrules::Fuse(port.ListBaseGem.All(), port.ListBaseGemCompose.All(), *chosen[0], *chosen[1])
                                           : gemrules::Fusion();
    getBaseGem = fusion.result;
    Switch(btn_comp, bool(getBaseGem));
    ShowGem(img_Get, getBaseGem);
    txtGet->text = getBaseGem ? Func::ColorQuality(getBaseGem->name, getBaseGem->quality) : "";
    cost->Shown(!chosen.empty());
    if (!chosen.empty())
        SetCostUI(chosen.front()->lv);
    ListGems(chosen);
}

void EquipStoneFushionSelectController::SetCostUI(int32_t lv)
{
    if (const auto row = DataPort::gem->ListBasegemChange.First([lv](const Base_gem_change& each) { return each.lv == lv; }))
        cost->Data(row->cost);
}

/// Lists all gems that can be fused or, if there is a first gem already, those that can be fused with it.
void EquipStoneFushionSelectController::ListGems(const std::vector<Ptr<Base_gem>>& chosen)
{
    const auto& port = *DataPort::gem;
    const auto fits = [&](const Base_gem& gem) {
        const auto kind = gemrules::KindOf(port.ListBaseGemCompose.All(), gem.type);
        if (!kind || kind->composable != 1 || chosen.size() > 1)
            return false;
        if (chosen.empty())
            return gem.nextStoneID != 0;
        const auto first = gemrules::KindOf(port.ListBaseGemCompose.All(), chosen[0]->type);
        return gem.lv == chosen[0]->lv && gem.id != chosen[0]->id && first && first->GemComposeData().contains(gem.type);
    };
    dataList.clear();
    for (const auto& gem : port.GetAllUserGem())
        if (fits(*gem->BaseGem()))
            dataList.push_back(New<EquipStoneCellVo>(EquipStoneCellVo { gem->gid, gem->num }));
    Reload();
}

/// Fuses the two gems in the slots, if the player can pay for it.
void EquipStoneFushionSelectController::OnClickBtnFushion()
{
    if (!cost->isNumEnough)
        return TipPort::ViewSys(M::Language::DebugGet(348)); // "Not enough materials."
    const auto gid = [this](size_t slot) { return GemSource::Read(stoneID.at(slot)).gid; };
    Request("Gem.Fusion", { { "gid", fmt::format("{},{}", gid(0), gid(1)) } })
        .Send(*this, [made = getBaseGem](EquipStoneFushionSelectController& page) { page.OnFused(made); });
}

/// Called when the gems have been fused: shows the new one, and empties the slots.
void EquipStoneFushionSelectController::OnFused(const Ptr<Base_gem>& made)
{
    EquipStoneComposeAnimationVo outcome;
    outcome.result = 1;
    outcome.GetGem = made;
    tipStone->SetData(outcome);
    world.Get<audio::Mixer>().Play("GemComposed");
    StoneIDInit();
    UpdateUI();
}
