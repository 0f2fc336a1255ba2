#pragma once

#include "platform/component.h"
#include "platform/signal.h"

#include <map>

struct User_pet;
struct User_ride;

namespace TowerUI {

struct TowerPetVO {
    Ptr<User_pet> pvo;
    int32_t positionTower = 0; // the hero's place from 1 to 5, or 0
};

struct TowerRideVO {
    Ptr<User_ride> pvo;
    bool positionTower = false; // whether the mount is used
};

/// The current choice of heroes and a mount for the tower. It exists as long as the object to which this component belongs.
class TowerVoManage : public Component {
public:
    using Pets = std::vector<Ptr<TowerPetVO>>;

    static Ref<TowerVoManage> instance();

    /// Returns the chosen heroes in the order of their places, and numbers the places anew from 1, without gaps.
    Pets GetListPetPositionVO() const;
    /// Returns the heroes of a career, or all heroes if `career` is 0. Heroes without life are at the end; the others are sorted by power.
    Pets GetPetAll(int32_t career) const;
    const std::vector<Ptr<TowerRideVO>>& GetRideAll() const { return listRide; }
    Ptr<TowerRideVO> GetRideFormat() const;

    /// Gives a hero the first free place, or removes it from its place. If that isn't possible, a notice explains why.
    void setPetFormatUpDown(const Ptr<TowerPetVO>& entry);
    /// Chooses a mount instead of the current one, or removes it if it is chosen already.
    void setRideFormatUpDown(const Ptr<TowerRideVO>& entry);

    Signal<> onPetValueChanged, onRideValueChanged;

private:
    void OnCreate() override;
    void ChangePet(Ptr<User_pet>) { onPetValueChanged(); }
    void ChangeRide() { onRideValueChanged(); }

    Pets listPet;
    std::vector<Ptr<TowerRideVO>> listRide;
    std::map<int32_t, Ptr<TowerPetVO>> towerFormat; // the chosen heroes by place
};

}
