#pragma once

#include "ui/framework/views/uiviewcontroller.h"

class TabController;
struct User_pet;

/// Pages about one hero, with tabs to choose one. `pages` contains the names of their templates, from which the pages are created when they
/// are first shown.
class HeroPages : public UIDataController<User_pet> {
private:
    void UpdateUI() override;
    void OnClickTab(int32_t index);

    Ref<TabController> tabs;
    Ref<Widget> place;
    std::vector<std::string> pages;
    std::map<int32_t, Ref<Cell>> made_;
};
