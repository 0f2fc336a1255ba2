#pragma once

#include "platform/component.h"
#include "platform/guid.h"
#include "platform/orderedmap.h"

#include <glm/gtc/quaternion.hpp>

namespace Tidewell {

/// Where a player's figure appears. Angles are in degrees.
struct SmartPlayerSpawnPoint {
    glm::vec3 playerSpawnPosition { 0 }, playerSpawnRotation { 0 };
};

/// Brings players back to where they were. It stores a spawn point for each player on this device, and creates their figures there when the
/// scene is loaded.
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

    /// Creates the player's figure at its stored spawn point. Returns null if there is none.
    Ref<GameObject> SpawnPlayer(const std::string& playerId);
    Ref<GameObject> SpawnPlayer(const Transform& place);
    void SaveSpawnPointsToPrefs() const;
    /// Loads the stored spawn points and creates a player at each of them.
    void GetSpawnPointsFromPrefs();

    std::string playerTempletToSpawn; // template of a player's figure
    bool spawnPlayerIfNoSpawnPointsFound = true;
    Ref<Transform> defaultPlayerSpawnPoint; // where the figure appears if no spawn point is stored; null: the spawner's own position

private:
    void OnCreate() override { GetSpawnPointsFromPrefs(); }
    void OnStart() override;
    void OnDestroy() override { SaveSpawnPointsToPrefs(); }

    OrderedMap<std::string, SmartPlayerSpawnPoint> playerSpawnDictionary; // by the player's id
};

/// Component of a player's figure. Stores its position in the scene's SmartPlayerSpawner when a key is pressed.
class SmartPlayerSpawnSetter : public Component {
public:
    /// Stores the player's spawn point and, if there is a template for that, marks it in the scene.
    void SetPlayerSpawnPoint(const glm::vec3& position);
    bool CanSetPlayerSpawnPoint() const { return hasResourcesToSetSpawnPoint; }

    Ref<Transform> linkedPlayerTransform; // the object whose position is stored; by default this one
    std::string saveSpawnPointKeycode; // name of a button in the keyboard's map
    bool hasResourcesToSetSpawnPoint = true;
    bool useRaycastToCheck = true; // true: stores the point that the camera looks at instead of the figure's position
    std::string templetToSpawnAtPlayerSpawnPoint; // template of an object that marks the stored point; may be empty
    bool destroyOldSpawnPoints = true; // true: removes the marks of earlier points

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
