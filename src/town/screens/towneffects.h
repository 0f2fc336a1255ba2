#pragma once

#include "platform/stage/set.h"

// Effects in the air and the water of the town. Each frame is drawn anew from the time alone, without stored particles.

/// Petals that fall from the trees.
class Blossom : public stage::Effect {
public:
    void Light(stage::Sparks& sparks, stage::Cast& cast, float time) override;
    int32_t count = 30;
};

/// Birds that circle above the object's position.
class Gulls : public stage::Effect {
public:
    void Light(stage::Sparks& sparks, stage::Cast& cast, float time) override;
    int32_t count = 5;
    float radius = 9;
};

/// Drops and rings of water in a fountain; `size` scales them.
class Spray : public stage::Effect {
public:
    void Light(stage::Sparks& sparks, stage::Cast& cast, float time) override;
    float size = 1;
};

/// The rotating light of a lighthouse, at the object's position.
class Beam : public stage::Effect {
public:
    void Light(stage::Sparks& sparks, stage::Cast& cast, float time) override;
    float length = 26;
    float round = 14; // seconds for one rotation
};

/// Dust behind the feet of a character that runs on the ground.
class RunDust : public stage::Effect {
public:
    void Light(stage::Sparks& sparks, stage::Cast& cast, float time) override;
};

/// A ring that appears for a moment where the player has touched the ground.
class TargetArrow : public stage::Effect {
public:
    void Light(stage::Sparks& sparks, stage::Cast& cast, float time) override;

private:
    void OnStart() override { Later(length, "Gone"); }
    void Gone() { object->Destroy(); }

    static constexpr float length = 0.7f; // seconds
    float begin_ = -1;
};

/// The light of an exit from the town: sparks rise from a ring on the ground, between two columns of light.
class Gateway : public stage::Effect {
public:
    void Light(stage::Sparks& sparks, stage::Cast& cast, float time) override;
    std::string color = "sky"; // "sky" or "gold"
    float radius = 1.1f;
};
