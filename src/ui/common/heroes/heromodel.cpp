/*
 * Keeps one PersonModel in a widget and lets it act, dress and ride. HeroModel remembers in shown_
 * what it built last and builds a new figure only if the hero, phase or costume differs, while
 * HeroModelEnemy builds one at each update. They all replace the figure through Stand, which keeps
 * the person pointer and the displayed object in step.
 */
#include "ui/common/heroes/heromodel.h"

#include "data/base/dataport.h"
#include "data/equipment/rows.h"
#include "data/fights/rows.h"
#include "data/heroes/port.h"
#include "data/heroes/records.h"
#include "data/heroes/rows.h"
#include "data/mounts/records.h"
#include "data/mounts/rows.h"
#include "data/player/port.h"
#include "data/player/records.h"

DESCRIBE(StandingFigure, Rest)
DESCRIBE(HeroModel, showRide)
DESCRIBE(HeroModelEnemy)

/// Replaces the figure; null removes it.
void StandingFigure::Stand(Ref<PersonModel> model)
{
    // Drops the callback of an action that the old figure was still playing, so it is never
    // called.
    done_ = {};
    person = model;
    Put(model ? model->object : nullptr);
}

void StandingFigure::Play(const std::string& action, std::function<void()> done)
{
    if (!person)
        return;
    person->SetAction(action, /*isAction=*/true, {}, person->career());
    done_ = std::move(done);
    // Without this, the timer of an earlier action would end the new one too soon. That action's
    // callback has just been replaced and isn't called.
    CancelLater("Rest");
    Later(person->ActionSeconds(), "Rest");
}

/// Called when an action is over. Lets the figure stand as before.
void StandingFigure::Rest()
{
    if (person)
        person->SetAction();
    // Emptied before the call, so that done can start another action with a callback of its own.
    if (const auto done = std::exchange(done_, {}))
        done();
}

void StandingFigure::SetDress(const Ptr<Base_dress>& costume)
{
    if (person)
        person->SetShowDress(costume);
}

void StandingFigure::SetDress(int32_t part)
{
    if (person)
        person->SetShowDress(part);
}

void StandingFigure::SetRide(const Ptr<User_ride>& ride) { SetRideByBaseRide(ride ? ride->BaseRide() : nullptr); }

void StandingFigure::SetRideByBaseRide(const Ptr<Base_ride>& ride, std::function<void()> onComplete)
{
    if (person)
        person->ChangeRideModel(ride ? ride->urlSwf : "", std::move(onComplete));
}

Signal<Ref<HeroModel>>& HeroModel::onClickModel()
{
    // A single signal shared by all models, created at the first use.
    static Signal<Ref<HeroModel>> clicked;
    return clicked;
}

void HeroModel::UpdateUI()
{
    const Look look { data->pid, data->curPhase(), DressTable::Of(*data) };
    // A costume on trial changes what the figure wears but not shown_, so Worn is compared too.
    // This is how an update ends the trial.
    if (!person || shown_ != look || person->bodyPart.Worn() != look.dresses) {
        shown_ = look;
        Stand(PersonModel::CreatePersonModel(data, Layer()));
        if (showRide)
            SetRide(data->UserRide());
    }
    onLoadModelComplete(*this);
}

void HeroModel::UpdateUINull()
{
    // Forgets the last look together with the figure.
    shown_ = {};
    Leave();
}

void HeroModel::ShowHero(int32_t pid, int32_t phase)
{
    const Ptr<User_pet> role = DataPort::user ? DataPort::user->Role() : nullptr;
    ShowHero(pid, phase, role && role->pid == pid ? DressTable::Of(*role) : DressTable());
}

void HeroModel::ShowHero(int32_t pid, int32_t phase, const DressTable& costume)
{
    const auto row = DataPort::pet->SelectFirstBase(pid);
    const Look look { pid, phase, costume };
    // If the table has no such hero, the previous figure stays, and the signal below is emitted
    // all the same.
    if (row && (!person || shown_ != look || person->bodyPart.Worn() != look.dresses)) {
        shown_ = look;
        Stand(PersonModel::CreatePersonModel(fmt::format("{}_{}", row->urlSwf, phase), "", Layer()));
        person->bodyPart.changeDress(look.dresses);
    }
    onLoadModelComplete(*this);
}

void HeroModel::SetEquip(const Ptr<Base_equip>& weapon, const std::string& personstatus)
{
    if (!person || !data || !data->IsRole())
        return;
    // The pose depends on the weapon's career, so it is set only when there is a weapon; null just
    // changes the equipment.
    if (weapon)
        person->SetAction(personstatus, /*isAction=*/true, {}, weapon->career);
    person->SetShowEquip(weapon);
}

void HeroModelEnemy::UpdateUI() { Stand(PersonModel::CreateEnemyPersonModel(data->urlSwf, Layer())); }
