#include "ui/framework/main/maintopbtn.h"

#include "core/above/teach.h"
#include "core/above/town.h"
#include "core/prefs.h"
#include "core/theworld.h"
#include "game/singleton.h"
#include "platform/ui/list.h"
#include "platform/ui/ui.h"
#include "ui/framework/main/mainbackview.h"
#include "ui/framework/main/maincontroller.h"
#include "ui/framework/views/screenlayers.h"
#include "ui/framework/views/tabcontroller.h"

#include <fmt/format.h>

DESCRIBE(MainTopBtn, txtTitle, btnHelp, OnClickBack, OnClickHelp, onClickCity)

namespace {

Ref<MainTopBtn> running;
std::vector<Ptr<TopVO>> history; // the present screen comes last
double closedAt = 0; // when the last screen closed, in seconds of real time
const bool registered = OnFreshStart([] {
    running = nullptr;
    history.clear();
    closedAt = 0;
});

std::vector<MainTopBtn::Holdup>& Holdups()
{
    static std::vector<MainTopBtn::Holdup> holdups;
    return holdups;
}

/// Removes the mark "(Clone)" from the name of a created object.
void CutClone(std::string& name)
{
    for (size_t at = name.find("(Clone)"); at != name.npos; at = name.find("(Clone)"))
        name.erase(at, 7);
}

bool IsShowing(const Ptr<TopVO>& entry) { return entry->view && entry->view->ActiveInScene(); }

/// Returns whether a screen is open, even if a cutscene hides the layer that it lies in.
bool IsOpen(const Ptr<TopVO>& entry) { return entry->isView ? entry->view && entry->view->Active() : IsShowing(entry); }

/// Clears the history when a screen opens from the town. If the last screen closed less than a second ago, the new one takes its place
/// instead, and the history stays.
const bool beginsInTown = MainController::OnSwitching([](const std::string&, bool isClosing) {
    constexpr double moment = 1;
    if (!isClosing && std::ranges::none_of(history, IsOpen) && TheWorld().clock.RealNow() - closedAt > moment)
        history.clear();
});

/// Closes the windows below the title bar. They were opened over the last screen, and close with it.
void CloseWindows()
{
    for (const auto& layer : { MainController::ContainerNormal(), MainController::ContainerMiddle() })
        for (const auto& view : layer ? layer->FindAll<UIView>() : std::vector<Ref<UIView>>())
            if (!view->isBack)
                MainController::CloseUI(view->object->name);
}

/// Returns the path of an element within its screen, by which its state is stored.
std::string PathOf(GameObject& list, const GameObject& view)
{
    std::string path;
    for (Ref<GameObject> each = list; each && each.Get() != &view; each = each->transform->Parent())
        path = each->name + "/" + path;
    return path;
}

/// Returns the scroll positions of all lists in a screen that aren't at their beginning.
std::map<std::string, float> ListsOf(GameObject& view)
{
    std::map<std::string, float> lists;
    for (const auto& list : view.FindAll<ScrollView>(Look::Everywhere))
        if (list->Offset() > 0)
            lists[PathOf(*list->object, view)] = list->Offset();
    return lists;
}

/// Returns the selected tabs in a screen.
std::map<std::string, int32_t> TabsOf(GameObject& view)
{
    std::map<std::string, int32_t> chosen;
    for (const auto& tabs : view.FindAll<TabController>(Look::Everywhere))
        chosen[PathOf(*tabs->object, view)] = tabs->Chosen();
    return chosen;
}

/// Stores the state of a screen that the player leaves, to restore it when they come back: its data, its tabs and its lists.
void NoteState(TopVO& entry)
{
    const auto screen = entry.view->Find<UIViewController<>>();
    entry.data = screen ? screen->LeftWith() : Any();
    entry.tabs = TabsOf(*entry.view);
    entry.lists = ListsOf(*entry.view);
}

/// Selects the tabs that were selected when the player left a screen.
void PressTabs(GameObject& view, const std::map<std::string, int32_t>& left)
{
    constexpr int32_t deepest = 3; // a page may contain tabs, which exist only while it is visible
    for (int32_t depth = 0; depth < deepest; ++depth)
        for (const Ref<TabController>& tabs : view.FindAll<TabController>())
            if (const auto chosen = left.find(PathOf(*tabs->object, view)); chosen != left.end() && tabs->Chosen() != chosen->second)
                tabs->Press(chosen->second);
}

/// Scrolls the lists of a screen to their old positions, and removes those from `left` that have reached them. Returns whether any list has
/// rows.
bool ScrollLists(GameObject& view, std::map<std::string, float>& left)
{
    constexpr int32_t rounds = 4; // some lists know their length only after scrolling
    bool hasRows = false;
    for (int32_t round = 0; round < rounds && !left.empty(); ++round) {
        view.world.Find<Ui>()->LayOut(); // rows may just have been added
        for (const auto& list : view.FindAll<ScrollView>()) {
            const auto offset = left.find(PathOf(*list->object, view));
            if (offset == left.end() || list->Longest() == 0)
                continue;
            hasRows = true;
            list->Offset(std::min(offset->second, list->Longest()));
            if (list->Offset() == offset->second)
                left.erase(offset);
        }
    }
    return hasRows;
}

/// Gives a screen that opens again its tabs and the positions of its lists. The tabs are selected in the first frame after its components
/// have started, since some select a tab by themselves then. The screen isn't visible before.
Routine Restore(Ref<GameObject> view, TopVO left)
{
    do
        co_await NextFrame();
    while (view && !view->ActiveInScene());
    co_await NextFrame();
    if (view)
        PressTabs(*view, left.tabs);
    // Many lists wait for a reply of the server. It should be there after two seconds, and once there are rows, little changes.
    const Clock& clock = TheWorld().clock;
    for (double due = clock.RealNow() + 2; view && !left.lists.empty() && clock.RealNow() < due; co_await NextFrame())
        if (ScrollLists(*view, left.lists))
            due = std::min(due, clock.RealNow() + 0.2);
}

auto Find(std::string_view name)
{
    return std::ranges::find(history, name, [](const auto& entry) -> std::string_view { return entry->viewName; });
}

}

bool MainTopBtn::OnLeaving(Holdup holdup)
{
    Holdups().push_back(std::move(holdup));
    return true;
}

Ref<MainTopBtn> MainTopBtn::instance() { return running; }
const std::vector<Ptr<TopVO>>& MainTopBtn::History() { return history; }

void MainTopBtn::Forget(const std::vector<std::string_view>& closing)
{
    std::erase_if(history, [&](const auto& entry) { return std::ranges::find(closing, entry->viewName) != closing.end(); });
    if (std::ranges::none_of(history, IsShowing))
        history.clear();
    else if (running)
        running->ShowTop();
}

void MainTopBtn::OnCreate()
{
    if (!running)
        running = *this;
}

void MainTopBtn::OnDestroy()
{
    history.clear();
    running = nullptr;
}

// ---- The history ----

void MainTopBtn::AddHistory(TopVO entry)
{
    CutClone(entry.viewName);
    if (entry.viewName == "GuildMember")
        std::erase_if(history, [](const auto& each) { return each->viewName == "GuildList"; });
    if (const auto old = Find(entry.viewName); old != history.end()) {
        entry.tabs = (*old)->tabs;
        entry.lists = (*old)->lists;
        history.erase(old);
    }
    history.push_back(New<TopVO>(std::move(entry)));
    setHelpBtn(history.back());
    setTitle(history.back()->titleName);
}

void MainTopBtn::AddHistory_Back(std::string viewName)
{
    CutClone(viewName);
    if (history.empty())
        return;
    Ptr<TopVO> below;
    if (const auto known = Find(viewName); known != history.end()) {
        below = *known;
        history.erase(known);
    } else {
        below = New<TopVO>();
        below->viewName = viewName;
    }
    history.insert(history.empty() ? history.end() : history.end() - 1, below);
}

void MainTopBtn::Remove(std::string_view name)
{
    std::erase_if(history, [&](const auto& entry) { return entry->viewName == name; });
}

void MainTopBtn::setTitleName(std::string viewName, const std::string& title)
{
    CutClone(viewName);
    const auto entry = Find(viewName);
    if (entry == history.end())
        return;
    (*entry)->titleName = title;
    setHelpBtn(*entry);
    setTitle(title);
}

void MainTopBtn::setHelpBtn(const Ptr<TopVO>& entry) { btnHelp->Shown(entry && entry->hasHelp); }

void MainTopBtn::setTitle(const std::string& title)
{
    if (!title.empty())
        txtTitle->text = title;
}

/// Shows the title and the help button of the topmost visible screen other than `besides`.
void MainTopBtn::ShowTop(std::string_view besides)
{
    for (auto entry = history.rbegin(); entry != history.rend(); ++entry) {
        if ((*entry)->viewName == besides || !IsShowing(*entry))
            continue;
        setHelpBtn(*entry);
        return setTitle((*entry)->titleName);
    }
}

void MainTopBtn::RemoveViewHistory(MainTopBackVO vo)
{
    CutClone(vo.viewName);
    closedAt = world.clock.RealNow();
    const auto closing = Find(vo.viewName);
    if (closing == history.end())
        return;
    if (!(*closing)->isView || vo.isClickBack || !vo.isSave)
        history.erase(closing);
    else if ((*closing)->view)
        NoteState(**closing);
    ShowTop(vo.viewName);
}

/// Opens a screen again, with the tabs and the positions of lists that it had when the player left it. Returns whether it opens.
bool MainTopBtn::Reopen(const TopVO& entry)
{
    restoring_.Stop();
    const auto restore = [self = Ref<MainTopBtn>(*this), entry](const Ref<GameObject>& view) {
        if (self && view)
            self->restoring_ = self->world.routines.Start(Restore(view, entry));
    };
    return MainController::Reopen(entry.viewName, { .parent = entry.contParent, .data = entry.data, .callBack = restore });
}

// ---- Handlers of the buttons ----

/// Calls `goOn` at once, unless something holds the player up. In that case, it is called when that has ended.
void MainTopBtn::Leave(Way way, void (MainTopBtn::*goOn)())
{
    for (const auto& holdup : Holdups())
        if (holdup(way, [bar = Ref<MainTopBtn>(*this), goOn] {
                if (bar)
                    (*bar.*goOn)();
            }))
            return;
    (this->*goOn)();
}

void MainTopBtn::OnClickBack()
{
    if (!history.empty() && !isGoingHome_)
        Leave(Way::Back, &MainTopBtn::GoBack);
}

/// Leaves the topmost visible screen or panel of the history.
void MainTopBtn::GoBack()
{
    for (size_t i = history.size(); i-- > 0;) {
        if (!IsShowing(history[i]))
            continue;
        if (history[i]->view->Find<UIView>())
            return GoBackFrom(i);
        if (const auto panel = history[i]->view->Find<MainBackView>())
            return panel->keyDownCheck();
    }
}

/// Closes a screen, and shows the one below it in the history.
void MainTopBtn::GoBackFrom(size_t index)
{
    const auto entry = history[index];
    const auto below = index > 0 ? history[index - 1] : nullptr;
    if (Singleton::isValue()) // the list of battle modes shows the one again that the player has just left
        Prefs().Set("BackLiLian", json::value(fmt::format("{},{}", entry->viewName, Singleton::Instance()->curServerTime())));
    if (!below) {
        MainController::CloseUI(entry->viewName);
        CloseWindows();
    } else if (IsShowing(below) && (!below->isView || UIViewManager::FindStanding(below->viewName))) { // it lies below this one
        entry->view->Find<UIView>()->keyDownCheck();
        MainController::CloseUI(entry->viewName);
    } else {
        // A page in the same layer takes the place of this one, and each fades into the other.
        const ScreenPlace place = PlaceOf(below->viewName);
        const auto layer = below->contParent || place.layer != ScreenLayer::Normal ? below->contParent : MainController::ContainerNormal();
        const bool isReplaced = layer == entry->view->transform->Parent() && !place.isAdd;
        entry->view->Find<UIView>()->isClickTopBack = true;
        if (Reopen(*below) && isReplaced)
            return; // until it closes, the title bar still leads away from it, as the other page may fail to load
        MainController::CloseUI(entry->viewName);
    }
    std::erase(history, entry); // searched again, as handlers may have changed the list
    ShowTop();
}

void MainTopBtn::OnClickHelp()
{
    for (size_t i = history.size(); i-- > 0;) {
        if (!IsShowing(history[i]))
            continue;
        if (const auto view = history[i]->view->Find<UIView>())
            return view->keyDownHelp();
        if (const auto panel = history[i]->view->Find<MainBackView>())
            return panel->keyDownHelp();
    }
}

void MainTopBtn::onClickCity()
{
    above::town->ForgetPlace();
    Leave(Way::City, &MainTopBtn::OnClickCityAfter);
}

/// Closes all pages, so that the player sees the town.
void MainTopBtn::OnClickCityAfter()
{
    if (history.empty())
        return;
    isGoingHome_ = true; // the handler of a page for "back" may itself act as if "back" were pressed
    for (const auto& entry : std::vector(history)) {
        const auto view = entry->isView ? UIViewManager::FindPanel(entry->viewName) : nullptr;
        if (!entry->isView && entry->view)
            entry->view->Destroy();
        if (!view || !view->object->Active())
            continue;
        if (!view->evt.Bindings().empty())
            view->evt();
        MainController::CloseUI(entry->viewName);
    }
    isGoingHome_ = false;
    history.clear();
    CloseWindows();
    Teach::StepNext(-1); // continues the tutorial, whatever it waits for
}
