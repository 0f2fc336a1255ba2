#pragma once

#include "platform/component.h"

class PersonModel;

/// The player's main role as it stands in the town, in its costume, on its mount.
class TownRole : public Component {
private:
    void OnCreate() override;
    /// Another role may have taken its place, or it wears or rides something else.
    void UpdateUI();

    Ref<PersonModel> person_;
    std::string ride_; // the model of the mount that it was given
};
