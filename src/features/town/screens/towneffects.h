#pragma once

#include "platform/stage/set.h"

// What moves in the air and the water of the town. All of it is drawn anew in each frame from the time alone.

/// Petals that the trees let go.
class Blossom : public stage::Effect {
public:
    void Light(stage::Sparks& sparks, stage::Cast& cast, float time) override;
    int32_t count = 30;
};

/// Birds that circle over the object's place.
class Gulls : public stage::Effect {
public:
    void Light(stage::Sparks& sparks, stage::Cast& cast, float time) override;
    int32_t count = 5;
    float radius = 9;
};

/// Drops and rings in a fountain of that size.
class Spray : public stage::Effect {
public:
    void Light(stage::Sparks& sparks, stage::Cast& cast, float time) override;
    float size = 1;
};

/// The turning light of a lighthouse, at the object's place.
class Beam : public stage::Effect {
public:
    void Light(stage::Sparks& sparks, stage::Cast& cast, float time) override;
    float length = 26;
    float round = 14; // seconds for one turn
};

/// Dust behind the feet of a figure that runs on the ground.
class RunDust : public stage::Effect {
public:
    void Light(stage::Sparks& sparks, stage::Cast& cast, float time) override;
};

/// A ring on the ground where it was pressed, which is gone in a moment.
class TargetArrow : public stage::Effect {
public:
    void Light(stage::Sparks& sparks, stage::Cast& cast, float time) override;

private:
    void OnStart() override { Later(length, "Gone"); }
    void Gone() { object->Destroy(); }

    static constexpr float length = 0.7f; // seconds
    float begin_ = -1;
};

/// The light of a way out of the town: motes that rise from a ring on the ground, between two posts of light.
class Gateway : public stage::Effect {
public:
    void Light(stage::Sparks& sparks, stage::Cast& cast, float time) override;
    std::string color = "sky"; // or "gold"
    float radius = 1.1f;
};
