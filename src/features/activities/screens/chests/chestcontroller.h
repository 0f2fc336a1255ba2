#pragma once

#include "features/activities/screens/chests/gulfchest.h"

#include <map>

/// Places the chests of the chest hunt in the scene, and opens the one at which the player's figure stands. Opening takes some seconds;
/// then the server gives the chest to whoever was first.
class GulfTreasureChestContorller : public Component {
public:
    /// Returns the controller in the current scene, or null.
    static Ref<GulfTreasureChestContorller> instance();

    /// Starts to open a chest that the player has reached. The VIP level decides how long that takes.
    void ArriveChest(const Ref<GulfTreasureChest>& chest);
    void CancelOpenChest();
    void HideAllChest();
    /// Returns random places on the ground where chests could stand, in the format of the server's table: "1.0,0.0,-3.5|4.2,0.0,7.1".
    std::string RandomChestPosition();

private:
    void OnCreate() override;
    void OnStart() override;
    void OnDisable() override;
    void UpdateChest();
    void OnValueChanged(Ptr<User_chest_common> record);
    Routine Open(Ref<GulfTreasureChest> chest, float seconds);
    void Lock(const Ref<GulfTreasureChest>& chest);
    void OnLocked(const json::object& reply, const Ptr<User_chest_common>& record);
    void Fight(const User_chest_common& record);

    int32_t chestNum = 60; // the highest id of a chest
    std::map<int32_t, Ref<GulfTreasureChest>> listChest; // by the id of the record
    Ref<GulfTreasureChest> curSelectChest; // the chest that the player is opening, or null
    RoutineHandle opening_;
};
