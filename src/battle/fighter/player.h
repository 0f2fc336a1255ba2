#pragma once

#include "battle/fighter/character.h"

namespace M::Battle {

/// A fighter that is somebody's hero: the player's own, a comrade's, or an opponent's in an arena.
class Player : public Character {
public:
    void InitAI(const std::string& tree) override;
    void ResetAI() override;
    void StopAI() override;
    void OpenAutoAI(bool value) override;
    /// It fights by itself, as its player has set it, or only follows its controls.
    void SetAutoAI(bool value);
    void RumqRPC_InitAI(int32_t viewId) override;
    void WhiteShine() override;
    void RedShine() override;
    void RumqRPC_ShowWhiteShineEffect();
    void RumqRPC_ShowRedShineEffect();

    bool isSteered = false; // by its player, in a room

private:
    void InitOwnData() override;
};

/// A fighter of the tables.
class Enemy : public Character {
protected:
    void InitOwnData() override;
};

/// The strongest enemy of a stage, who may change how the fight is shown.
class Boss : public Enemy {
public:
    void WhiteShine() override;
    void RedShine() override;
    void RumqRPC_ShowWhiteShineEffect();
    void RumqRPC_ShowRedShineEffect();

private:
    void InitOwnData() override;
};

/// An enemy's second in command.
class LieutenantGeneral : public Enemy { };

/// A fighter that another one has called, perhaps only for a while.
class Summoner : public Character {
public:
    /// Takes the looks and moves of that fighter; `hero` is its row when it is one. False if nobody knows it.
    bool Become(const FightRoleVo& data, int32_t hero);
    void RumqRPC_InitAI(int32_t viewId) override;

private:
    void InitOwnData() override;
    void OnFrame() override;
};

}
