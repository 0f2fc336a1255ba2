#include "battle/fighter/player.h"

#include "battle/ai/fightermind.h"
#include "battle/flow/fightrolevo.h"
#include "battle/flow/gameinfo.h"
#include "battle/net/utility.h"
#include "core/game/gamesetting.h"
#include "features/heroes/model/rolelooks.h"
#include "platform/stage/body.h"
#include "platform/world.h"

DESCRIBE(M::Battle::Player)
DESCRIBE(M::Battle::Enemy)
DESCRIBE(M::Battle::Boss)
DESCRIBE(M::Battle::LieutenantGeneral)
DESCRIBE(M::Battle::Summoner)
REMOTE(M::Battle::Player, RumqRPC_ShowWhiteShineEffect, Master)
REMOTE(M::Battle::Player, RumqRPC_ShowRedShineEffect, Master)
REMOTE(M::Battle::Boss, RumqRPC_ShowWhiteShineEffect, Master)
REMOTE(M::Battle::Boss, RumqRPC_ShowRedShineEffect, Master)

namespace M::Battle {

namespace {

/// Forbids a fighter to change camera, background and speed with its moves. Only heroes and bosses may.
void LeaveThePictureAlone(CharacterInfo& info)
{
    info.canUseInGameEvent = info.canUseAlterSceneBackGround = info.canUseSlowMotionEffect = info.canUseCinematicOptions = false;
}

constexpr glm::vec3 whiteShine = stage::Body::white, redShine { 1, .16f, .1f };

/// A blow lights the fighter up: red if it can't stand any more, otherwise white.
void Shine(const Character& fighter, const glm::vec3& color)
{
    const Ref<stage::Body> body = fighter.object->Find<stage::Body>();
    if (!body)
        return;
    body->flashColor = color;
    fighter.world.tweens.Kill(*body, "shine");
    fighter.world.tweens
        .Value(*body, 0, 1, 0.35, [body](float share) { body->flash = std::min(1.f, 1.5f * (1 - share * share * (3 - 2 * share))); })
        .With(Ease::Linear)
        .Id("shine")
        .Then(*body, [body] { body->flashColor = stage::Body::white; });
}

}

void Player::InitOwnData()
{
    ResetData();
    ShowDefaultClip();
    ApplyTag();
    if (m_stageObjectTag != BaseClass::StageObjectTag::Player)
        ControlsScript()->introPlayed = true;
    ResetAI();
}

void Player::InitAI(const std::string& tree) { FighterMind::Of(*object)->InitPlayer(tree); }

static std::string TreeOf(int32_t viewId)
{
    const Ref<RoomView> view = M_Utility::FindRoomnetView(viewId);
    return view ? view->object->name : "";
}

void Player::RumqRPC_InitAI(int32_t viewId) { InitAI(TreeOf(viewId)); }
void Summoner::RumqRPC_InitAI(int32_t viewId) { InitAI(TreeOf(viewId)); }

void Player::ResetAI()
{
    Character::ResetAI();
    isStopAi = false;
    if (GameInfo::hasAutoAi())
        SetAutoAI(true);
    // Whether the player's own hero walks by itself is the player's choice; all others do.
    if (FighterMind* mind = AiContrl(); mind && Tag() != BaseClass::StageObjectTag::Player && !isSteered)
        mind->Drive(true);
}

void Player::StopAI()
{
    Character::StopAI();
    isStopAi = true;
    if (FighterMind* mind = AiContrl())
        mind->Drive(false);
}

void Player::OpenAutoAI(bool value)
{
    Character::OpenAutoAI(value);
    if (!isStopAi)
        SetAutoAI(value);
}

void Player::SetAutoAI(bool value)
{
    const int32_t mode = value ? Settings::GameSetting::AutoAiMode() : 0;
    ChangeAI("Player" + std::to_string(mode));
    if (FighterMind* mind = AiContrl(); mind && (!value || mode != 0))
        mind->Drive(value);
}

void Player::WhiteShine() { Everywhere(*this, &Player::RumqRPC_ShowWhiteShineEffect); }
void Player::RedShine() { Everywhere(*this, &Player::RumqRPC_ShowRedShineEffect); }

/// On each machine, only its own player's hero lights up.
void Player::RumqRPC_ShowWhiteShineEffect()
{
    if (Tag() == BaseClass::StageObjectTag::Player)
        Shine(*this, whiteShine);
}

void Player::RumqRPC_ShowRedShineEffect()
{
    if (Tag() == BaseClass::StageObjectTag::Player)
        Shine(*this, redShine);
}

void Enemy::InitOwnData()
{
    characterInfo->ForgetUsedMoves(); // it may come from its pool
    LeaveThePictureAlone(*characterInfo);
    ResetData();
    ShowDefaultClip();
    ApplyTag();
    ControlsScript()->introPlayed = true;
    ResetAI();
    ControlsScript()->ResetStun();
}

void Boss::InitOwnData()
{
    Enemy::InitOwnData();
    characterInfo->canUseInGameEvent = characterInfo->canUseAlterSceneBackGround = characterInfo->canUseSlowMotionEffect
        = characterInfo->canUseCinematicOptions = true;
}

void Boss::WhiteShine() { Everywhere(*this, &Boss::RumqRPC_ShowWhiteShineEffect); }
void Boss::RedShine() { Everywhere(*this, &Boss::RumqRPC_ShowRedShineEffect); }
void Boss::RumqRPC_ShowWhiteShineEffect() { Shine(*this, whiteShine); }
void Boss::RumqRPC_ShowRedShineEffect() { Shine(*this, redShine); }

bool Summoner::Become(const FightRoleVo& data, int32_t hero)
{
    const Ptr<const CharacterInfo> known = fighters.Get(data.name);
    if (!known)
        return false;
    CharacterInfo info = *known;
    if (hero > 0)
        info.look = RoleLooks::Of(hero);
    object->name = fighter = data.name;
    SetCharacterInfo(info);
    return true;
}

void Summoner::InitOwnData()
{
    LeaveThePictureAlone(*characterInfo);
    ShowDefaultClip();
    ApplyTag();
    ControlsScript()->introPlayed = true;
    ResetData();
    ResetAI();
    ControlsScript()->ResetStun();
}

void Summoner::OnFrame()
{
    Character::OnFrame();
    const Ptr<FightRoleVo> data = fightRoleVo();
    if (data && data->startLifeTime > 0 && data->lifeTime > 0 && world.clock.Now() > data->startLifeTime + data->lifeTime)
        DoKill({});
}

}
