#pragma once

#include "data/tables/fwd.h"
#include "platform/stage/showcase.h"
#include "ui/common/persons/personmodel.h"
#include "ui/framework/views/uiviewcontroller.h"

struct User_ride;

/// A figure inside a screen that can be told what to do.
class StandingFigure : public stage::Showcase {
public:
    StandingFigure() { w = h = layout::Size::Read("*"); }

    /// Plays an action, or one of its clips, such as "greet"; afterwards the figure stands there as before, and `done` is called once.
    /// Nothing happens while nobody stands there.
    void Play(const std::string& action, std::function<void()> done = {});

    // They do nothing while nobody stands there.

    /// Tries a costume on, or takes all off. The next change of the hero ends the trial.
    void SetDress(const Ptr<Base_dress>& costume);
    /// Takes one part of the costume off: 1 head, 2 body, 3 back or wings, 4 weapon.
    void SetDress(int32_t part);
    /// Puts the figure on a mount, or takes it off. `onComplete` is called when it sits there.
    void SetRide(const Ptr<User_ride>& ride);
    void SetRideByBaseRide(const Ptr<Base_ride>& ride, std::function<void()> onComplete = {});

    Ref<PersonModel> person; // null while nobody stands there

protected:
    void Stand(Ref<PersonModel> model);
    void Leave() { Stand(nullptr); }
    Ref<GameObject> Layer() const { return object; }

private:
    void Rest();

    std::function<void()> done_;
};

/// A hero, or the main role in what it wears: `<HeroModel id="model" w="300" h="420" tall="1.8"/>`.
class HeroModel : public DataBound<User_pet, StandingFigure> {
public:
    /// Shows a hero without a record. The role that the player plays wears its costume. Phases are 1 to 3.
    void ShowHero(int32_t pid, int32_t phase = 1);
    /// The same in a costume of the caller's choice; an empty one shows the plain body.
    void ShowHero(int32_t pid, int32_t phase, const DressTable& costume);
    /// Tries another weapon on the main role, or takes all off that it tries.
    void SetEquip(const Ptr<Base_equip>& weapon, const std::string& personstatus = PersonModel::IDLE);

    /// A click on any of them.
    static Signal<Ref<HeroModel>>& onClickModel();
    /// Raised when somebody stands there, perhaps the same as before.
    Signal<Ref<HeroModel>> onLoadModelComplete;

    bool showRide = false; // the main role sits on its mount

protected:
    void UpdateUI() override;
    void UpdateUINull() override;
    bool TakesPress() const override { return bool(onClickModel()) || StandingFigure::TakesPress(); }
    void OnClick(const Touch&) override { onClickModel()(*this); }

private:
    /// Who was shown last.
    struct Look {
        bool operator==(const Look&) const = default;
        int32_t pid = 0, phase = 0;
        DressTable dresses;
    };
    Look shown_;
};

/// An enemy out of the table.
class HeroModelEnemy : public DataBound<Base_enemy, StandingFigure> {
protected:
    void UpdateUI() override;
    void UpdateUINull() override { Leave(); }
};
