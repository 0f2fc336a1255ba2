#pragma once

#include "platform/ui/widgets.h"

/// Chooses one of a few: `<DropDown id="sort" options="50115|Level,101|Power" changed="OnSort"/>`. It shows the chosen option;
/// its list opens over everything else.
class DropDown : public Button {
public:
    int32_t Value() const { return value_; }
    /// Tells `changed` when it is another one.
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
    void Leave() { pick(-1); }

    Ref<Widget> window, list;
    Ref<class ScrollView> view;
    Signal<int32_t> pick; // -1: none

protected:
    bool TakesPress() const override { return true; }
    void OnClickInside(Widget& clicked) override;
};
