#pragma once

#include "battle/fighter/character.h"

namespace M::Battle {

/// A hero: the player's own, one of another player in a room, or an opponent in an arena.
class Player : public Character {
public:
    void InitAI(const std::string& tree) override;
    void ResetAI() override;
    void StopAI() override;
    void OpenAutoAI(bool value) override;
    /// Switches automatic fighting on or off, by changing to the behaviour tree that the player has chosen or, with false, to the one
    /// without own actions.
    void SetAutoAI(bool value);
    void RumqRPC_InitAI(int32_t viewId) override;
    void WhiteShine() override;
    void RedShine() override;
    /// The white and red flashes show only on the machine of the hero's own player.
    void RumqRPC_ShowWhiteShineEffect();
    /// Remote call: lets the hero flash in red, but only on the machine of its own player.
    void RumqRPC_ShowRedShineEffect();

    bool isSteered = false; // in a room: true while its player controls it

private:
    void InitOwnData() override;
};

/// An enemy, as described by a row of base_enemy.
class Enemy : public Character {
protected:
    void InitOwnData() override;
};

/// A boss. Unlike other enemies, its moves may change camera, background and speed.
class Boss : public Enemy {
public:
    void WhiteShine() override;
    void RedShine() override;
    void RumqRPC_ShowWhiteShineEffect();
    void RumqRPC_ShowRedShineEffect();

private:
    void InitOwnData() override;
};

/// An enemy commander below the boss.
class LieutenantGeneral : public Enemy { };

/// A fighter summoned by another one, often for a limited time.
class Summoner : public Character {
public:
    /// Takes over the figure and the moves of another kind of fighter. `hero` is the id in base_pet, or 0 for enemies. Returns false if
    /// that kind is unknown.
    bool Become(const FightRoleVo& data, int32_t hero);
    void RumqRPC_InitAI(int32_t viewId) override;

private:
    void InitOwnData() override;
    void OnFrame() override;
};

}
