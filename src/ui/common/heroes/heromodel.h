#pragma once

#include "data/tables/fwd.h"
#include "platform/stage/showcase.h"
#include "ui/framework/views/uiviewcontroller.h"

struct User_pet;

/// A figure inside a screen that can be told what to do.
class StandingFigure : public stage::Showcase {
public:
    StandingFigure() { w = h = layout::Size::Read("*"); }

    /// One of its clips, such as "greet"; afterwards it stands there as before. Nothing happens while nobody stands there.
    void Play(const std::string& clip, std::function<void()> done = {});

protected:
    void Stand(const std::string& look);
    void Leave() { Put(nullptr); }
    bool Stands() const { return bool(body_); }

private:
    void Rest();

    Ref<stage::Body> body_;
    std::function<void()> done_;
};

/// A hero, or the main role in what it wears: `<HeroModel id="model" w="300" h="420" tall="1.8"/>`.
class HeroModel : public DataBound<User_pet, StandingFigure> {
public:
    /// Shows a hero without a record. The role that the player plays wears its costume. Phases are 1 to 3.
    void ShowHero(int32_t pid, int32_t phase = 1);
    /// Tries a costume on, or takes it off.
    void SetDress(const Ptr<Base_dress>& costume);

    /// A click on any of them.
    static Signal<Ref<HeroModel>>& onClickModel();
    /// Somebody stands there, perhaps the same as before.
    Signal<Ref<HeroModel>> onLoadModelComplete;

protected:
    void UpdateUI() override;
    void UpdateUINull() override;
    bool TakesPress() const override { return bool(onClickModel()) || StandingFigure::TakesPress(); }
    void OnClick(const Touch&) override { onClickModel()(*this); }

private:
    struct Look {
        bool operator==(const Look&) const = default;
        int32_t pid = 0, phase = 0, suit = 0;
    };
    void Show(const Look& look);

    Look shown_;
};

/// An enemy out of the table.
class HeroModelEnemy : public DataBound<Base_enemy, StandingFigure> {
protected:
    void UpdateUI() override;
    void UpdateUINull() override { Leave(); }
};
