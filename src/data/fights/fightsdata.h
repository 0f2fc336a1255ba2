#pragma once

#include "data/base/record.h"

#include <glm/glm.hpp>
#include <optional>

// The fights of a stage, read from the JSON text in its row of base_fight. Flags are true only for the value 1.

/// How an enemy changes during the fight.
struct ChangePro : Record<ChangePro> {
    float interval = 0, atkR = 0;
};

/// One entry of a wave or a trap: a number of enemies of one kind, when and where they appear, and how strong they are.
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
    glm::vec3 RP { std::numeric_limits<float>::infinity(), 0, 0 }; // infinity means that no place is given
    bool isForwardInSrart = true;
    std::vector<int32_t> unUseSkills;
    std::string buffChange, cameraLimit;
    bool isInitBeforeWarning = false, cameraAnimator = false;
    Ptr<ChangePro> changePro;
    float disForWild = 46;
    bool dieDisappear = true;

    /// Enemies with the same delay form one part of the wave; this is its index.
    int32_t part = 0;
    /// The index in the list of the wave or trap.
    int32_t partWave = 0;
};

/// A group of enemies that appear together, and the player's allies and buildings in it.
struct FightWave {
    FightWave(const json::object& from, bool isFirst);

    /// Returns the id of the first boss, or 0.
    int32_t bossId() const;
    bool haveBoss() const { return bossId() > 0; }

    bool isFirst = false;
    std::string bgm;
    int32_t waveId = -1;
    std::vector<Ptr<FightEnemy>> listEnemy, listFriendEnemy, listSelfBuildings;
    std::vector<json::value> listEnemyJson;
    /// The different delays of the enemies, the shortest first.
    std::vector<float> parts;
    int32_t numEnemy = 0;
};

/// A group of enemies for a trap in the scene.
struct FightTrap {
    explicit FightTrap(const json::object& from);

    int32_t trapId = -1;
    std::vector<Ptr<FightEnemy>> listEnemy;
};

/// An object that lies in the scene.
struct FightThing : Record<FightThing> {
    std::string key;
    float x = std::numeric_limits<float>::infinity(), z = 0, size = 1;
    int32_t pos = 8;
};

/// What the camera shows at the beginning of the fight.
struct SceneAppearVo : Record<SceneAppearVo> {
    std::string sceneAppear, cameraAnimator;
    glm::vec3 pos { 0 };
};

/// One fight of a stage: a scene with its waves, traps and objects.
struct FightData : Record<FightData> {
    /// Returns whether the player has buildings to defend.
    bool isTowerDefense() const;
    /// Returns the id of the first boss in all waves, or 0.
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

/// All fights of a stage. They are the entries of "fights", or if that is missing, the object itself is the only fight.
struct FightsData {
    FightsData() = default;
    explicit FightsData(const json::object& from);

    std::vector<Ptr<FightData>> listFights;
    std::vector<json::value> listFightsJons;
};
