/*
 * Keeps one spawn point per player id and creates players' figures at these points. The spawner
 * holds the points in a dictionary, and copies them to and from the preferences only when its load
 * and save methods are called. The setter gives this machine's player a lasting id and, at a key
 * press, writes a new point into the spawner's dictionary. Such a point is lost at the end of the
 * program unless it is saved afterwards.
 */
#include "battle/actors/things/playerspawner.h"

#include "core/log.h"
#include "core/prefs.h"
#include "platform/bodies/space.h"
#include "platform/stage/set.h"
#include "platform/ui/keymap.h"
#include "platform/ui/templates.h"
#include "platform/world.h"

DESCRIBE(Tidewell::SmartPlayerSpawner, playerTempletToSpawn, spawnPlayerIfNoSpawnPointsFound, defaultPlayerSpawnPoint)
DESCRIBE(Tidewell::SmartPlayerSpawnSetter, linkedPlayerTransform, saveSpawnPointKeycode, hasResourcesToSetSpawnPoint, useRaycastToCheck,
    templetToSpawnAtPlayerSpawnPoint, destroyOldSpawnPoints)

namespace Tidewell {

namespace {

constexpr const char *countKey = "NUM_SPAWNPOINTS", *ownKey = "PlayerGUID";

// Numbers the entries of a saved list: the head "SPAWNPOS_X_" and 0 give "SPAWNPOS_X_0".
std::string Key(const char* head, size_t number) { return fmt::format("{}{}", head, number); }

// The order x, y, z must match the vector's components, because the loops use one index for both.
constexpr std::array positionKeys { "SPAWNPOS_X_", "SPAWNPOS_Y_", "SPAWNPOS_Z_" };
constexpr std::array rotationKeys { "SPAWNROT_X_", "SPAWNROT_Y_", "SPAWNROT_Z_" };

/// Brings each angle into the range from 0 to 360 degrees.
glm::vec3 Normal(glm::vec3 angles)
{
    // Rounding down also handles negative angles: -90 / 360 gives -1, so the result is 270. A full
    // 360 becomes 0.
    for (int i = 0; i < 3; ++i)
        angles[i] -= 360 * std::floor(angles[i] / 360);
    return angles;
}

}

void SmartPlayerSpawner::AddPlayerSpawnPoint(const std::string& playerId, const glm::vec3& position, const glm::vec3& rotation)
{
    // A second point for the same player replaces the first.
    playerSpawnDictionary[playerId] = { position, Normal(rotation) };
}

void SmartPlayerSpawner::AddPlayerSpawnPoint(const std::string& playerId, const glm::vec3& position, const glm::quat& rotation)
{
    // The angles come in radians, but points store degrees.
    AddPlayerSpawnPoint(playerId, position, glm::degrees(glm::eulerAngles(rotation)));
}

void SmartPlayerSpawner::AddPlayerSpawnPoint(const std::string& playerId, const Transform& place)
{
    AddPlayerSpawnPoint(playerId, place.WorldPosition(), glm::quat_cast(glm::mat3(place.Matrix())));
}

Ref<GameObject> SmartPlayerSpawner::SpawnPlayer(const std::string& playerId)
{
    const SmartPlayerSpawnPoint* point = playerSpawnDictionary.Find(playerId);
    if (!point) {
        spdlog::warn("No player spawn point found for guid: {}", playerId);
        return nullptr;
    }
    const Ref<GameObject> made = templates.Make(playerTempletToSpawn, world);
    made->transform->position = point->playerSpawnPosition;
    // Turns the stored degrees back into the radians that the quaternion needs.
    made->transform->rotation = glm::quat(glm::radians(point->playerSpawnRotation));
    return made;
}

Ref<GameObject> SmartPlayerSpawner::SpawnPlayer(const Transform& place)
{
    const Ref<GameObject> made = templates.Make(playerTempletToSpawn, world);
    made->transform->position = place.WorldPosition();
    made->transform->rotation = glm::quat_cast(glm::mat3(place.Matrix()));
    return made;
}

/// Creates the player's figure at the default place if no spawn point is stored.
void SmartPlayerSpawner::OnStart()
{
    // Without a default place, the spawner's own transform serves.
    if (spawnPlayerIfNoSpawnPointsFound && AmountOfUniquePlayers() == 0)
        SpawnPlayer(defaultPlayerSpawnPoint ? *defaultPlayerSpawnPoint : *transform);
}

void SmartPlayerSpawner::GetSpawnPointsFromPrefs()
{
    const int count = Prefs().Get(countKey, 0);
    if (count <= 0)
        spdlog::warn("No saved spawnpoints found");
    // A negative count is cut to 0 before the conversion, which would otherwise turn it into a
    // huge unsigned number.
    for (size_t i = 0; i < size_t(std::max(0, count)); ++i) {
        const std::string id = Prefs().Get(Key("PLAYER_GUID_", i), std::string());
        glm::vec3 position { 0 }, rotation { 0 };
        for (int axis = 0; axis < 3; ++axis) {
            position[axis] = Prefs().Get(Key(positionKeys[size_t(axis)], i), 0.f);
            rotation[axis] = Prefs().Get(Key(rotationKeys[size_t(axis)], i), 0.f);
        }
        AddPlayerSpawnPoint(id, position, rotation);
        // Loading also creates a figure for each entry, so a second call creates the figures
        // again.
        SpawnPlayer(id);
    }
}

void SmartPlayerSpawner::SaveSpawnPointsToPrefs() const
{
    // Only entries below this count are read back. If three points were saved before and two are
    // saved now, the keys with number 2 remain but are ignored. The numbers follow the
    // dictionary's order and don't identify a player.
    Prefs().Set(countKey, int(playerSpawnDictionary.size()));
    size_t i = 0;
    for (const auto& [id, point] : playerSpawnDictionary) {
        Prefs().Set(Key("PLAYER_GUID_", i), id);
        for (int axis = 0; axis < 3; ++axis) {
            Prefs().Set(Key(positionKeys[size_t(axis)], i), point.playerSpawnPosition[axis]);
            Prefs().Set(Key(rotationKeys[size_t(axis)], i), point.playerSpawnRotation[axis]);
        }
        ++i;
    }
}

// Resetting the count is enough to hide the entries from loading. Their keys stay in the
// preferences, and the dictionary in memory keeps its points.
void SmartPlayerSpawner::ClearAllPlayerSpawnPointsFromPrefs() { Prefs().Set(countKey, 0); }

// SmartPlayerSpawnSetter: stores the position of a player's figure

void SmartPlayerSpawnSetter::OnCreate()
{
    // The id is created once and then reused, so points saved in an earlier run still belong to
    // this player.
    thisPlayerGuid = Prefs().Get(ownKey, std::string());
    if (thisPlayerGuid.empty())
        Prefs().Set(ownKey, thisPlayerGuid = NewGuid());
}

void SmartPlayerSpawnSetter::OnStart()
{
    smartPlayerSpawner = world.Find<SmartPlayerSpawner>();
    if (!smartPlayerSpawner)
        spdlog::error("Warning: No smart player spawner found in scene");
    if (!linkedPlayerTransform)
        linkedPlayerTransform = transform;
}

/// When the key is pressed, sets the spawn point where the camera looks, or at the linked player.
void SmartPlayerSpawnSetter::OnFrame()
{
    const bool isDown = keyboard.GetButton(saveSpawnPointKeycode);
    // The exchange comes first, so that the key's state is recorded in every frame. A held key
    // therefore sets one point, and the next one needs a release and a new press.
    if (std::exchange(wasDown_, isDown) || !isDown || !CanSetPlayerSpawnPoint())
        return;
    if (!useRaycastToCheck)
        return SetPlayerSpawnPoint((linkedPlayerTransform ? linkedPlayerTransform : transform)->WorldPosition());
    const auto& eyes = world.Get<stage::OnStage>().eyes;
    if (eyes.empty() || !eyes.back())
        return;
    constexpr float reach = 5;
    const glm::vec3 from = eyes.back()->transform->WorldPosition(), way = glm::normalize(eyes.back()->target - from);
    // The ray ends 5 units from the camera. If it hits nothing on the way, the old spawn point
    // stays.
    if (const auto hit = world.Get<bodies::Space>().Cast(bodies::Shape::Point(), from, way * reach, {}))
        SetPlayerSpawnPoint(hit->point);
}

void SmartPlayerSpawnSetter::SetPlayerSpawnPoint(const glm::vec3& position)
{
    if (!smartPlayerSpawner)
        return;
    smartPlayerSpawner->AddPlayerSpawnPoint(thisPlayerGuid, position);
    if (templetToSpawnAtPlayerSpawnPoint.empty())
        return;
    // The list is emptied before its marks are destroyed. If old marks are to be kept, the loop
    // gets an empty list, and the new mark joins the others. A mark may have disappeared by other
    // means, hence the test.
    for (const Ref<GameObject>& mark : destroyOldSpawnPoints ? std::exchange(oldSpawnPointList, {}) : std::vector<Ref<GameObject>>()) {
        if (mark)
            mark->Destroy();
    }
    const Ref<GameObject> mark = templates.Make(templetToSpawnAtPlayerSpawnPoint, world);
    mark->transform->position = position;
    oldSpawnPointList.push_back(mark);
}

}
