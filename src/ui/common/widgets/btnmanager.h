#pragma once

#include "platform/ui/widgets.h"

#include <functional>

/// Handles a row of buttons of which one is selected. Each entry has two widgets: that in `btns` is visible while the entry isn't selected,
/// that in `btnDisables` while it is.
class BtnManager : public Component {
public:
    /// Shows this entry as selected, and the others as not selected. Buttons that can't be touched don't change.
    void OnClick(int32_t index);
    /// Shows this entry as selected, but leaves the others as they are.
    void selectIndex(int32_t index);
    /// Makes all buttons usable again, with none selected.
    void Reset();
    int32_t CurrIndex() const { return currindex; }

private:
    void OnCreate() override;

    std::vector<Ref<Widget>> btns, btnDisables;
    int32_t currindex = 0;
};

/// Handles elements as tabs, which a screen has created or found. Each has two children: "enabled" is visible while the tab is selected,
/// and "disabled" while it isn't.
class BtnArrSwitch {
public:
    using Action = std::function<void()>;

    /// `filterIDs` are the numbers, from 1, of tabs that only run their action and don't become selected.
    BtnArrSwitch(std::vector<Ref<GameObject>> btnArr, std::vector<Action> actionArr, std::vector<int32_t> filterIDs = {});
    ~BtnArrSwitch() { onRemove(); }
    BtnArrSwitch(const BtnArrSwitch&) = delete;
    BtnArrSwitch& operator=(const BtnArrSwitch&) = delete;

    /// Selects a tab by its number, from 1. With 0, none is selected.
    void initSelect(int32_t selectID);
    /// Acts as if the tab with this index, from 0, were clicked.
    void onClickBtn(int32_t id);
    /// Runs the action of the selected tab again.
    void selectAgain();
    /// Makes tabs that only ran their action selectable. `ids` are their numbers, from 1.
    void ClearFilterIDs(const std::vector<int32_t>& ids);
    /// Stops reacting to clicks.
    void onRemove();
    int32_t currID() const { return cID; }

private:
    void ShowFaces() const;
    void Run(int32_t id) const;

    std::vector<Ref<GameObject>> btnArr;
    std::vector<Action> actionArr;
    std::vector<int32_t> filterIDs;
    std::vector<Ref<Component>> listeners_;
    int32_t cID = -1;
};

/// The name and the action of an entry in a menu.
struct ButtonData {
    std::string label;
    std::function<void(const std::string&)> act;
};
