#pragma once

#include "platform/component.h"
#include "platform/signal.h"

struct User_pet;
struct User_ride;

namespace TowerUI {

struct TowerPetVO {
    Ptr<User_pet> pvo;
    int32_t positionTower = 0; // 1 to 5, or 0 while it isn't placed
};

struct TowerRideVO {
    Ptr<User_ride> pvo;
    bool positionTower = false; // it goes along
};

/// The heroes and mounts among which a line-up for the tower is chosen, and the present choice. It ends with its owner.
class TowerVoManage : public Component {
public:
    using Pets = std::vector<Ptr<TowerPetVO>>;

    static Ref<TowerVoManage> instance();

    /// The placed heroes in the order of their places, numbered from 1 without gaps.
    Pets GetListPetPositionVO() const;
    /// The heroes of a career, or all for 0. The living stand before the fallen, each by power.
    Pets GetPetAll(int32_t career) const;
    const std::vector<Ptr<TowerRideVO>>& GetRideAll() const { return listRide; }
    Ptr<TowerRideVO> GetRideFormat() const;

    /// Places a hero on the first free stand, or takes it down. A tip says why it can't be placed.
    void setPetFormatUpDown(const Ptr<TowerPetVO>& entry);
    /// Takes a mount along in place of another one, or leaves it at home.
    void setRideFormatUpDown(const Ptr<TowerRideVO>& entry);

    Signal<> onPetValueChanged, onRideValueChanged;

private:
    void OnCreate() override;
    void ChangePet(Ptr<User_pet>) { onPetValueChanged(); }
    void ChangeRide() { onRideValueChanged(); }

    Pets listPet;
    std::vector<Ptr<TowerRideVO>> listRide;
    std::map<int32_t, Ptr<TowerPetVO>> towerFormat; // by stand
};

}
