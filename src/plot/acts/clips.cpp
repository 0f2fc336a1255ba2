#include "platform/ease.h"
#include "platform/gameobject.h"
#include "platform/stage/set.h"
#include "platform/story/cutscene.h"
#include "platform/story/story.h"
#include "platform/vectors.h"
#include "platform/world.h"
#include "plot/acts/bezierpath.h"

// Acts for the actors of cutscenes, other than moving and playing the states of an animator.

namespace act {

/// Moves the actor along a path. With `lookAhead`, the actor faces a later point of the path.
class M_FollowPath : public Act {
public:
    void OnEnter() override
    {
        const Ref<GameObject> found = In().object->transform->Find(path) ? In().object->transform->Find(path) : In().world.Find(path);
        way_ = found ? found->Find<Reelcut::M_BezierPath>() : nullptr;
        if (!way_)
            throw std::out_of_range(fmt::format("there is no path '{}'", path));
        place_ = Actor().transform->WorldPosition();
        rotation_ = Actor().transform->rotation;
    }
    void OnUpdate(float time, float) override
    {
        const float seconds = speed > 0 ? way_->Length() / speed : Length();
        const float share = Eased(pace, seconds > 0 ? std::min(1.f, time / seconds) : 0), weight = Eased(ease, Weight(time));
        const glm::vec3 start = fromActor ? place_ - way_->transform->WorldPosition() : glm::vec3(0);
        const Ref<Transform> actor = Actor().transform;
        actor->WorldPosition(glm::mix(place_, start + way_->GetPointAt(share), weight));
        if (lookAhead <= 0)
            return;
        glm::vec3 ahead = start + way_->GetPointAt(std::min(1.f, share + lookAhead)) - actor->WorldPosition();
        if (ignoreDirectionY)
            ahead.y = 0;
        if (glm::length(ahead) > 0.001f)
            actor->rotation = glm::slerp(rotation_, vectors::Look(ahead), weight);
    }
    void OnReverse() override
    {
        Actor().transform->WorldPosition(place_);
        Actor().transform->rotation = rotation_;
    }

    std::string path; // the name of the object with the path
    bool fromActor = false; // whether the path begins at the actor's initial position instead of its own place
    float speed = 0; // in metres per second; 0: the actor needs the whole length of the act
    float lookAhead = 0; // how far ahead the actor looks, as a share of the path; 0: the direction isn't changed
    bool ignoreDirectionY = false;
    Ease ease = Ease::QuadInOut; // the easing of the transition from the actor's initial position to the path
    Ease pace = Ease::Linear; // the easing of the movement along the path

private:
    Ref<Reelcut::M_BezierPath> way_;
    glm::vec3 place_ { 0 };
    glm::quat rotation_ { 1, 0, 0, 0 };
};

/// Sets the position, rotation and scale of the actor. The angles are in degrees.
class M_SetTransformValues : public Act {
public:
    enum class Space : uint8_t { Cutscene, World, Parent }; // the coordinate system of `position` and `rotation`

    void OnEnter() override
    {
        const Ref<Transform> actor = Actor().transform;
        before_ = { actor->position, actor->rotation, actor->scale };
        const Ref<GameObject> parent = actor->Parent(), cutscene = In().object;
        const glm::mat4 seen = space == Space::Cutscene ? cutscene->transform->Matrix()
            : space == Space::Parent && parent          ? parent->transform->Matrix()
                                                        : glm::mat4(1);
        if (setPosition)
            actor->WorldPosition(glm::vec3(seen * glm::vec4(position, 1)));
        if (setRotation)
            actor->rotation = glm::inverse(parent ? Turn(parent->transform->Matrix()) : glm::quat(1, 0, 0, 0)) * Turn(seen)
                * glm::quat(glm::radians(rotation));
        if (setScale)
            actor->scale = scale;
    }
    void OnReverse() override
    {
        const Ref<Transform> actor = Actor().transform;
        std::tie(actor->position, actor->rotation, actor->scale) = before_;
    }

    glm::vec3 position { 0 }, rotation { 0 }, scale { 1 };
    bool setPosition = true, setRotation = false, setScale = false;
    Space space = Space::Cutscene;

private:
    /// Returns the rotation of a matrix that may also scale.
    static glm::quat Turn(const glm::mat4& matrix)
    {
        return glm::quat_cast(
            glm::mat3(glm::normalize(glm::vec3(matrix[0])), glm::normalize(glm::vec3(matrix[1])), glm::normalize(glm::vec3(matrix[2]))));
    }

    std::tuple<glm::vec3, glm::quat, glm::vec3> before_;
};

/// Sets the animation clip that the actor plays while no other act animates it, and the speed. At the end of the act, both are reset.
class M_AnimatorTrack : public Act {
public:
    void OnEnter() override
    {
        body_ = FigureOf(Actor());
        before_ = { body_->clip, body_->speed };
        body_->Play(baseAnimationClip);
        body_->speed = basePlaybackSpeed;
    }
    void OnExit() override { std::tie(body_->clip, body_->speed) = before_; }
    void OnReverse() override { OnExit(); }

    /// Returns the body of an actor. Throws if the actor has none.
    static Ref<stage::Body> FigureOf(const GameObject& actor)
    {
        const Ref<stage::Body> body = actor.Find<stage::Body>();
        if (!body)
            throw std::invalid_argument(fmt::format("'{}' is no figure", actor.name));
        return body;
    }

    std::string baseAnimationClip = "idle";
    float basePlaybackSpeed = 1;

private:
    Ref<stage::Body> body_;
    std::tuple<std::string, float> before_;
};

/// Plays an animation clip. It is blended in and out over the act's blending times. When a cutscene repeats the act, the actor starts from
/// the same position as the first time.
class M_PlayAnimatorClip : public Act {
public:
    void OnEnter() override
    {
        body_ = M_AnimatorTrack::FigureOf(Actor());
        const Ref<Transform> actor = Actor().transform;
        if (start_)
            std::tie(actor->position, actor->rotation) = *start_;
        start_ = { actor->position, actor->rotation };
        before_ = body_->clip;
        isPlaying_ = false;
    }
    void OnUpdate(float time, float last) override
    {
        if (time >= clipOffset && !std::exchange(isPlaying_, true)) {
            body_->Play(clip, BlendIn() > 0 ? BlendIn() : motion::ClipPlayer::DefaultFade);
            body_->player.Move(std::max(0.f, -clipOffset));
        }
        if (applyRootMotion && time > last)
            Actor().transform->position += Actor().transform->rotation * body_->player.Travel();
    }
    void OnExit() override
    {
        if (Length() > 0)
            body_->Play(before_, BlendOut() > 0 ? BlendOut() : motion::ClipPlayer::DefaultFade);
    }
    void OnReverse() override { body_->clip = before_; }

    std::string clip;
    float clipOffset = 0; // Seconds until the clip begins. A negative value skips so many seconds of the clip.
    bool applyRootMotion = false; // whether the actor moves with the steps in the clip

private:
    Ref<stage::Body> body_;
    std::optional<std::tuple<glm::vec3, glm::quat>> start_;
    std::string before_;
    bool isPlaying_ = false;
};

/// Sets the state of a quest, and of one of its entries. Conditions can read them as facts with the quest's name, such as "gate", and
/// "gate.2" for an entry.
class SetQuestState : public Act {
public:
    void OnEnter() override
    {
        const Ref<story::Story> story = In().world.Find<story::Story>();
        if (!story)
            return;
        story->facts->Set(quest, text::Fact(questState));
        if (questEntry != -1)
            story->facts->Set(fmt::format("{}.{}", quest, questEntry), text::Fact(questEntryState));
    }

    std::string quest, questState, questEntryState;
    int32_t questEntry = -1; // -1: no entry
};

/// Turns a camera to a point, or keeps an actor in the middle of its picture.
class Look : public Act {
public:
    void OnEnter() override
    {
        eye_ = Actor().Find<stage::Eye>();
        if (!eye_)
            throw std::invalid_argument(fmt::format("'{}' is no camera", Actor().name));
        from_ = eye_->target;
        if (!at.empty())
            whom_ = In().object->transform->Find(at) ? In().object->transform->Find(at) : In().world.Find(at);
    }
    void OnUpdate(float time, float) override
    {
        const glm::vec3 aim = whom_ ? whom_->transform->WorldPosition() + to : to;
        eye_->target = glm::mix(from_, aim, Eased(ease, Length() > 0 ? time / Length() : 1));
    }
    void OnReverse() override { eye_->target = from_; }

    glm::vec3 to { 0 };
    std::string at;
    Ease ease = Ease::QuadInOut;

private:
    Ref<stage::Eye> eye_;
    Ref<GameObject> whom_;
    glm::vec3 from_ { 0 };
};

}

DESCRIBE(act::M_FollowPath, path, fromActor, speed, lookAhead, ignoreDirectionY, ease, pace)
DESCRIBE(act::M_SetTransformValues, position, rotation, scale, setPosition, setRotation, setScale, space)
DESCRIBE(act::M_AnimatorTrack, baseAnimationClip, basePlaybackSpeed)
DESCRIBE(act::M_PlayAnimatorClip, clip, clipOffset, applyRootMotion)
DESCRIBE(act::SetQuestState, quest, questState, questEntry, questEntryState)
DESCRIBE(act::Look, to, at, ease)
