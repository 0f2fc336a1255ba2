#include "battle/actors/hits/hitboxesscript.h"
#include "battle/ai/siegecontroller.h"
#include "battle/fighter/characterbattledata.h"
#include "battle/fighter/moves/externalmoves.h"
#include "battle/fighter/moves/movesetscript.h"
#include "battle/flow/gamebattleinfo.h"
#include "battle/flow/gameinfo.h"
#include "battle/flow/ingamemanager.h"
#include "battle/input/inputcontroller.h"
#include "battle/input/ostrelcontroller.h"
#include "core/constutility.h"
#include "data/base/dataport.h"
#include "data/heroes/records.h"
#include "data/heroes/rolelooks.h"
#include "data/player/port.h"
#include "data/skills/records.h"
#include "data/skills/rows.h"
#include "platform/ui/templates.h"
#include "platform/values/lists.h"

using M::BaseClass::StageObjectTag;

/// The part of InGameManager that creates fighters and adds them to the battle.
namespace M::Battle {

namespace {

/// Adds an item to a list, unless it is in it already.
template <class List, class Item>
void AddNew(List& list, const Item& item)
{
    if (std::ranges::find(list, item) == list.end())
        list.push_back(item);
}

}

/// Sets the fighter's side and attributes.
void InGameManager::InitFighter(Character& fighter, const Ptr<FightRoleVo>& data, StageObjectTag tag)
{
    fighter.m_stageObjectTag = tag;
    fighter.Initialize();
    if (data)
        fighter.characterInfo->dataId = std::to_string(data->eid); // selects what the fighter says during the battle
    fighter.InitCharacterProperty(data);
    fighter.lifeLost = 0;
    if (GameInfo::gameBattleInfo)
        GameInfo::gameBattleInfo->AddRoleInfo(GameRunTime, fighter, fighter.object->tag);
}

namespace {

/// Sets the hero's figure and its stance, which determines its moves.
void SetHeroInfo(Player& hero, const Ptr<FightRoleVo>& data)
{
    const Ptr<const CharacterInfo> known = fighters.Get(hero.fighter);
    if (!known)
        return;
    CharacterInfo info = *known;
    if (data) {
        const Ptr<User_pet>& pet = data->userPet;
        info.look = pet ? RoleLooks::Of(*pet) : RoleLooks::Of(data->eid);
        info.dataId = std::to_string(data->eid);
        info.characterName = data->nameInfo;
        // The moves of the player's own role depend on its weapon; other heroes have only one stance.
        info.combatStance
            = data->mainRole && !data->changeRole ? Enums::CombatStances(std::max(data->career - 1, 0)) : Enums::CombatStances::Stance1;
    }
    hero.SetCharacterInfo(info);
    if (!data)
        return;
    // The skill of a weapon and the ultimate of a master bring their own moves. This must come after SetCharacterInfo, which creates the
    // hero's own copy of its moves.
    for (const auto& [id, skill] : data->skills) {
        const bool isTaught = data->mainRole && skill->us && skill->us->Type() == SkillType::Ultimate;
        if ((isTaught || skill == data->skillWeapon) && skill->bs())
            BattleUtility::ChangeExternalMoves(*hero.characterInfo, info.combatStance, id, skill->bs()->state_info);
    }
}

}

Ref<Player> InGameManager::MakeHero(
    const std::string& templet, const Ptr<FightRoleVo>& data, StageObjectTag tag, const std::string& externalAI)
{
    if (!templates.Has(templet) || !playerStart_) {
        spdlog::error("the hero '{}' can't come into the battle", templet);
        return nullptr;
    }
    const Ref<GameObject> made = templates.Make(templet, world);
    made->transform->position = playerStart_->WorldPosition();
    made->transform->rotation = playerStart_->rotation;
    const Ref<Player> hero = made->Find<Player>();
    if (!hero)
        return nullptr;
    hero->SetLocalIsActivated(true);

    SetHeroInfo(*hero, data);
    InitFighter(*hero, data, tag);
    if (externalAI.empty()) {
        // The names of these trees end with the number of the automatic mode. Player0 is for a hero whom the player controls.
        if (GameInfo::hasAutoAi()) {
            hero->InitAI("Player1");
            hero->InitAI("Player2");
        }
        hero->InitAI("Player0");
    } else {
        hero->InitAI(externalAI);
    }
    if (data)
        SkillSkillMoveSlot(*data, *hero);
    if (tag != StageObjectTag::Opponent && hero->characterInfo->characterBattleData)
        AllBattleData.push_back(hero->characterInfo->characterBattleData);
    made->Active(false);
    return hero;
}

Ref<Player> InGameManager::InitPlayer(const std::string& templet, const Ptr<FightRoleVo>& data)
{
    const Ref<Player> hero = MakeHero(templet, data, StageObjectTag::Player, "");
    if (!hero)
        return nullptr;
    hero->object->tag = ConstUtility::TagPlayer;
    SiegeController::Surround(*hero);
    AddNew(allList, Ref<Character>(hero));
    AddNew(players, hero);
    AddNew(playerTeamList, Ref<Character>(hero));

    const Ptr<FightRoleVo> petData = data ? GameInfo::GetCalledFightData(*data) : nullptr;
    const Ref<Player> called = petData ? MakeHero(petData->name, petData, StageObjectTag::Player, "") : nullptr;
    if (called) {
        called->object->tag = ConstUtility::TagPlayer;
        SiegeController::Surround(*called);
        AddNew(allList, Ref<Character>(called));
        AddNew(playerTeamList, Ref<Character>(called));
        playerPetDic.emplace_back(hero, called);
    }
    return hero;
}

Ref<Player> InGameManager::InitLieutenantPlayer(const std::string& templet, const Ptr<FightRoleVo>& data)
{
    lieutenantPlayer = MakeHero(templet, data, StageObjectTag::Friend, "3001"); // 3001 is a behaviour tree
    if (!lieutenantPlayer)
        return nullptr;
    lieutenantPlayer->object->tag = ConstUtility::TagFriend;
    lieutenantPlayer->characterInfo->militaryRank = "副将";
    AddNew(allList, Ref<Character>(lieutenantPlayer));
    return lieutenantPlayer;
}

Ref<Player> InGameManager::InitOpponent(const std::string& templet, const Ptr<FightRoleVo>& data, const std::string& ai)
{
    const Ref<Player> hero = MakeHero(templet, data, StageObjectTag::Opponent, ai.empty() ? "2000" : ai);
    if (!hero)
        return nullptr;
    // The opponent faces the player's hero at a distance of 20 metres.
    constexpr float apart = 20;
    hero->object->tag = ConstUtility::TagEnemy;
    hero->transform->position = playerStart_->WorldPosition() + playerStart_->rotation * glm::vec3(0, 0, apart);
    hero->transform->rotation = playerStart_->rotation * glm::angleAxis(glm::pi<float>(), glm::vec3(0, 1, 0));
    AddNew(allList, Ref<Character>(hero));
    AddNew(opponentList, Ref<Character>(hero));
    hero->object->Active(true);
    hero->StopAI();
    return hero;
}

void InGameManager::InitFriend(Character& fighter, const Ptr<FightRoleVo>& data, const std::string& ai)
{
    AddNew(allList, Ref<Character>(fighter));
    fighter.object->tag = ConstUtility::TagFriend;
    fighter.SetLocalIsActivated(true);
    auto* hero = dynamic_cast<Player*>(&fighter);
    if (hero)
        SetHeroInfo(*hero, data);
    InitFighter(fighter, data, StageObjectTag::Friend);
    if (hero && data)
        SkillSkillMoveSlot(*data, *hero);
    if (!ai.empty())
        fighter.InitAI(ai);
}

void InGameManager::InitEnemy(Character& fighter, const Ptr<FightRoleVo>& data, const std::string& ai, bool isInvincible)
{
    AddNew(allList, Ref<Character>(fighter));
    AddNew(enemyList, Ref<Character>(fighter));
    fighter.SetLocalIsActivated(!isInvincible);
    InitFighter(fighter, data, StageObjectTag::Opponent);
    fighter.InitAI(ai);
    if (fighter.characterInfo->characterBattleData)
        AllBattleData.push_back(fighter.characterInfo->characterBattleData);
    if (fighter.object->tag != ConstUtility::TagBoss)
        return;
    for (const int32_t id : values::Numbers(GameInfo::Started().bossBuffs))
        fighter.buff->AddBuff(Buff::SourceType::Scene, User_skill_buff(/*lv=*/1, id));
}

void InGameManager::InitSummoner(Character& master, Character& summoned, const Ptr<FightRoleVo>& data, const std::string& ai)
{
    AddNew(allList, Ref<Character>(summoned));
    summoned.SetLocalIsActivated(true);
    summoned.master(master);
    summoned.InitAI(ai);
    InitFighter(summoned, data, master.Tag());
}

void InGameManager::SkillSkillMoveSlot(const FightRoleVo& data, Player& hero)
{
    MoveSetScript& moves = *hero.MoveSetScript();
    for (const Ptr<MoveInfo>& move : moves.moves) {
        if (!move->isSkill())
            continue;
        bool isUsable = false;
        for (const auto& [id, skill] : data.skills) {
            const std::string state = skill->state.starts_with("W_Skill") ? "W_Skill" : skill->state;
            if (!skill->us || state.empty() || !move->moveName.starts_with(state))
                continue;
            isUsable = !skill->useless;
            if (state == move->moveName)
                moves.slotDict[move->moveName] = skill->us->pos;
        }
        if (!isUsable)
            moves.invalidMoveHashSet.insert(move->moveName);
    }
}

}
