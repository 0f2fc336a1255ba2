#pragma once

#include "platform/stage/set.h"
#include "platform/ui/ui.h"

class PersonModel;

/// Nobody walks through it: `<Object position="0,0,-3.5"><Bulk radius="2.6"/></Object>`.
class Bulk : public Component {
public:
    float radius = .5f;
};

/// The role of the player walks to where a finger presses the ground, as long as it presses, and to townsfolk that are
/// tapped, who then talk.
class TownWalk : public Component {
public:
    float speed = 3.8f; // on foot
    float square = 15.5f; // how far from the middle the ground reaches

    void Stop();

private:
    void OnStart() override;
    void OnFrame() override;
    void Press(Touch touch);
    void Go(glm::vec2 sheet);
    bool Step(glm::vec3 to);

    Ref<Ui> ui_;
    Ref<stage::Set> town_;
    Ref<stage::Body> body_;
    Ref<PersonModel> person_;
    std::optional<glm::vec3> target_;
    Ref<GameObject> goal_; // whom it goes to
};

/// The camera goes with the role, at the distance where the scene has put it, and breathes a little.
class TownEye : public Component {
public:
    glm::vec3 follow { .8f, 1, .42f }; // how much of the role's way it goes along
    float ease = 3;

private:
    void OnStart() override;
    void OnAfterFrame() override;

    glm::vec3 from_ { 0 }, look_ { 0 }, begun_ { 0 }, moved_ { 0 };
};
