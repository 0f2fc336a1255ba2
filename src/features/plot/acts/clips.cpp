#include "features/plot/acts/bezierpath.h"
#include "platform/ease.h"
#include "platform/gameobject.h"
#include "platform/stage/set.h"
#include "platform/story/cutscene.h"
#include "platform/vectors.h"
#include "platform/world.h"

// What actors of films do, beside moving and playing the states of an animator.

namespace act {

/// Goes along a path, and may look ahead on it.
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
        const float share = Eased(pace, seconds > 0 ? std::min(1.f, time / seconds) : 1), weight = Eased(ease, Weight(time));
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

    std::string path; // the object that has it
    bool fromActor = false; // the path's points are distances from where the actor stands at first
    float speed = 0; // metres a second; 0: the way takes as long as the act
    float lookAhead = 0; // a share of the way
    bool ignoreDirectionY = false;
    Ease ease = Ease::QuadInOut; // of its blending
    Ease pace = Ease::Linear; // along the path

private:
    Ref<Reelcut::M_BezierPath> way_;
    glm::vec3 place_ { 0 };
    glm::quat rotation_ { 1, 0, 0, 0 };
};

/// Puts the actor there. The angles are in degrees.
class M_SetTransformValues : public Act {
public:
    void OnEnter() override
    {
        const Ref<Transform> actor = Actor().transform;
        before_ = { actor->position, actor->rotation, actor->scale };
        if (setPosition)
            actor->position = position;
        if (setRotation)
            actor->rotation = glm::quat(glm::radians(rotation));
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

private:
    std::tuple<glm::vec3, glm::quat, glm::vec3> before_;
};

/// A figure plays one of its clips.
class M_PlayAnimatorClip : public Act {
public:
    void OnEnter() override
    {
        body_ = Actor().Find<stage::Body>();
        if (!body_)
            throw std::invalid_argument(fmt::format("'{}' is no figure", Actor().name));
        before_ = body_->clip;
        body_->clip = clip;
    }
    void OnExit() override
    {
        if (Length() > 0)
            body_->clip = before_;
    }
    void OnReverse() override { body_->clip = before_; }

    std::string clip;

private:
    Ref<stage::Body> body_;
    std::string before_;
};

/// A camera looks at a point, or keeps an actor in its middle.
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
DESCRIBE(act::M_SetTransformValues, position, rotation, scale, setPosition, setRotation, setScale)
DESCRIBE(act::M_PlayAnimatorClip, clip)
DESCRIBE(act::Look, to, at, ease)
