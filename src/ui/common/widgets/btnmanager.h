#pragma once

#include "platform/ui/widgets.h"

#include <functional>

/// Over a row of buttons of which one is chosen. Each entry has two faces: `btns` are shown while it isn't chosen,
/// `btnDisables` while it is. A button that can't be touched keeps its face.
class BtnManager : public Component {
public:
    void OnClick(int32_t index);
    void selectIndex(int32_t index);
    void Reset();
    int32_t CurrIndex() const { return currindex; }

private:
    void OnCreate() override;

    std::vector<Ref<Widget>> btns, btnDisables;
    int32_t currindex = 0;
};

/// Makes elements tabs that a screen made or found. Each has two children, "enabled" for the chosen one and "disabled"
/// for the others.
class BtnArrSwitch {
public:
    using Action = std::function<void()>;

    /// `filterIDs` are the numbers, from 1, of tabs that do their work without becoming chosen.
    BtnArrSwitch(std::vector<Ref<GameObject>> btnArr, std::vector<Action> actionArr, std::vector<int32_t> filterIDs = {});
    ~BtnArrSwitch() { onRemove(); }
    BtnArrSwitch(const BtnArrSwitch&) = delete;
    BtnArrSwitch& operator=(const BtnArrSwitch&) = delete;

    /// Chooses a tab by its number, from 1. 0 chooses none.
    void initSelect(int32_t selectID);
    /// Presses a tab by its index, from 0.
    void onClickBtn(int32_t id);
    /// Runs the action of the chosen tab again.
    void selectAgain();
    void ClearFilterIDs(const std::vector<int32_t>& ids);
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

/// An action with its name, for menus.
struct ButtonData {
    std::string label;
    std::function<void(const std::string&)> act;
};
