/*
 * Shows the bonuses for a full set of equipment, and the result of raising a piece's level. The
 * window gives the list of pieces to its pages, and each page works out the state for its own
 * bonus type, then draws the pieces and the tier texts from that one state. The result window is
 * independent of this: it compares two records of a piece and adds details from the server's
 * reply.
 */
#include "features/equipment/screens/equipmaster.h"

#include "data/equipment/records.h"
#include "data/texts/language.h"
#include "game/uiviewname.h"
#include "platform/ui/templates.h"
#include "platform/values/convert.h"
#include "platform/values/lists.h"
#include "ui/framework/main/maincontroller.h"
#include "ui/framework/views/tabcontroller.h"

#include <fmt/format.h>

DESCRIBE(EquipStrengthenCell, cell, txt_level, slider)
DESCRIBE(EquipStrengthenController, emt, viewContent, obj_before, obj_After, obj_next, propComplete, txtMin, txtCurrentStrengerEquip,
    txtCurrentEquipLv, txtNextEquipLv, txtCurrentEquipPro, txtNextEquipPro)
DESCRIBE(EquipMasterController, tabController, pages)
DESCRIBE(EquipUpLvSucceedController, txtLv, txtProp, txtCritNumCoin)

using M::Language;

namespace {

/// Returns a text with the attributes that a tier gives. For the strengthening bonus, it includes the new look of the main role.
std::string Gains(const EquipMasterState& state, int32_t tier)
{
    // The strengthening bonus always adds the line for the look, so the substitute text below can
    // appear only for the other type, when a tier gives no attributes.
    std::vector<std::string> lines = state.Bonus(tier).ToStringArray(" +");
    if (state.type == EquipMasterType::Strengthen)
        lines.push_back(Language::DebugGet("equipment/look", { int64_t(state.Look(tier)) }));
    return lines.empty() ? Language::DebugGet("equipment/honour") : values::Join(lines, "\n");
}

}

/// Shows a piece of the set, with its progress to the next tier.
void EquipStrengthenCell::UpdateUI()
{
    // The same cell serves both bonuses: refining is measured by rank, strengthening by level.
    // `minLv` is in the same unit.
    const bool isRank = data->type == EquipMasterType::Refine;
    const int32_t reached = isRank ? data->uEquip->rank : data->uEquip->lv;
    cell->Data(New<CommonCellData>(data->uEquip));
    cell->onPointerClick = [](auto) { MainController::CloseUI(UIViewName::EQUIP_MASTER); };
    // "Rank #/#", "Level #/#"
    txt_level->text = Language::Get(isRank ? 12056 : 12068, { std::to_string(reached), std::to_string(data->minLv) });
    // Level 12 with `minLv` 20 gives 0.6, and level 25 is limited to 1. A requirement of 0 shows a
    // full bar and avoids the division.
    slider->value = data->minLv > 0 ? std::clamp(float(reached) / float(data->minLv), 0.f, 1.f) : 1;
}

void EquipStrengthenController::UpdateUI()
{
    // Also runs for an empty list, through UpdateUINull(). The state is computed once, so that
    // cells and texts agree on the tier.
    const auto state = EquipMasterState::Of(data, emt);
    UpdateCell(state);
    UpdateText(state);
}

void EquipStrengthenController::UpdateCell(const EquipMasterState& state)
{
    // Cells are reused and never removed. With 4 cells and 6 pieces, two cells are created; if 5
    // pieces follow, the sixth cell is hidden. Going up to the larger of the two sizes covers both
    // cases, and a new cell is added before its index is used.
    for (size_t i = 0; i < std::max(data.size(), listCell.size()); ++i) {
        if (i == listCell.size())
            listCell.push_back(templates.Make<EquipStrengthenCell>("EquipStrengthenCell", *viewContent));
        listCell[i]->Shown(i < data.size());
        if (i < data.size())
            listCell[i]->Data(New<EquipStrengthenCellVo>(data[i], state.needed, emt));
    }
}

/// Describes the tier that the set has reached, and the next one.
void EquipStrengthenController::UpdateText(const EquipMasterState& state)
{
    const bool isRank = emt == EquipMasterType::Refine;
    // "Rank mastery #", "Mastery #"
    const auto tier = [isRank](int32_t number) { return Language::Get(isRank ? 12058 : 12070, { std::to_string(number) }); };
    // "All equipment at rank # (one rank every 5 levels)", "All equipment at level #"
    txtCurrentStrengerEquip->text = Language::Get(isRank ? 12057 : 12069, { std::to_string(state.needed) });
    txtMin->Shown(state.isBelowFirst);
    propComplete->Shown(state.isComplete);
    obj_After->Shown(!state.isComplete);
    obj_next->Shown(!state.isComplete);
    obj_before->Shown(true);
    // Below the first tier there is nothing reached to describe, so the current texts stay empty
    // and the next tier is 1.
    const int32_t reached = state.isComplete ? state.tiers : state.current, next = state.isBelowFirst ? 1 : state.next;
    txtCurrentEquipLv->text = state.isBelowFirst ? "" : tier(state.isComplete ? state.next : reached);
    txtNextEquipLv->text = tier(next);
    txtCurrentEquipPro->text = state.isBelowFirst ? "" : Gains(state, reached);
    txtNextEquipPro->text = state.isComplete || state.range < 1 ? "" : Gains(state, next);
}

void EquipMasterController::UpdateUI()
{
    // Every page gets the data, not just the one on the first tab, so switching tabs needs no
    // further update.
    tabController->OnSwitchTab(0);
    for (const auto& page : pages)
        page->Data(data);
}

/// Compares a piece before and after its level has risen.
void EquipUpLvSucceedController::UpdateUI()
{
    const auto before = (*data)["user_equip_pre"].Record<User_equip>(), after = (*data)["user_equip"].Record<User_equip>();
    // Both records are needed for the comparison. If one is missing, the labels keep what they
    // had.
    if (!before || !after)
        return;
    txtLv[0]->text = Language::Get(12025, { std::to_string(before->lv) }); // "Level #"
    txtLv[1]->text = std::to_string(after->lv);
    const auto gains = after->Property().ToDictionary();
    std::vector<std::string> left, right;
    for (const auto& [name, value] : before->Property().ToDictionary()) {
        const auto found = std::ranges::find(gains, name, [](const auto& entry) { return entry.first; });
        left.push_back(fmt::format("{}: {}", name, value));
        // The two columns are separate labels and line up only if they have the same number of
        // lines. An attribute that is missing afterwards therefore adds a space on the right
        // instead of being skipped.
        right.push_back(found == gains.end() ? " " : found->second);
    }
    txtProp[0]->text = values::Join(left, "\n");
    txtProp[1]->text = values::Join(right, "\n");
    txtCritNumCoin->text = "";
    const auto* reply = (*data)["json"].Value<json::object>();
    const std::pair<const char*, int32_t> lines[] { { "crit", 12023 }, { "costGold", 12024 } }; // numbers of texts
    // Only keys that the reply contains add a line: with "costGold" but no "crit" there is one.
    // Without a reply object the text stays empty.
    for (const auto& [key, text] : lines)
        if (const json::value* value = reply ? reply->if_contains(key) : nullptr)
            txtCritNumCoin->text += Language::Get(text, { values::TextForm(*value) }) + "\n";
}
