#include "battle/fighter/player.h"

#include "battle/ai/fightermind.h"
#include "battle/flow/gameinfo.h"
#include "battle/net/utility.h"
#include "data/fights/fightrolevo.h"
#include "data/heroes/rolelooks.h"
#include "data/options/gamesetting.h"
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

/// Prevents the fighter's moves from changing camera, background and speed. Only heroes and bosses may do that.
void LeaveThePictureAlone(CharacterInfo& info)
{
    info.canUseInGameEvent = info.canUseAlterSceneBackGround = info.canUseSlowMotionEffect = info.canUseCinematicOptions = false;
}

constexpr glm::vec3 whiteShine = stage::Body::white, redShine { 1, .16f, .1f };

/// Lets the fighter's figure flash in a colour: red after a blow that breaks its poise, otherwise white.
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

/// Prepares a hero for its life. Only the player's own heroes have an entrance.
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

/// Returns the name of the behaviour tree, which is that of the object with this view id.
static std::string TreeOf(int32_t viewId)
{
    const Ref<RoomView> view = M_Utility::FindRoomnetView(viewId);
    return view ? view->object->name : "";
}

void Player::RumqRPC_InitAI(int32_t viewId) { InitAI(TreeOf(viewId)); }
void Summoner::RumqRPC_InitAI(int32_t viewId) { InitAI(TreeOf(viewId)); }

/// Starts the hero's behaviour tree again, for automatic fighting if the player has chosen that.
void Player::ResetAI()
{
    Character::ResetAI();
    isStopAi = false;
    if (GameInfo::hasAutoAi())
        SetAutoAI(true);
    // The player's own hero walks by itself only if the player wants it; all other heroes always do.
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

/// With true, the hero fights automatically and ignores its controls.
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

/// Lets the hero's figure flash in white, on the screen of the player who controls it.
void Player::WhiteShine() { Everywhere(*this, &Player::RumqRPC_ShowWhiteShineEffect); }
/// Lets the hero's figure flash in red, on the screen of the player who controls it.
void Player::RedShine() { Everywhere(*this, &Player::RumqRPC_ShowRedShineEffect); }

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

/// Prepares an enemy for its life. It has no entrance.
void Enemy::InitOwnData()
{
    characterInfo->ForgetUsedMoves(); // it may have been reused from the pool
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

/// Prepares a summoned fighter for its life. It has no entrance.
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

/// Kills the summoned fighter when its time is over.
void Summoner::OnFrame()
{
    Character::OnFrame();
    const Ptr<FightRoleVo> data = fightRoleVo();
    if (data && data->startLifeTime > 0 && data->lifeTime > 0 && world.clock.Now() > data->startLifeTime + data->lifeTime)
        DoKill({});
}

}
