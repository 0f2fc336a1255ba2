/*
 * Builds the player's figure on its own object and redresses it whenever the user or the main role
 * changes. Creation publishes the transform in LocalRoleCreater::role, where townsfolk and camera
 * look for the figure. UpdateUI then serves both the first dressing and each later change.
 */
#include "features/town/screens/townrole.h"

#include "data/ports/dataport.h"
#include "data/ports/user.h"
#include "data/records/pet.h"
#include "data/records/ride.h"
#include "data/records/user.h"
#include "data/tables/rides.h"
#include "features/heroes/model/petport.h"
#include "features/heroes/model/rolelooks.h"
#include "features/town/model/localrolecreater.h"
#include "platform/gameobject.h"
#include "ui/common/persons/personmodel.h"

DESCRIBE(TownRole)

void TownRole::OnCreate()
{
    Quorl2::Walk::LocalRoleCreater::role = transform;
    object->Add<stage::Body>()->look = stage::FigureText::Read(RoleLooks::Of(0));
    person_ = object->Add<PersonModel>();
    person_->isUI = false;
    UpdateUI();
    if (DataPort::user)
        DataPort::user->onValueChanged.Add(*this, &TownRole::UpdateUI);
    if (DataPort::pet)
        DataPort::pet->OnMainRoleValueChanged.Add(*this, &TownRole::UpdateUI);
}

void TownRole::UpdateUI()
{
    const Ptr<User> user = DataPort::user ? DataPort::user->data : nullptr;
    const Ptr<User_pet> role = user ? DataPort::user->Role() : nullptr;
    // Without a user or a main role the figure keeps the look it has.
    if (!role)
        return;
    person_->UserPet(role);
    person_->SetPersonTopProperty(user->name, user->uid);
    person_->SetPersonTtile(std::to_string(user->tid));
    const auto mount = role->UserRide();
    const std::string ride = mount && mount->BaseRide() ? mount->BaseRide()->urlSwf : "";
    // The model is changed only when the mount differs. Dismounting passes an empty name once.
    if (std::exchange(ride_, ride) != ride)
        person_->ChangeRideModel(ride);
}
