#include "battle/hud/arrowcontroller.h"

#include "battle/actors/tagmanager.h"
#include "battle/actors/waves/spawnmanager.h"
#include "battle/fighter/character.h"
#include "battle/flow/ingamemanager.h"
#include "battle/hud/ingameuimanager.h"
#include "platform/stage/body.h"
#include "platform/stage/set.h"
#include "platform/vectors.h"
#include "platform/walk/mesh.h"
#include "platform/world.h"
#include "presentation/effects/effectmanager.h"

DESCRIBE(M::Battle::ArrowController)

namespace M::Battle {

using BaseClass::GetTargetType;
using BaseClass::TagManager;

namespace {

constexpr float markedRadius = 0.6f; // metres; for a body of this radius, the mark of a locked enemy has its normal size

/// Finds a path on the ground. Both ends may be up to two metres above it, as fighters can jump.
walk::Path PathTo(const World& world, const glm::vec3& from, const glm::vec3& to)
{
    return const_cast<World&>(world).Get<walk::Mesh>().Find(from, to, 2);
}

/// Returns a path only if it reaches the goal. A path that is shorter than the straight line can't be complete.
walk::Path WholePathTo(const World& world, const glm::vec3& from, const glm::vec3& to)
{
    const walk::Path path = PathTo(world, from, to);
    const bool arrives = path && glm::distance(from, path.corners.front()) + path.Length() > glm::distance(from, to) - 0.3f;
    return arrives ? path : walk::Path();
}

/// Converts a point to screen coordinates from -1 to 1. A point outside of the screen is moved to its border.
glm::vec2 InView(const stage::Camera& camera, const glm::vec3& point)
{
    const glm::vec3 ahead = glm::normalize(camera.target - camera.eye);
    const glm::vec3 right = glm::normalize(glm::cross(ahead, glm::vec3(0, 1, 0)));
    const glm::vec3 way = point - camera.eye;
    const float x = glm::dot(way, right), y = glm::dot(way, glm::cross(right, ahead));
    const float halfHeight = std::max(1e-4f, std::abs(glm::dot(way, ahead)) * std::tan(glm::radians(camera.angle) / 2));
    const glm::vec2 place { x / (halfHeight * camera.aspect), y / halfHeight };
    return place / std::max({ 1.f, std::abs(place.x), std::abs(place.y) });
}

}

void ArrowController::OnEnable()
{
    MessageBus::AddListener(ConstUtility::MESSAGEPLAYERCHANGED, *this, &ArrowController::OnPlayerChanged);
    MessageBus::AddListener(ConstUtility::MESSAGEFIGHTEND, *this, &ArrowController::OnFightEnd);
}

void ArrowController::OnDisable()
{
    MessageBus::RemoveListener(ConstUtility::MESSAGEPLAYERCHANGED, *this, &ArrowController::OnPlayerChanged);
    MessageBus::RemoveListener(ConstUtility::MESSAGEFIGHTEND, *this, &ArrowController::OnFightEnd);
    HideAll();
}

void ArrowController::OnPlayerChanged(const Message& message)
{
    if (const auto* hero = message.data.Value<Ref<Character>>())
        SetCharacter(*hero);
}

void ArrowController::SetCharacter(const Ref<Character>& character)
{
    mainCharacter_ = character ? character : InGameManager::IsValid() ? Ref<Character>(InGameManager::I()->player) : nullptr;
    if (!mainCharacter_)
        return;
    isRunning_ = true;
    if (!guideMark_ && Effect::EffectManager::IsValid())
        guideMark_ = Effect::EffectManager::I()->Create("GuideMark", { .at = mainCharacter_->transform->WorldPosition() });
}

void ArrowController::HideAll()
{
    isRunning_ = false;
    lockTarget_ = nullptr;
    RemoveArrows([](const ArrowItem&) { return true; });
    for (Ref<GameObject>* mark : { &guideMark_, &lockMark_ }) {
        if (const Ref<GameObject> shown = std::exchange(*mark, nullptr); shown && Effect::EffectManager::IsValid())
            Effect::EffectManager::I()->DestroyEffect(shown);
    }
    if (InGameUIManager::IsValid())
        InGameUIManager::I()->SetArrowActive(false);
}

/// Moves the marks with the hero in each frame, and looks for enemies ten times a second.
void ArrowController::OnAfterFrame()
{
    if (!isRunning_ || !mainCharacter_ || !mainCharacter_->PhysicsScript())
        return;
    FollowHero();
    sinceLook_ += world.clock.Delta();
    if (sinceLook_ > FindInterval) {
        sinceLook_ = 0;
        CheckGuide();
    }
    CheckLock();
    TurnArrows();
}

/// Returns where a fighter is drawn, which is between its last two physics steps. The rings on the ground have to use the same position.
static glm::vec3 SeenPlace(const GameObject& fighter)
{
    const Ref<stage::Body> body = fighter.Find<stage::Body>();
    return body ? body->Seen() : fighter.transform->WorldPosition();
}

/// Keeps this object and the mark below the hero at the hero's position, but on the ground while the hero is in the air.
void ArrowController::FollowHero()
{
    const glm::vec3 place = SeenPlace(*mainCharacter_->object);
    if (mainCharacter_->IsGrounded())
        guideHeight_ = place.y;
    object->transform->WorldPosition({ place.x, guideHeight_, place.z });
    if (guideMark_)
        guideMark_->transform->WorldPosition({ place.x, guideHeight_, place.z });
}

// The large arrow

/// Points the large arrow to the nearest enemy or, if there is none, to the next wave, and shows the small arrows.
void ArrowController::CheckGuide()
{
    const Ref<BaseClass::TagMark> own = mainCharacter_->m_targetController->CurrentTag();
    if (!own || !InGameUIManager::IsValid())
        return;
    const glm::vec3 here = transform->WorldPosition();
    Ref<BaseClass::StageObject> nearest;
    float least = std::numeric_limits<float>::max();
    Enemies all;
    const auto type = GetTargetType(GetTargetType::Opponent | GetTargetType::NoSelf | GetTargetType::Target);
    for (const Ref<BaseClass::TagMark>& mark : TagManager::I()->GetTargets(own, type)) {
        if (!mark->owner)
            continue;
        all.push_back(mark->owner);
        const glm::vec3 way = mark->owner->transform->WorldPosition() - here;
        if (const float distance = glm::dot(way, way); distance < least) {
            least = distance;
            nearest = mark->owner;
        }
    }
    ShowArrows(std::move(all));
    if (least < GuideRadius * GuideRadius)
        return InGameUIManager::I()->SetArrowActive(false);
    if (nearest)
        GuideTo((lockTarget_ ? lockTarget_ : nearest)->transform->WorldPosition());
    else if (!GuideToSpawner(/*onlyStarted=*/true) && !GuideToSpawner(/*onlyStarted=*/false))
        return InGameUIManager::I()->SetArrowActive(false);
    InGameUIManager::I()->SetArrowActive(true);
    PointArrow();
}

/// Lets the arrow point at the goal, or at the first corner of the path if walls are in between.
void ArrowController::GuideTo(const glm::vec3& goal)
{
    const walk::Path path = WholePathTo(world, transform->WorldPosition(), goal);
    guideTargetPos_ = path ? path.corners.front() : goal;
}

bool ArrowController::GuideToSpawner(bool onlyStarted)
{
    Ref<Tidewell::TidewellScript> next;
    int32_t least = Tidewell::TidewellScript::Unguided;
    for (const Ref<Tidewell::TidewellScript>& spawner : SpawnManager::Get().All()) {
        if (!spawner || spawner->ignoreArrow || spawner->isEndSpawn || (onlyStarted && !spawner->isStartSpawn))
            continue;
        if (spawner->spawnIndex < least) {
            least = spawner->spawnIndex;
            next = spawner;
        }
    }
    return next && GuideTo(*next);
}

/// Points along the path to the wave. If there is no path yet, points to the entrance of its area.
bool ArrowController::GuideTo(const Tidewell::TidewellScript& spawner)
{
    const std::vector<Ref<Tidewell::TidewellPointCheck>> points = spawner.object->FindAll<Tidewell::TidewellPointCheck>();
    if (points.empty())
        return false;
    const glm::vec3 here = transform->WorldPosition(), goal = points.front()->transform->WorldPosition();
    if (const walk::Path path = WholePathTo(world, here, goal)) {
        guideTargetPos_ = path.corners.front();
        return true;
    }
    const Ref<Tidewell::TidewellGuide> area = spawner.GuidePoint;
    if (!area)
        return false;
    const glm::vec3 entrance = area->transform->WorldPosition();
    const walk::Path path = area->Inside(here) ? walk::Path() : PathTo(world, here, entrance);
    if (!path && !area->Inside(here))
        return false;
    guideTargetPos_ = path ? path.corners.front() : entrance;
    return true;
}

/// Turns the large arrow on the screen to `guideTargetPos_`, as the camera sees it.
void ArrowController::PointArrow() const
{
    const Ref<stage::Set> set = world.Find<stage::Set>();
    if (!set)
        return;
    const stage::Camera camera = set->Seen();
    const glm::vec2 way = InView(camera, guideTargetPos_) - InView(camera, transform->WorldPosition());
    InGameUIManager::I()->SetArrowAngle(glm::degrees(std::atan2(-way.x, way.y)));
}

// The small arrows for single enemies

void ArrowController::ShowArrows(Enemies enemies)
{
    const auto distance = [here = transform->WorldPosition()](
                              const Ref<BaseClass::StageObject>& enemy) { return glm::distance(here, enemy->transform->WorldPosition()); };
    if (enemies.size() < 2) // for a single enemy the large arrow is enough
        enemies.clear();
    std::erase_if(enemies, [&](const Ref<BaseClass::StageObject>& enemy) { return enemy->IsDied() || distance(enemy) < GuideRadius; });
    std::ranges::stable_sort(enemies, {}, distance);
    enemies.resize(std::min(enemies.size(), MaxArrow));
    RemoveArrows([&](const ArrowItem& item) { return std::ranges::find(enemies, item.target) == enemies.end(); });
    for (const Ref<BaseClass::StageObject>& enemy : enemies) {
        const bool hasArrow = std::ranges::find(arrows_, enemy, &ArrowItem::target) != arrows_.end();
        const Ref<GameObject> arrow = hasArrow || !Effect::EffectManager::IsValid()
            ? nullptr
            : Effect::EffectManager::I()->Create("TargetArrow", { .at = transform->WorldPosition() });
        if (arrow)
            arrows_.push_back({ enemy, arrow });
    }
}

/// Moves the small arrows to the hero, points them to their enemies, and removes those of dead ones.
void ArrowController::TurnArrows()
{
    RemoveArrows([](const ArrowItem& item) { return !item.arrow || !item.target || item.target->IsDied(); });
    const glm::vec3 here = transform->WorldPosition();
    for (const ArrowItem& item : arrows_) {
        item.arrow->transform->WorldPosition(here);
        item.arrow->transform->rotation = vectors::Upright(item.target->transform->WorldPosition() - here);
    }
}

/// Removes the small arrows for which `which` returns true.
void ArrowController::RemoveArrows(const std::function<bool(const ArrowItem&)>& which)
{
    std::erase_if(arrows_, [&which](const ArrowItem& item) {
        const bool isOver = which(item);
        if (isOver && item.arrow && Effect::EffectManager::IsValid())
            Effect::EffectManager::I()->DestroyEffect(item.arrow);
        return isOver;
    });
}

// The locked enemy

/// Shows a mark below the locked target. It stays on the ground while the target is in the air.
void ArrowController::CheckLock()
{
    lockTarget_ = mainCharacter_->GetCurrentLockTarget();
    const bool isShown = lockTarget_ && !lockTarget_->IsDied();
    if (!isShown || !Effect::EffectManager::IsValid()) {
        if (const Ref<GameObject> mark = std::exchange(lockMark_, nullptr); mark && Effect::EffectManager::IsValid())
            Effect::EffectManager::I()->DestroyEffect(mark);
        return;
    }
    const glm::vec3 place = SeenPlace(*lockTarget_->object);
    if (!lockMark_ || lockTarget_->IsGrounded())
        lockHeight_ = place.y;
    const glm::vec3 below { place.x, lockHeight_, place.z };
    if (!lockMark_)
        lockMark_ = Effect::EffectManager::I()->Create("LockMark", { .at = below });
    lockMark_->transform->WorldPosition(below);
    if (const float radius = lockTarget_->BodyRadius(); radius > 0)
        lockMark_->transform->scale = glm::vec3(radius / markedRadius);
}

}
