/*
 * Shows the effects, sounds and camera shakes of hits, falls, bounces and moves, and stops those
 * that are recorded in a move. Placement is first gathered in a Showing, from which the effect
 * manager creates the effect; hits and moves also pass a key made from the address of their option
 * record. Effects that must be found again are stored in the move's particleEffectsResult.
 * DestroyParticleEffects and FixedBeforeEffect look them up with the stored key, so it must equal
 * the one used at creation.
 */
#include "battle/actors/hits/hiteffects.h"

#include "battle/actors/battlestageobject.h"
#include "battle/actors/hits/hitboxesscript.h"
#include "battle/actors/hits/placement.h"
#include "battle/fighter/moves/moveinfo.h"
#include "battle/fighter/ostrel.h"
#include "core/constutility.h"
#include "core/fixedmirror.h"
#include "core/scene/extensions.h"
#include "platform/vectors.h"
#include "presentation/camera/ingamecameramanager.h"
#include "presentation/effects/effectmanager.h"
#include "presentation/sound/soundmanager.h"

using M::BaseClass::StageObject;
using M::Common::SoundManager;
using M::Effect::EffectManager;
using M::Enums::BodyPart, M::Enums::HitEffectSpawnPoint;

namespace M::Battle {

namespace {

/// Returns the address of a move's record as text. It is the key of all effects that the record creates.
std::string KeyOf(const void* record) { return fmt::format("{}", record); }

/// Returns position, rotation and parent of a hit's effect on a fighter.
Effect::Showing OnFighter(StageObject& fighter, const HitTypeOptions& options, const glm::quat& hitDirection)
{
    using Space = Enum::Space;
    Effect::Showing how;
    // Without a named or listed body part the effect starts at the fighter's own position, and the
    // rotation keeps the default of Showing: useHitDirection and useOwnerDirection have no
    // influence on this path.
    if (options.customBodyPart.empty() && options.bodyPart == BodyPart::none) {
        how.at = fighter.transform->WorldPosition();
        how.parent = options.parent == Space::Self ? fighter.transform
            : options.parent == Space::Root        ? fighter.GetTransform(BodyPart::root)
                                                   : nullptr;
        return how;
    }
    Ref<Transform> anchor = fighter.transform;
    // A custom name takes precedence over the listed body part. It is searched among the children
    // of the object first, then in the hit boxes. If both searches fail, the anchor becomes null,
    // whereas a listed part that the fighter lacks leaves the fighter's own transform as anchor.
    if (!options.customBodyPart.empty()) {
        const Ref<GameObject> named = TransformExtensions::FindDeepChild(*fighter.object, options.customBodyPart);
        const Ref<HitBoxesScript> body = fighter.object->Find<HitBoxesScript>();
        anchor = named ? named->transform : body ? body->FindTransform(options.customBodyPart) : nullptr;
    } else if (const Ref<Transform> part = fighter.GetTransform(options.bodyPart)) {
        anchor = part;
    }
    // A null anchor, left by an unknown custom name, puts the effect at Vector3Null. With
    // Space::Self it then has no parent either.
    how.at = anchor ? anchor->WorldPosition() : ConstUtility::Vector3Null;
    how.parent = options.parent == Space::Root ? fighter.GetTransform(BodyPart::root) : options.parent == Space::Self ? anchor : nullptr;
    // The first source that applies wins: direction of the hit, direction of the fighter, rotation
    // of the parent, and finally no rotation. The parent must therefore be set before this
    // statement.
    how.rotation = options.useHitDirection ? hitDirection
        : options.useOwnerDirection        ? fighter.transform->rotation
        : how.parent                       ? TransformExtensions::Rotation(*how.parent->object)
                                           : glm::quat(1, 0, 0, 0);
    return how;
}

}

void BattleUtility::TakesPartInHitStop(const StageObject& owner, const Ref<GameObject>& effect)
{
    if (effect && M::Common::FixedMirrorManager::IsValid())
        M::Common::FixedMirrorManager::I()->CheckFixedOwnerEffect(*owner.object, *effect);
}

void BattleUtility::CreateHitEffect(StageObject& attacker, StageObject& struck, const Hit& hit, const std::vector<glm::vec3>& points,
    const HitTypeOptions& options, bool isOwnPlace)
{
    // The points are indexed with 0 to 2 below, so a shorter list has to be refused here.
    if (points.size() < 3 || options.hitParticle.empty() || !EffectManager::IsValid())
        return;
    // The hit's own setting counts only if both the caller asks for it and the hit overrides it;
    // otherwise the spawn point of the options applies.
    const HitEffectSpawnPoint point = isOwnPlace && hit.overrideEffectSpawnPoint ? hit.effectSpawnPoint : options.spawnPoint;
    const glm::quat direction = vectors::Upright(points[1] - points[0]);
    Effect::Showing how;
    // The order of the enum matters: values below HitOwner are indices into `points`, while
    // HitOwner and those after it mean a fighter. A new point of contact must therefore come
    // before HitOwner and have an entry in `points`.
    if (point >= HitEffectSpawnPoint::HitOwner) {
        how = OnFighter(point == HitEffectSpawnPoint::HitOwner ? attacker : struck, options, direction);
    } else {
        how.at = points[size_t(point)];
        // An effect in between the fighters belongs to neither of them, so it takes the direction
        // from points[0] to points[1] even with useOwnerDirection. At the other points
        // useHitDirection overrides useOwnerDirection.
        const bool isByOwner = point != HitEffectSpawnPoint::InBetween && !options.useHitDirection && options.useOwnerDirection;
        how.rotation = !isByOwner ? direction : (point == HitEffectSpawnPoint::StrikingHurtBox ? struck : attacker).transform->rotation;
    }
    // Multiplying on the right turns the effect about its own axes, after the direction chosen
    // above. The angles are given in degrees.
    how.rotation = how.rotation * glm::quat(glm::radians(options.eulerAnglesOffset));
    // Must follow the line above, as the offset is measured along the axes of the finished
    // rotation. With no base rotation and 90 degrees about y, an offset of (0, 0, 1) moves the
    // effect by (1, 0, 0).
    how.at += how.rotation * options.offset;
    how.key = KeyOf(&options);
    // A kill time of 0 or less is passed on as -1, so that 0 isn't taken for a life that ends at
    // once.
    how.lifeTime = options.killTime > 0 ? options.killTime : -1;
    how.isForAll = attacker.netControl();
    const Ref<GameObject> effect = EffectManager::I()->Create(options.hitParticle, how);
    // Effects without checkFixedMirror are neither tied to the attacker nor recorded in the move,
    // so DestroyParticleEffects and FixedBeforeEffect don't reach them.
    if (!options.checkFixedMirror || !effect)
        return;
    TakesPartInHitStop(attacker, effect);
    if (hit.currentMoveInfo) {
        CreateTempletResult shown;
        // FixedBeforeEffect ignores these frames and finds the effect by its key, while
        // DestroyParticleEffects tests the move's current frame against this range from 0 to 0.
        shown.castingFrame = shown.endFrame = 0;
        shown.scenode = effect;
        shown.key = how.key;
        hit.currentMoveInfo->particleEffectsResult.push_back(shown);
    }
}

void BattleUtility::PlaySounds(
    StageObject& object, const BaseSoundEffect& sounds, std::vector<uint64_t>* voices, const Ref<Transform>& sent)
{
    const Ref<Transform> source = sent ? sent : object.transform;
    for (const BaseSoundEffect::Sounds* sound : sounds.GetSounds()) {
        // The dynamic sound replaces the fixed one if it is set. An entry with neither name is
        // skipped and adds no voice, so positions in `voices` need not match those in the list of
        // sounds.
        const std::string& name = sound->dynamicSound.empty() ? sound->sound : sound->dynamicSound;
        if (name.empty())
            continue;
        SoundManager& manager = *SoundManager::CreateInstance(/*dontDestroyOnLoad=*/true);
        const M::Common::KeySound heard { .clip = name,
            .bus = sound->busName,
            .is3D = sound->is3D,
            .followTr = sound->followTr,
            .position = source->WorldPosition(),
            .source = source,
            .volumePercentage = sound->volume,
            .pitch = sound->pitch,
            .delaySoundTime = sound->delay };
        // A caller who collects voices gets local playback even on the controlling machine.
        // Without `voices`, the controlling machine sends the sound to the room and the others
        // play it just locally if they get here.
        const bool isForAll = object.netControl() && !voices;
        const audio::Voice voice = isForAll ? manager.NetOstrel_PlayKeySound(room::To::All, heard) : manager.Ostrel_PlayKeySound(heard);
        if (voices)
            voices->push_back(voice);
    }
}

void BattleUtility::PlayHitEffectSound(StageObject& object, const HitTypeOptions& options) { PlaySounds(object, options.soundEffect); }

void BattleUtility::HitEffectShakeCamera(StageObject& from, StageObject& to, const HitTypeOptions& options)
{
    // A positive owner id marks a player's object. The camera test also accepts an object without
    // such an id while the camera follows it.
    const auto isOfPlayer = [](const StageObject& object) {
        return object.netOwnerID() > 0 || (InGameCameraManager::IsValid() && InGameCameraManager::I()->Follows(object));
    };
    // The position is the target's in either case. The first argument is `from` if it has a
    // positive owner id, otherwise `to`: with ids 0 and 2, `to` is passed.
    if (isOfPlayer(from) || isOfPlayer(to))
        Ostrel::ShakeCam(from.netOwnerID() > 0 ? from : to, to.transform->WorldPosition(), options.shakeDistance, options.shakeType,
            options.shakeDensity, options.shakeTime);
}

void BattleUtility::ShowFall(StageObject& object, const HitTypeOptions& options, const glm::vec3& at)
{
    // Only the effect depends on the name and the effect manager. The sounds and the shake below
    // are still requested without them.
    if (!options.hitParticle.empty() && EffectManager::IsValid()) {
        const Ref<GameObject> effect = EffectManager::I()->Create(options.hitParticle,
            { .at = at,
                .rotation = object.transform->rotation,
                .lifeTime = options.killTime > 0 ? options.killTime : -1,
                .isForAll = object.netControl() });
        if (options.checkFixedMirror && effect)
            TakesPartInHitStop(object, effect);
    }
    PlaySounds(object, options.soundEffect);
    if (options.shakeCameraOnHit)
        Ostrel::ShakeCam(object, at, options.shakeDistance, options.shakeType, options.shakeDensity, options.shakeTime);
}

// Translates the bounce settings into hit options and lets ShowFall do the work. The options live
// only for this call, which suffices because ShowFall does not use their address as a key.
void BattleUtility::ShowBounce(StageObject& object, const BounceOptions& options, const glm::vec3& at)
{
    HitTypeOptions fall;
    fall.hitParticle = options.bounceTemplet;
    fall.killTime = options.bounceKillTime;
    fall.shakeCameraOnHit = options.shakeCamOnBounce;
    fall.shakeType = options.shakeType;
    fall.shakeDistance = options.shakeDistance;
    fall.shakeDensity = options.shakeDensity;
    fall.shakeTime = options.shakeTime;
    // Fields that aren't copied, such as pitch and delay, keep the defaults of Sounds. If both
    // names are empty, PlaySounds skips the entry.
    BaseSoundEffect::Sounds sound;
    sound.sound = options.bounceSound;
    sound.dynamicSound = options.dynamicSound;
    sound.key = options.key;
    sound.busName = options.busName;
    sound.volume = options.volume;
    sound.followTr = options.followTr;
    fall.soundEffect.sounds = { sound };
    ShowFall(object, fall, at);
}

// Effects of moves

Ref<GameObject> BattleUtility::CreateParticleEffect(StageObject& owner, const ParticleInfo& info)
{
    if (info.templet.empty() || !EffectManager::IsValid())
        return nullptr;
    EffectManager& effects = *EffectManager::I();
    // The key is the address of `info`, so callers should pass the stored record itself; a copy
    // would give a different key.
    Effect::Showing how { .lifeTime = info.duration > 0 ? info.duration : -1, .key = KeyOf(&info), .layer = info.Layer };
    if (info.isCameraFX) { // the effect is attached to the camera instead of the fighter
        const Ref<Transform> camera = InGameCameraManager::IsValid() ? InGameCameraManager::I()->cameraFXParent() : nullptr;
        const Ref<GameObject> effect = effects.Create(info.templet, how);
        if (!effect)
            return nullptr;
        TakesPartInHitStop(owner, effect);
        // Without a camera parent the effect is still returned, but stays where the manager
        // created it and gets none of the camera settings.
        if (camera) {
            effect->transform->Parent(camera->object, Placement::KeepLocal);
            // Set after the change of parent, so that position, rotation and scale are relative to
            // the camera.
            effect->transform->position = info.cameraFxPostion;
            effect->transform->rotation = glm::quat(glm::radians(info.cameraFxRotation));
            effect->transform->scale = info.cameraFxScale;
        }
        return effect;
    }
    // Four zeros stand for "not set", as they are no valid rotation. They are replaced by the
    // identity before Place calculates with them.
    const bool isTurned = info.rotation != glm::quat(0, 0, 0, 0);
    const Spawned place = Place(owner, owner.transform,
        { .bodyPart = info.bodyPart,
            .customBodyPart = info.customBodyPart,
            .offsetSpace = info.positionOffSetSpace,
            .rotationSpace = info.rotationSpace,
            .parent = info.parent,
            .offset = info.positionOffSet,
            .rotation = isTurned ? info.rotation : glm::quat(1, 0, 0, 0),
            .basedUpon = info.basedUpon,
            .rotationBase = info.baseUponRotation,
            .positionBase = info.baseUponPosition,
            .stickGround = info.stickGround,
            .orientToGround = info.orientToGround },
        SpawnTargets(owner, info.spawnEffectTargetType));
    how.at = place.at;
    how.rotation = place.rotation;
    how.parent = place.parent;
    const Ref<GameObject> effect = effects.Create(info.templet, how);
    if (effect)
        TakesPartInHitStop(owner, effect);
    return effect;
}

Ref<GameObject> BattleUtility::CreateParticleEffect(StageObject& owner, MoveInfo& move, const MoveParticleEffect& effect)
{
    const Ref<GameObject> shown = CreateParticleEffect(owner, effect.particleEffect);
    // An effect whose end does not lie after its casting frame is not recorded, so it runs on when
    // the move ends. Frames 5 and 20 give a record, 5 and 5 don't.
    if (shown && effect.castingFrame < effect.endFrame) {
        CreateTempletResult result;
        // The range starts at the frame in which the effect really appeared. If it was due in
        // frame 5 but created in frame 6, with end frame 20, the record covers 6 to 20.
        result.castingFrame = move.currentFrame;
        result.endFrame = effect.endFrame;
        result.scenode = shown;
        // The same address as `info` in the call above, since the record is passed by reference.
        // The manager thus gets an equal key on removal.
        result.key = KeyOf(&effect.particleEffect);
        move.particleEffectsResult.push_back(result);
    }
    return shown;
}

void BattleUtility::DestroyParticleEffects(MoveInfo& move)
{
    // The list is emptied before the loop, so a second call finds nothing to destroy. Entries that
    // fail the test below are dropped too, and their effects run on.
    for (const CreateTempletResult& shown : std::exchange(move.particleEffectsResult, {})) {
        // Depends on the frame in which the move stopped, so the call must come before
        // currentFrame is reset.
        if (shown.IsInside(move.currentFrame) && shown.scenode && EffectManager::IsValid())
            EffectManager::I()->DestroyEffect(shown.scenode, shown.key);
    }
}

void BattleUtility::DestroySoundEffect(MoveInfo& move)
{
    // Works like DestroyParticleEffects: the list is cleared first, and a sound whose frame range
    // has passed is forgotten without being stopped.
    for (const PlaySoundResult& sound : std::exchange(move.soundEffectResult, {})) {
        if (sound.IsInside(move.currentFrame) && HasWorld())
            SoundManager::CreateInstance(/*dontDestroyOnLoad=*/true)->Stop(sound.soundResult);
    }
}

void BattleUtility::FixedBeforeEffect(StageObject& owner, const MoveInfo& move)
{
    for (const CreateTempletResult& shown : move.particleEffectsResult) {
        // Ties an effect to the owner only while the manager still holds it under the recorded
        // key. The frames play no part here, so the hit effects recorded with 0 to 0 are included.
        if (shown.scenode && EffectManager::IsValid() && EffectManager::I()->HasOwner(shown.scenode, shown.key))
            TakesPartInHitStop(owner, shown.scenode);
    }
}

}
