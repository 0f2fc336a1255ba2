#pragma once

#include "features/town/model/spot.h"
#include "platform/stage/set.h"

struct User_chest_common;

/// The light of a chest: calm while it is closed, restless while somebody is at it, and a fountain when it opens.
class ChestLight : public stage::Effect {
public:
    void Light(stage::Sparks& sparks, stage::Cast& cast, float time) override;

    glm::vec3 color { 1, .8f, .4f };
    bool isTaken = false;
    double openedAt = -1; // in seconds of the clock; below 0 it is closed
};

/// A chest of the hunt, as the server tells it.
class GulfTreasureChest : public Town::Spot {
public:
    const Ptr<User_chest_common>& UserChestCommon() const { return userChestCommon; }
    void UserChestCommon(Ptr<User_chest_common> record);

    glm::vec3 StandPoint(const glm::vec3& from) const override;
    void Arrived() override;
    void Left() override;

private:
    void Redraw();
    void Hide() { object->Active(false); }

    Ref<GameObject> openPos, openPosLeft; // beside it
    std::vector<Ref<GameObject>> chests; // a figure for each kind
    Ref<ChestLight> fighting;
    Ptr<User_chest_common> userChestCommon;
};
