#pragma once

#include "platform/stage/set.h"
#include "town/walk/spot.h"

struct User_chest_common;

/// The light effect of a chest: a slow glow while it is closed, a fast red one while somebody is opening it, and a burst of sparks when it
/// opens.
class ChestLight : public stage::Effect {
public:
    void Light(stage::Sparks& sparks, stage::Cast& cast, float time) override;

    glm::vec3 color { 1, .8f, .4f };
    bool isTaken = false;
    double openedAt = -1; // the time of the world's clock in seconds; below 0 while the chest is closed
};

/// A chest of the chest hunt, placed by the server's record.
class GulfTreasureChest : public Town::Spot {
public:
    const Ptr<User_chest_common>& UserChestCommon() const { return userChestCommon; }
    /// Shows the chest as its record says. If the player sees how it is opened, it bursts into light and disappears a moment later.
    void UserChestCommon(Ptr<User_chest_common> record);

    glm::vec3 StandPoint(const glm::vec3& from) const override;
    void Arrived() override;
    void Left() override;

private:
    void Redraw();
    void Hide() { object->Active(false); }

    Ref<GameObject> openPos, openPosLeft; // places where a figure stands to open the chest, on both sides of it
    std::vector<Ref<GameObject>> chests; // the model of each kind of chest, of which one is visible
    Ref<ChestLight> fighting;
    Ptr<User_chest_common> userChestCommon;
};
