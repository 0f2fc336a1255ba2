/*
 * Keeps what the tasks of a behaviour tree share: whom the fighter hates, which moves it can
 * choose, whom it ignores and where it patrols. SearchSkill groups the moves by mode, and
 * FillMoveLists then derives the flat lists of attacks and skills from these groups. FindAction
 * first goes through RefreshActions, which repeats the search when the stance has changed. The
 * tables are plain containers, so pointers and indexes into them go stale once a table is
 * extended, sorted or rebuilt.
 */
#include "battle/ai/aidata.h"

#include "battle/fighter/character.h"
#include "battle/fighter/moves/movesetscript.h"
#include "battle/input/inputreferences.h"
#include "core/globaldata.h"
#include "core/log.h"
#include "data/fights/fightrolevo.h"
#include "platform/world.h"

using glm::vec3;
using M::Enums::ButtonPress;

namespace M::Battle {

namespace {

/// Returns the name of a button in the fighter's input, or an empty string for an unknown button.
std::string CheckButton(ButtonPress button)
{
    static const std::vector<Ptr<InputReferences>> inputs = StandardInputs();
    // The four directions share one name, so moves that start with Left and with Back both get
    // "direction".
    if (button == ButtonPress::Foward || button == ButtonPress::Back || button == ButtonPress::Left || button == ButtonPress::Right)
        return "direction";
    const auto found
        = std::ranges::find_if(inputs, [button](const auto& input) { return !input->IsAxis() && input->engineRelatedButton == button; });
    return found == inputs.end() ? "" : (*found)->inputButtonName;
}

/// Returns the distance in metres, or 0 if one of the objects is gone.
float Distance(const Ref<GameObject>& one, const Ref<GameObject>& other)
{
    return one && other ? glm::distance(one->transform->WorldPosition(), other->transform->WorldPosition()) : 0;
}

}

// Damage and hate

void DamageRecord::Add(double time, float damage)
{
    // Compares with the newest entry alone, so times must arrive in ascending order. Hits of 5 and
    // 7 at time 2.0 become one entry of 12.
    if (!hits.empty() && hits.back().first == time)
        hits.back().second += damage;
    else
        hits.emplace_back(time, damage);
}

float DamageRecord::Since(double time) const
{
    float sum = 0;
    // Walks back from the newest hit and stops at the first that isn't later than `time`. With
    // hits of 10, 5 and 8 at seconds 1, 2 and 3, Since(2) returns 8.
    for (auto hit = hits.rbegin(); hit != hits.rend() && hit->first > time; ++hit)
        sum += hit->second;
    return sum;
}

HateData::HateData(Ref<GameObject> seen)
    : obj(seen)
    , character(seen ? seen->Find<Character>() : nullptr)
{
}

// An object without a Character counts as gone too, so CleanHateData drops its entry even while
// the object is in view.
bool HateData::IsGone() const { return !obj || !character || character->IsDied() || !obj->ActiveInScene(); }

void AIData::InitHateData()
{
    for (const Ref<GameObject>& seen : SeeObjectList) {
        if (!seen)
            continue;
        // Looked up anew for each object, because emplace_back can move the entries in memory. A
        // known entry keeps its hits and damage.
        HateData* entry = GetHateData(seen);
        if (!entry)
            entry = &hateDataList.emplace_back(seen);
        entry->distance = Distance(myObj, seen);
    }
}

HateData* AIData::GetHateData(const Ref<GameObject>& who)
{
    const auto found = who ? std::ranges::find(hateDataList, who, &HateData::obj) : hateDataList.end();
    return found == hateDataList.end() ? nullptr : &*found;
}

void AIData::UpdateHateData(CharacterInfo& from, CharacterInfo& to, double now)
{
    // A hit from a dead attacker changes nothing, not even `isHurt`.
    if (!from.character || from.character->IsDied())
        return;
    HateData* entry = GetHateData(from.character->object);
    if (!entry)
        entry = &hateDataList.emplace_back(from.character->object);
    ++entry->damageTimes;
    // `to` must already hold this hit in lastDamageValue when the method is called.
    entry->lastDamageValue = to.lastDamageValue;
    entry->totalDamageValue += to.lastDamageValue;
    entry->distance = Distance(myObj, entry->obj);
    entry->damageDic.Add(now, to.lastDamageValue);
    isHurt = true;
}

void AIData::CleanHateData(const Ref<GameObject>& who)
{
    std::erase_if(hateDataList, [&who](const HateData& entry) { return entry.IsGone() || (who && entry.obj == who); });
}

void AIData::AimInstead(const Ref<GameObject>& before, const Ref<GameObject>& now)
{
    // Without this, `now` could end up with two entries, of which GetHateData would find just the
    // first. The entry of `before` keeps its hits and damage, and its old distance until the next
    // update.
    std::erase_if(hateDataList, [&now](const HateData& entry) { return entry.obj == now; });
    if (HateData* entry = GetHateData(before)) {
        entry->obj = now;
        entry->character = now->Find<Character>();
    }
}

void AIData::SortDistance() { std::ranges::stable_sort(hateDataList, {}, &HateData::distance); }
void AIData::SortDamageTimes() { std::ranges::stable_sort(hateDataList, std::ranges::greater(), &HateData::damageTimes); }

// The fighter's moves

void AIActionData::Add(const Ptr<MoveInfo>& move, float judgmentLength)
{
    if (!HasMove(move->moveName))
        moveList.push_back(move);
    // The first move with buttons decides them for the whole action; later moves of the same mode
    // don't add theirs.
    if (buttons.empty()) {
        for (const ButtonPress button : move->buttonExecution)
            buttons.push_back(CheckButton(button));
    }
    if (move->chargeMove && move->chargeTiming > 0.01f)
        pressTime = move->chargeTiming;
    // Comes after the charge time because it takes precedence: a move with a charge of 0.5 s and a
    // judgment length of 1.2 s is held for 1.2 s.
    if (!move->judgmentMove.empty())
        pressTime = judgmentLength;
    // The move added last decides autoSeek, whereas one looping move is enough for autoLoop.
    autoSeek = move->autoSeek;
    autoLoop |= move->canLoopMove;
}

bool AIActionData::HasMove(std::string_view moveName) const
{
    return std::ranges::any_of(moveList, [moveName](const Ptr<MoveInfo>& move) { return move->moveName == moveName; });
}

void AIData::InitJson(const std::string& data)
{
    if (hasJson || data.empty())
        return;
    boost::system::error_code error;
    const json::value parsed = json::parse(data, error);
    if (error || !parsed.is_object()) {
        spdlog::warn("the settings of a behaviour tree are no JSON object: {}", data);
        return;
    }
    jsonData = parsed.get_object();
    // Set only after successful parsing, so bad data doesn't block a later call, while good data
    // is kept for good.
    hasJson = true;
    if (const json::value* chance = jsonData.if_contains("SkillTotalChance"))
        SkillTotalChance = values::ParsedFloat(*chance);
}

void AIData::SearchSkill(bool checkFightData)
{
    ActionDic = {};
    checkFightData_ = checkFightData;
    const Ref<M::MoveSetScript> moves = myCharacter->MoveSetScript();
    if (!moves)
        return;
    // Remembered for RefreshActions. Without a move set this isn't reached, so a stance that
    // differs from the stored one leads to another search.
    stance_ = int32_t(myCharacter->characterInfo->currentCombatStance());
    const Ptr<FightRoleVo> fight = myCharacter->fightRoleVo();
    for (const Ptr<MoveInfo>& move : moves->moves) {
        if (move->moveMode.empty()) {
            if (GlobalData::I()->debugAIInfo)
                spdlog::info("{} moveMode is Null", move->moveMode);
            continue;
        }
        // Other moves pass without this check. If there is no combat data, no attack or skill
        // passes.
        if (checkFightData && (move->isAttack() || move->isSkill())) {
            const Ptr<SkillData>* skill = fight ? fight->skills.Find(move->CurrentDataID1()) : nullptr;
            if (!skill || (*skill)->useless)
                continue;
        }
        ActionDic[move->moveMode].Add(move, move->judgmentMove.empty() ? 0 : moves->GetAnimationLengh(move->judgmentMove));
    }
    FillMoveLists();
}

/// Fills the lists of single attacks and skills, for the tasks that choose by distance and by chance. Only moves that a button starts are
/// listed.
void AIData::FillMoveLists()
{
    AttackList.clear();
    SkillList.clear();
    for (const auto& [mode, action] : ActionDic) {
        for (const Ptr<MoveInfo>& move : action.moveList) {
            if ((!move->isAttack() && !move->isSkill()) || move->buttonExecution.empty())
                continue;
            AIMoveData data { .name = move->moveName, .button = CheckButton(move->buttonExecution.front()), .idStr = move->moveName };
            data.distance = move->attackDistance;
            // Length in seconds: 45 frames at 30 fps give 1.5. An fps of 0 counts as 1 to avoid a
            // division by zero.
            data.aniLength = float(move->totalFrames) / float(std::max(move->fps, 1));
            data.chance = float(move->effectiveScore);
            for (const FrameLink& link : move->frameLinks) {
                // Only a follower within the same action counts. The first link that has one
                // supplies the name and the frames; otherwise chainIdStr stays empty.
                const auto next
                    = std::ranges::find_if(link.linkableMoves, [&action](const std::string& name) { return action.HasMove(name); });
                if (next == link.linkableMoves.end())
                    continue;
                data.chainIdStr = *next;
                data.beginFrame = link.activeFramesBegin;
                data.endFrame = link.activeFramesEnd;
                break;
            }
            (move->isAttack() ? AttackList : SkillList).push_back(std::move(data));
        }
    }
    std::vector<std::string> followers;
    for (const AIMoveData& attack : AttackList)
        followers.push_back(attack.chainIdStr);
    // If A leads to B and B to C, the order B, A, C becomes A, B, C. In a closed loop nobody is
    // without a predecessor, so its attacks keep their order among themselves.
    std::ranges::stable_partition(AttackList, [&followers](const AIMoveData& attack) { // attacks that begin a chain come first
        return std::ranges::find(followers, attack.name) == followers.end();
    });
}

void AIData::RefreshActions()
{
    if (myCharacter && myCharacter->characterInfo && stance_ != int32_t(myCharacter->characterInfo->currentCombatStance()))
        SearchSkill(checkFightData_);
}

AIActionData* AIData::FindAction(const std::string& name)
{
    // May rebuild ActionDic, so a pointer from an earlier call must not be kept across this one.
    RefreshActions();
    return name.empty() ? nullptr : ActionDic.Find(name);
}

int32_t AIData::AttackIndex(std::string_view id) const
{
    const auto found = std::ranges::find(AttackList, id, &AIMoveData::idStr);
    return found == AttackList.end() ? -1 : int32_t(found - AttackList.begin());
}

int32_t AIData::AttackIndex(const MoveInfo* move) const { return move ? AttackIndex(move->moveName) : -1; }

// Ignored targets and patrols

void AIData::CleanIgnoreList()
{
    std::erase_if(IgnoreObjectList, [](const Ref<GameObject>& ignored) { return !ignored || !ignored->ActiveInScene(); });
}

void AIData::Ignore(const Ref<GameObject>& target)
{
    if (target && std::ranges::find(IgnoreObjectList, target) == IgnoreObjectList.end())
        IgnoreObjectList.push_back(target);
}

vec3 AIData::GetRandomGuidePos() const
{
    return guidePosList.empty() ? vec3(0) : guidePosList[myObj->world.random.Below(guidePosList.size())];
}

vec3 AIData::GetNextGuidePos(const vec3& from)
{
    // Squared distances suffice to find the minimum. For an empty list this yields the end, which
    // isn't dereferenced, as the size check below returns first.
    const auto nearest
        = std::ranges::min_element(guidePosList, {}, [&from](const vec3& place) { return glm::dot(place - from, place - from); });
    if (guidePosList.size() < 2)
        return vec3(0);
    const ptrdiff_t at = nearest - guidePosList.begin(), last = ptrdiff_t(guidePosList.size()) - 1;
    // Turns round at the end of the path. With three places, a fighter nearest to index 2 and
    // going forward switches to backward and gets index 1. At least two places are needed to keep
    // the index in range.
    if (at == (isForward ? last : 0))
        isForward = !isForward;
    return guidePosList[size_t(isForward ? at + 1 : at - 1)];
}

}
