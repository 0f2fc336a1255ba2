#pragma once

#include "platform/component.h"
#include "platform/guid.h"
#include "platform/orderedmap.h"

#include <glm/gtc/quaternion.hpp>

namespace Tidewell {

/// Where a player comes into the scene. Angles are degrees.
struct SmartPlayerSpawnPoint {
    glm::vec3 playerSpawnPosition { 0 }, playerSpawnRotation { 0 };
};

/// Brings players back to where they were: it keeps a point for each on this device, and makes their figures there when its scene comes.
class SmartPlayerSpawner : public Component {
public:
    void AddPlayerSpawnPoint(const std::string& playerId, const glm::vec3& position, const glm::vec3& rotation = glm::vec3(0));
    void AddPlayerSpawnPoint(const std::string& playerId, const glm::vec3& position, const glm::quat& rotation);
    void AddPlayerSpawnPoint(const std::string& playerId, const Transform& place);
    bool HasPlayerSpawnPoint(const std::string& playerId) const { return playerSpawnDictionary.Find(playerId); }
    void RemovePlayerSpawnPoint(const std::string& playerId) { playerSpawnDictionary.Remove(playerId); }
    size_t AmountOfUniquePlayers() const { return playerSpawnDictionary.size(); }
    void ClearAllPlayerSpawnPoints() { playerSpawnDictionary = {}; }
    static void ClearAllPlayerSpawnPointsFromPrefs();

    Ref<GameObject> SpawnPlayer(const std::string& playerId);
    Ref<GameObject> SpawnPlayer(const Transform& place);
    void SaveSpawnPointsToPrefs() const;
    void GetSpawnPointsFromPrefs();

    std::string playerTempletToSpawn; // of a player's figure
    bool spawnPlayerIfNoSpawnPointsFound = true;
    Ref<Transform> defaultPlayerSpawnPoint; // an object of that id in the template; without one it is the spawner's own place

private:
    void OnCreate() override { GetSpawnPointsFromPrefs(); }
    void OnStart() override;
    void OnDestroy() override { SaveSpawnPointsToPrefs(); }

    OrderedMap<std::string, SmartPlayerSpawnPoint> playerSpawnDictionary; // by the player's id
};

/// Stands on a player's figure and keeps its place with the scene's spawner when a key is pressed.
class SmartPlayerSpawnSetter : public Component {
public:
    void SetPlayerSpawnPoint(const glm::vec3& position);
    bool CanSetPlayerSpawnPoint() const { return hasResourcesToSetSpawnPoint; }

    Ref<Transform> linkedPlayerTransform; // whose place is kept; its own if there is none
    std::string saveSpawnPointKeycode; // a button of the keyboard's map
    bool hasResourcesToSetSpawnPoint = true;
    bool useRaycastToCheck = true; // takes the point that the camera looks at, not where the figure stands
    std::string templetToSpawnAtPlayerSpawnPoint; // marks the place; empty for none
    bool destroyOldSpawnPoints = true; // only the last mark stays

private:
    void OnCreate() override;
    void OnStart() override;
    void OnFrame() override;

    std::string thisPlayerGuid;
    Ref<SmartPlayerSpawner> smartPlayerSpawner;
    std::vector<Ref<GameObject>> oldSpawnPointList;
    bool wasDown_ = false;
};

}
