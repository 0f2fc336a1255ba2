#pragma once

#include "data/base/record.h"

#include <glm/glm.hpp>
#include <optional>

// What a stage's row of base_fight says of its fights. Flags are on only at 1.

/// How an enemy changes while the fight goes on.
struct ChangePro : Record<ChangePro> {
    float interval = 0, atkR = 0;
};

/// One entry of a wave or a trap: so many enemies of a kind, when and where they come, and how strong they are.
struct FightEnemy : Record<FightEnemy> {
    int32_t eid = 0;
    bool isEnemy = true;
    int32_t phase = 1, ai = 0, num = 1, lv = 1;
    float delay = 0, size = 1;
    int32_t pos = 2;
    glm::vec3 posOffsets { 0 };
    int32_t skillLv = 1;
    bool keepPro = false;
    float hpR = 1, atkR = 1, defWR = 1, defMR = 1, recR = 1;
    bool boss = false;
    int32_t hpNum = 1, awards = -1;
    float massLowerlimit = -.1f, massUpperLimit = .1f;
    glm::vec3 RP { std::numeric_limits<float>::infinity(), 0, 0 };
    bool isForwardInSrart = true;
    std::vector<int32_t> unUseSkills;
    std::string buffChange, cameraLimit;
    bool isInitBeforeWarning = false, cameraAnimator = false;
    Ptr<ChangePro> changePro;
    float disForWild = 46;
    bool dieDisappear = true;

    /// Enemies of one delay are one part of the wave.
    int32_t part = 0;
    /// The place in the wave's or the trap's list.
    int32_t partWave = 0;
};

struct FightWave {
    FightWave(const json::object& from, bool isFirst);

    /// The first boss, or 0.
    int32_t bossId() const;
    bool haveBoss() const { return bossId() > 0; }

    bool isFirst = false;
    std::string bgm;
    int32_t waveId = -1;
    std::vector<Ptr<FightEnemy>> listEnemy, listFriendEnemy, listSelfBuildings;
    std::vector<json::value> listEnemyJson;
    /// The delays of the enemies, each once, the shortest first.
    std::vector<float> parts;
    int32_t numEnemy = 0;
};

struct FightTrap {
    explicit FightTrap(const json::object& from);

    int32_t trapId = -1;
    std::vector<Ptr<FightEnemy>> listEnemy;
};

/// Something that lies in the scene.
struct FightThing : Record<FightThing> {
    std::string key;
    float x = std::numeric_limits<float>::infinity(), z = 0, size = 1;
    int32_t pos = 8;
};

struct SceneAppearVo : Record<SceneAppearVo> {
    std::string sceneAppear, cameraAnimator;
    glm::vec3 pos { 0 };
};

struct FightData : Record<FightData> {
    /// Whether the player has buildings of their own.
    bool isTowerDefense() const;
    /// The first boss of all waves, or 0.
    int32_t bossId() const;
    bool haveBoss() const { return bossId() > 0; }

    std::string scene;
    float enemyFightRatio = 0;
    int32_t enemyFight = 0;
    bool changePlay = false, siege = false, startZoom = true;
    std::vector<std::string> resources;
    Ptr<SceneAppearVo> sceneAppearVo;
    std::vector<Ptr<FightWave>> listWave;
    std::vector<Ptr<FightTrap>> listTrap;
    std::vector<Ptr<FightThing>> listThing;
    bool isCameraLockEnemy = true, isWildBoar = false;
    std::vector<json::value> ListWaveJson, ListThingJson;

    void Update(const json::object& from);
};

/// All fights of a stage: the objects of "fights", or the object itself is the only one.
struct FightsData {
    FightsData() = default;
    explicit FightsData(const json::object& from);

    std::vector<Ptr<FightData>> listFights;
    std::vector<json::value> listFightsJons;
};
