#include "battle/fighter/moves/movesetscript.h"
#include "battle/flow/ingamemanager.h"
#include "battle/hud/attackbutton.h"
#include "battle/hud/ingameuimanager.h"
#include "battle/input/inputreferences.h"
#include "data/fights/fightrolevo.h"
#include "data/skills/records.h"
#include "data/skills/rows.h"

/// The part of InGameUIManager that assigns moves to the buttons of attacks, skills and the roll, and shows whether they can start.
namespace M::Battle {

namespace {

/// Puts the name of the pack in front of that of the picture.
std::string InPack(const std::string& pack, const std::string& picture)
{
    return picture.empty() ? "" : pack.empty() ? picture : pack + "/" + picture;
}

/// Returns the name of the first button that starts the move, or an empty string.
std::string KeyOf(const MoveInfo& move)
{
    if (move.buttonExecution.empty())
        return "";
    for (const Ptr<InputReferences>& input : StandardInputs()) {
        if (input->engineRelatedButton == move.buttonExecution.front() && !input->IsAxis())
            return input->inputButtonName;
    }
    return "";
}

/// Returns the picture of the move's skill or, without one, that of the move itself.
std::string IconOf(const MoveInfo& move, const FightRoleVo* data)
{
    const std::string id = move.CurrentDataID1();
    const Ptr<SkillData>* skill = data && !id.empty() ? data->skills.Find(id) : nullptr;
    const std::string icon = skill && (*skill)->us ? (*skill)->bs()->urlPic : move.moveIconName;
    return InPack(ConstUtility::BUNDLEICONSKILL, icon);
}

/// Shows the skill of the button's slot, and a hint if it can't be used yet.
void BindSkill(AttackButton& button, const FightRoleVo& data)
{
    const std::string id = button.slot >= 0 ? data.GetSkillBySlot(button.slot) : "";
    if (id.empty())
        return;
    const SkillData& skill = **data.skills.Find(id);
    if (!skill.iconUrl.empty())
        button.SetTexture(InPack(skill.iconPath.empty() ? skill.bgPath : skill.iconPath, skill.iconUrl));
    button.SetOverlays(InPack(skill.bgPath, skill.bg2Url), InPack(skill.bgPath, skill.bg3Url));
    button.SetUseless(skill.useless, skill.tipBtnInfo);
    button.tipInfo = skill.useless ? skill.tipInfo : "";
}

}

void InGameUIManager::SetAttackInfo(Character& character)
{
    const MoveSetScript& moves = *character.MoveSetScript();
    const Ptr<FightRoleVo> data = character.fightRoleVo();
    for (const Ref<AttackButton>& button : attackInfos) {
        button->tipInfo.clear();
        button->SetOverlays("", "");
        button->SetUseless(/*isUseless=*/false, "");
        if (button->slot < 0) {
            button->move = character.GetMove(button->moveName);
        } else {
            const auto found
                = std::ranges::find_if(moves.moves, [&](const Ptr<MoveInfo>& each) { return moves.GetSlot(each.get()) == button->slot; });
            button->move = found == moves.moves.end() ? nullptr : *found;
        }
        if (button->slot > 0) { // the skill in this slot decides; without one, the button does nothing
            button->moveName = button->move ? button->move->moveName : "";
            button->attackStr = button->move ? KeyOf(*button->move) : "";
        }
        button->SetTexture(button->move && button->useMoveIcon ? IconOf(*button->move, data.get()) : "");
        if (data)
            BindSkill(*button, *data);
    }
    SetRollInfo(character);
}

void InGameUIManager::SetRollInfo(Character& character)
{
    rollInfo->move = character.GetMove(rollInfo->moveName);
    if (rollInfo->move)
        rollInfo->SetTexture(rollInfo->useMoveIcon ? InPack(ConstUtility::BUNDLEICONSKILL, rollInfo->move->moveIconName) : "");
}

void InGameUIManager::UpdateSkillButton(Player& player)
{
    for (const Ref<AttackButton>& button : attackInfos)
        ShowButton(*button, player);
    SetRoll(player);
}

/// Updates whether the button is visible and usable, and how much of its cooldown is left.
void InGameUIManager::ShowButton(AttackButton& button, Player& player)
{
    const MoveSetScript& moves = *player.MoveSetScript();
    const MoveInfo* move = button.move.get();
    const bool isStopped
        = move && player.currentSubState() == Enums::SubStates::Stunned && !player.ValidateMoveExecution(move, player.GetLockTarget());
    const float left = player.characterInfo->GetLaveCD(button.moveName), full = player.characterInfo->GetCD(button.moveName);
    const bool isKnown = move && !moves.invalidMoveHashSet.contains(button.moveName);
    const bool isEmpty = !move && button.slot > 0 && button.tipInfo.empty(); // for example the weapon's button for the hero of a side story
    button.SetRoot(button.isEnabled && !isEmpty && (isKnown || left > 0 || !hidesUnknownMoves));
    button.ShowLackOfGauge(isKnown && !moves.HasEnoughGauge(move));
    button.Set_Alpha(!move || isStopped ? buttonAlpha : 1);
    if (!button.useCd)
        return;
    if (left > 0)
        return button.ShowCd(full > 0 ? left / full : 1, std::to_string(int32_t(std::ceil(left))));
    if (!isKnown)
        return button.HideCd();
    const bool lacksTarget = move->selfConditions.requiredTarget && !player.GetCurrentLockTarget();
    if (lacksTarget || !player.ValidadeConditionRequiredMoveInfo(move->selfConditions, player.characterInfo.get()))
        return button.ShowCd(1, ""); // covers the whole button
    button.EndCd();
}

/// Updates the button of the roll. It shows how many stored uses are left, and when the next one is restored.
void InGameUIManager::SetRoll(Player& player)
{
    const MoveInfo* move = rollInfo->move.get();
    rollInfo->SetRoot(move && rollInfo->isEnabled);
    if (!move)
        return;
    CharacterInfo& info = *player.characterInfo;
    const int32_t charges = info.GetCurrentMoveTimes(rollInfo->moveName), most = info.GetMoveTimes(rollInfo->moveName);
    const float chargeTime = info.GetMoveTimesCD(rollInfo->moveName);
    if (charges < most)
        rollInfo->ShowCd(chargeTime > 0 ? 1 - info.GetCurrentMoveTimesCD(rollInfo->moveName) / chargeTime : 0, "");
    else
        rollInfo->EndCd();
    rollInfo->ShowCharges(charges);
    rollInfo->Set_Alpha(charges < 1 || player.IsDied() || !player.ValidateMoveExecution(move, player.GetLockTarget()) ? buttonAlpha : 1);
}

void InGameUIManager::EnableButtons(bool areOn)
{
    disabledPause = !areOn;
    for (const Ref<AttackButton>& button : object->FindAll<AttackButton>())
        button->touch = areOn ? Touchable::On : Touchable::Off;
}

Ref<AttackButton> InGameUIManager::GetAttackInfo(std::string_view moveName) const
{
    if (moveName == "Roll")
        return rollInfo;
    const auto found
        = std::ranges::find(attackInfos, moveName, [](const Ref<AttackButton>& each) { return std::string_view(each->moveName); });
    return moveName.empty() || found == attackInfos.end() ? nullptr : *found;
}

bool InGameUIManager::CanUseMove(const std::string& moveName) const
{
    const Ref<AttackButton> button = moveName == "Roll" ? rollInfo : GetAttackInfo(moveName);
    const Ref<Player> player = InGameManager::IsValid() ? InGameManager::I()->player : nullptr;
    return button && button->move && player && player->ValidateMoveExecution(button->move.get(), player->GetLockTarget());
}

}
