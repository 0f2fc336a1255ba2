#pragma once

#include "data/base/fwdrows.h"
#include "platform/stage/showcase.h"
#include "ui/common/persons/personmodel.h"
#include "ui/framework/views/uiviewcontroller.h"

struct User_ride;

/// A figure in a screen that can play actions, change its costume and sit on a mount.
class StandingFigure : public stage::Showcase {
public:
    StandingFigure() { w = h = layout::Size::Read("*"); }

    /// Plays an action, or the animation clip with that name, such as "greet". Then the figure stands as before, and `done` is called once.
    /// Does nothing while there is no figure.
    void Play(const std::string& action, std::function<void()> done = {});

    // The following functions do nothing while there is no figure.

    /// Shows the figure in a costume for a trial; null takes everything off. The next update of the hero's data ends the trial.
    void SetDress(const Ptr<Base_dress>& costume);
    /// Removes one part of the costume: 1 head, 2 body, 3 back or wings, 4 weapon.
    void SetDress(int32_t part);
    /// Puts the figure on a mount; null takes it off. `onComplete` is called when the figure sits there.
    void SetRide(const Ptr<User_ride>& ride);
    void SetRideByBaseRide(const Ptr<Base_ride>& ride, std::function<void()> onComplete = {});

    Ref<PersonModel> person; // null while there is no figure

protected:
    void Stand(Ref<PersonModel> model);
    void Leave() { Stand(nullptr); }
    Ref<GameObject> Layer() const { return object; }

private:
    void Rest();

    std::function<void()> done_;
};

/// Shows a hero, or the main role with its costume and weapon: `<HeroModel id="model" w="300" h="420" tall="1.8"/>`.
class HeroModel : public DataBound<User_pet, StandingFigure> {
public:
    /// Shows a hero whom the player needn't have. The current main role wears its costume. `phase` is the phase of growth, from 1 to 3.
    void ShowHero(int32_t pid, int32_t phase = 1);
    /// The same with another costume. An empty one shows the figure in its own clothes.
    void ShowHero(int32_t pid, int32_t phase, const DressTable& costume);
    /// Shows the main role with another weapon for a trial; null takes off everything that it tries.
    void SetEquip(const Ptr<Base_equip>& weapon, const std::string& personstatus = PersonModel::IDLE);

    /// Emitted when any object of this class is clicked.
    static Signal<Ref<HeroModel>>& onClickModel();
    /// Emitted when a figure is ready, even if it is the same as before.
    Signal<Ref<HeroModel>> onLoadModelComplete;

    bool showRide = false; // whether the main role sits on its mount

protected:
    void UpdateUI() override;
    void UpdateUINull() override;
    bool TakesPress() const override { return bool(onClickModel()) || StandingFigure::TakesPress(); }
    void OnClick(const Touch&) override { onClickModel()(*this); }

private:
    /// What was shown last.
    struct Look {
        bool operator==(const Look&) const = default;
        int32_t pid = 0, phase = 0;
        DressTable dresses;
    };
    Look shown_;
};

/// Shows an enemy by its row of the table.
class HeroModelEnemy : public DataBound<Base_enemy, StandingFigure> {
protected:
    void UpdateUI() override;
    void UpdateUINull() override { Leave(); }
};
