#pragma once

#include "platform/ui/widgets.h"

/// Lets the player choose one of a few options: `<DropDown id="sort" options="50115|Level,101|Power" changed="OnSort"/>`. The button shows
/// the chosen one, and opens a list in front of everything else.
class DropDown : public Button {
public:
    int32_t Value() const { return value_; }
    /// Chooses an option. Emits `changed` if it is another one than before.
    void Value(int32_t value);

    std::vector<Caption> options;
    Caption caption; // shown instead of the option, such as "Show: Weapons"
    Signal<int32_t> changed;

protected:
    bool Changed() override;
    void OnClick(const Touch&) override;

private:
    void OnCreate() override;
    void OnDisable() override { Close(); }
    void Pick(int32_t option);
    void Close();
    void PlaceList(Widget& canvas) const;

    int32_t value_ = 0;
    Ref<class DropDownList> list_;
};

/// The open list. A tap beside it and the back key close it. Its template is in ui/DropDown.xml.
class DropDownList : public Box {
public:
    void Leave() { pick(-1); } // closes the list without a choice

    Ref<Widget> window, list;
    Ref<class ScrollView> view;
    Signal<int32_t> pick; // emitted with the chosen option, or -1 for none

protected:
    bool TakesPress() const override { return true; }
    void OnClickInside(Widget& clicked) override;
};
