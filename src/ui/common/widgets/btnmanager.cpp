/*
 * Implements two kinds of selection, both fed by a ClickListener that is added to each button and
 * calls a stored function with the button's index. BtnManager swaps two widgets per entry.
 * BtnArrSwitch swaps two children per tab and also runs an action, with `cID` as the selected
 * index or -1 for none.
 */
#include "ui/common/widgets/btnmanager.h"

namespace {

/// Passes the clicks on an element to a function, for classes that aren't derived from Object and so can't handle signals.
class ClickListener : public Component {
public:
    std::function<void()> clicked;

private:
    void OnCreate() override { Button()->click.Add(*this, &ClickListener::OnClick); }
    void OnDestroy() override { Button()->click.Remove(*this, &ClickListener::OnClick); }
    // `clicked` must be set before the first click, since calling an empty std::function throws.
    void OnClick() { clicked(); }
    Ref<Widget> Button() const { return object->Find<Widget>(); }
};

bool CanBeTouched(const Ref<Widget>& button) { return button->touch == Touchable::On; }

}

DESCRIBE(BtnManager, btns, btnDisables)
DESCRIBE(ClickListener)

void BtnManager::OnCreate()
{
    for (size_t i = 0; i < btns.size(); ++i) {
        btns[i]->object->Add<ClickListener>()->clicked = [self = Ref<BtnManager>(*this), i] { self->OnClick(int32_t(i)); };
        // `at` throws if `btnDisables` is shorter than `btns`. The loops in OnClick and Reset use
        // plain indexes and rely on this.
        btnDisables.at(i)->Shown(false);
    }
}

void BtnManager::OnClick(int32_t index)
{
    currindex = index;
    for (size_t i = 0; i < btns.size(); ++i) {
        if (!CanBeTouched(btns[i]))
            continue;
        btns[i]->Shown(int32_t(i) != index);
        btnDisables[i]->Shown(int32_t(i) == index);
    }
}

void BtnManager::selectIndex(int32_t index)
{
    currindex = index;
    btns.at(size_t(index))->Shown(false);
    btnDisables.at(size_t(index))->Shown(true);
}

void BtnManager::Reset()
{
    currindex = 0;
    for (size_t i = 0; i < btns.size(); ++i) {
        btns[i]->touch = btnDisables[i]->touch = Touchable::On;
        btns[i]->Shown(true);
        btnDisables[i]->Shown(false);
    }
}

BtnArrSwitch::BtnArrSwitch(std::vector<Ref<GameObject>> tabs, std::vector<Action> actions, std::vector<int32_t> filter)
    : btnArr(std::move(tabs))
    , actionArr(std::move(actions))
    , filterIDs(std::move(filter))
{
    for (size_t i = 0; i < btnArr.size(); ++i) {
        const auto listener = btnArr[i]->Add<ClickListener>();
        // The bare `this` is valid only as long as this object lives, so the destructor has to
        // remove the listeners through onRemove.
        listener->clicked = [this, i] { onClickBtn(int32_t(i)); };
        listeners_.push_back(listener);
    }
    ShowFaces();
}

void BtnArrSwitch::onRemove()
{
    for (const auto& listener : listeners_)
        if (listener)
            listener->Destroy(When::Now);
    // Makes a second call harmless, such as that of the destructor after an explicit one.
    listeners_.clear();
}

/// Shows in each tab the child for its state: "enabled" if it is selected, "disabled" if not.
void BtnArrSwitch::ShowFaces() const
{
    for (size_t i = 0; i < btnArr.size(); ++i) {
        if (!btnArr[i])
            continue;
        btnArr[i]->transform->Find("enabled")->Active(int32_t(i) == cID);
        btnArr[i]->transform->Find("disabled")->Active(int32_t(i) != cID);
    }
}

void BtnArrSwitch::Run(int32_t id) const
{
    // An index of -1, one beyond the actions or an empty function does nothing, so a tab may lack
    // an action.
    if (id >= 0 && size_t(id) < actionArr.size() && actionArr[size_t(id)])
        actionArr[size_t(id)]();
}

void BtnArrSwitch::onClickBtn(int32_t id)
{
    // Filter numbers start at 1 but `id` at 0: with a filter of 3, the tab with index 2 runs its
    // action and `cID` stays.
    if (std::ranges::find(filterIDs, id + 1) != filterIDs.end()) // these buttons act without becoming the selected tab
        return Run(id);
    if (id == cID)
        return;
    // Set before the action runs, so that the action already sees the new tab in currID.
    cID = id;
    ShowFaces();
    Run(id);
}

// With 4 tabs, 2 becomes index 1, 9 becomes 3, and 0 becomes -1, which deselects and runs nothing.
void BtnArrSwitch::initSelect(int32_t selectID) { onClickBtn(std::clamp(selectID, 0, int32_t(btnArr.size())) - 1); }

void BtnArrSwitch::selectAgain()
{
    if (cID < 0)
        return;
    ShowFaces();
    Run(cID);
}

void BtnArrSwitch::ClearFilterIDs(const std::vector<int32_t>& ids)
{
    std::erase_if(filterIDs, [&](int32_t id) { return std::ranges::find(ids, id) != ids.end(); });
}
