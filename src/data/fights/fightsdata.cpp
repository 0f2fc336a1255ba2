/*
 * Turns the JSON description of a stage into fights, waves, traps and enemies. The RECORD blocks
 * map keys to fields through small readers, while FightsData, FightData::Update and the
 * constructors of FightWave and FightTrap build the nested lists. Some lists are also kept as raw
 * JSON beside the parsed ones. Values that depend on a whole list, such as part indices, boss
 * music and the camera default, are derived only after that list is filled.
 */
#include "data/fights/fightsdata.h"

#include "data/base/keys.h"

#include <set>

namespace {

bool IsOne(const json::value& from) { return values::Int(from) == 1; }

/// Reads a position such as "3", "3,4" or "3,4,5"; missing coordinates are 0.
glm::vec3 Place(const json::value& from)
{
    // An empty part counts as 0 and parts after the third are ignored, so "3,,5" gives (3, 0, 5).
    const std::vector<std::string> parts = values::SplitAll(values::Text(from));
    glm::vec3 place(0);
    for (size_t i = 0; i < parts.size() && i < 3; ++i)
        place[int(i)] = parts[i].empty() ? 0 : values::ParseFloat(parts[i]);
    return place;
}

/// Reads a position that counts only with all three coordinates. Otherwise no place is given.
glm::vec3 WholePlace(const json::value& from) { return values::SplitAll(values::Text(from)).size() == 3 ? Place(from) : FightEnemy().RP; }

std::vector<int32_t> Ids(const json::value& from) { return values::Numbers(values::TextForm(from)); }

std::string JsonText(const json::value& from) { return json::serialize(from); }

std::vector<std::string> Names(const json::value& from)
{
    std::vector<std::string> names;
    for (const json::value& name : from.as_array())
        names.push_back(values::TextForm(name));
    return names;
}

template <class T>
Ptr<T> Made(const json::value& from)
{
    return NewRecord<T>(from);
}

template <class T>
std::vector<Ptr<T>> ListOf(const json::object& from, std::string_view key)
{
    std::vector<Ptr<T>> list;
    // A missing key or a value that isn't an array gives an empty list, so optional groups need no
    // check by the caller.
    if (const json::value* rows = from.if_contains(key); rows && rows->is_array()) {
        for (const json::value& row : rows->get_array())
            list.push_back(NewRecord<T>(row));
    }
    return list;
}

std::vector<json::value> Values(const json::value& from)
{
    return from.is_array() ? std::vector<json::value>(from.get_array().begin(), from.get_array().end()) : std::vector<json::value>();
}

/// Stores in each enemy its index in the list.
void Number(const std::vector<Ptr<FightEnemy>>& enemies)
{
    for (size_t i = 0; i < enemies.size(); ++i)
        enemies[i]->partWave = int32_t(i);
}

}

RECORD(ChangePro) { KEYS(ParsedFloat, interval, atkR); }

RECORD(FightEnemy)
{
    KEYS(Int, eid);
    KEYS(IsOne, isEnemy);
    KEYS(Int, phase, ai, num, lv);
    KEYS(ParsedFloat, delay, size);
    KEYS(Int, pos);
    KEYS(Place, posOffsets);
    KEYS(Int, skillLv);
    KEYS(IsOne, keepPro);
    KEYS(ParsedFloat, hpR, atkR, defWR, defMR, recR);
    KEYS(IsOne, boss);
    KEYS(Int, hpNum, awards);
    // These two keys are spelled differently from their fields, so KEY takes the name in the JSON
    // separately.
    KEY("massLowLimit", Int, massLowerlimit);
    KEY("massUpLimit", Int, massUpperLimit);
    KEYS(WholePlace, RP);
    KEYS(IsOne, isForwardInSrart);
    KEYS(Ids, unUseSkills);
    KEYS(JsonText, buffChange, cameraLimit);
    KEYS(IsOne, isInitBeforeWarning, cameraAnimator);
    KEYS(Made<ChangePro>, changePro);
    KEYS(ParsedFloat, disForWild);
    KEYS(IsOne, dieDisappear);
}

RECORD(FightThing)
{
    KEYS(Text, key);
    KEYS(ParsedFloat, x, z, size);
    KEYS(ParsedInt, pos);
}

RECORD(SceneAppearVo)
{
    KEYS(Text, sceneAppear, cameraAnimator);
    KEYS(Place, pos);
}

// Only the plain fields are listed here. Update builds the waves, traps and things itself.
RECORD(FightData)
{
    KEYS(Text, scene);
    KEYS(Int, enemyFight);
    KEYS(ParsedFloat, enemyFightRatio);
    KEYS(IsOne, changePlay, siege, startZoom);
    KEYS(Names, resources);
    KEYS(Made<SceneAppearVo>, sceneAppearVo);
    KEYS(IsOne, isCameraLockEnemy, isWildBoar);
}

// The wave's own "bgm" is read last, so that it replaces the one in "waveInfo".
FightWave::FightWave(const json::object& from, bool isFirst)
    : isFirst(isFirst)
{
    const json::value* info = from.if_contains("waveInfo");
    // Without "waveInfo" the first pointer is null and that round is skipped.
    for (const json::object* place : { info ? &info->as_object() : nullptr, &from }) {
        if (const json::value* named = place ? place->if_contains("bgm") : nullptr)
            bgm = values::Text(*named);
    }
    if (const json::value* id = from.if_contains("wId"))
        waveId = values::Int(*id);
    // "enemys" is read with `at`, so a wave must have this key, even if its array is empty. The
    // allies and buildings below may be missing.
    listEnemyJson = Values(from.at("enemys"));
    listEnemy = ListOf<FightEnemy>(from, "enemys");
    listFriendEnemy = ListOf<FightEnemy>(from, "friendenemys");
    listSelfBuildings = ListOf<FightEnemy>(from, "selfbuildings");

    // Allies and buildings aren't numbered; their `part` and `partWave` keep the default 0.
    Number(listEnemy);
    std::set<float> delays; // enemies with the same delay form one part of the wave
    for (const Ptr<FightEnemy>& enemy : listEnemy) {
        // One entry can stand for several enemies, so this sums `num` instead of counting entries.
        numEnemy += enemy->num;
        delays.insert(enemy->delay);
    }
    parts.assign(delays.begin(), delays.end());
    // This needs a second pass, as an index is final only when all delays are known. Delays of 5,
    // 0 and 5 give `parts` { 0, 5 } and the part indices 1, 0 and 1.
    for (const Ptr<FightEnemy>& enemy : listEnemy)
        enemy->part = int32_t(std::distance(delays.begin(), delays.find(enemy->delay)));
    // Has to follow the filling of `listEnemy`, which haveBoss searches. Music named in the JSON
    // takes precedence.
    if (haveBoss() && bgm.empty())
        bgm = "BgmBoss0";
}

int32_t FightWave::bossId() const
{
    const auto boss = std::ranges::find_if(listEnemy, [](const Ptr<FightEnemy>& enemy) { return enemy->boss; });
    return boss == listEnemy.end() ? 0 : (*boss)->eid;
}

FightTrap::FightTrap(const json::object& from)
    : listEnemy(ListOf<FightEnemy>(from, "traps"))
{
    if (const json::value* id = from.if_contains("tId"))
        trapId = values::Int(*id);
    Number(listEnemy);
}

void FightData::Update(const json::object& from)
{
    ListWaveJson = Values(from.at("wave"));
    listWave.clear();
    // The list is still empty when the first wave is constructed, so only that one gets `isFirst`.
    for (const json::value& wave : ListWaveJson)
        listWave.push_back(New<FightWave>(wave.as_object(), listWave.empty()));
    listTrap.clear();
    if (const json::value* traps = from.if_contains("trap")) {
        for (const json::value& trap : Values(*traps))
            listTrap.push_back(New<FightTrap>(trap.as_object()));
    }
    listThing = ListOf<FightThing>(from, "thing");
    if (const json::value* things = from.if_contains("thing"))
        ListThingJson = Values(*things);
    // isTowerDefense looks at `listWave`, so the waves must be read before this line. Fill must
    // come after it, or this default would overwrite the value from the JSON.
    isCameraLockEnemy = !isTowerDefense(); // the default, which Fill may change
    Fill(from);
}

bool FightData::isTowerDefense() const
{
    return std::ranges::any_of(listWave, [](const Ptr<FightWave>& wave) { return !wave->listSelfBuildings.empty(); });
}

int32_t FightData::bossId() const
{
    // A boss whose id is 0 counts as none, so the search goes on to the next wave.
    const auto wave = std::ranges::find_if(listWave, [](const Ptr<FightWave>& wave) { return wave->bossId() != 0; });
    return wave == listWave.end() ? 0 : (*wave)->bossId();
}

FightsData::FightsData(const json::object& from)
{
    const json::value* fights = from.if_contains("fights");
    if (fights)
        listFightsJons = Values(*fights);
    // Without "fights" the loop runs once over the object itself, and `listFightsJons` stays
    // empty.
    for (const json::value& fight : fights ? listFightsJons : std::vector<json::value> { from })
        listFights.push_back(NewRecord<FightData>(fight));
}
