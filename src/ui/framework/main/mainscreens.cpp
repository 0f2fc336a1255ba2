#include "core/above/screens.h"
#include "core/theworld.h"
#include "ui/framework/effects/screenfade.h"
#include "ui/framework/main/maincontroller.h"
#include "ui/framework/main/maintopbtn.h"
#include "ui/framework/main/townontop.h"
#include "ui/framework/views/uicontroller.h"
#include "ui/framework/views/uiviewmanager.h"
#include "ui/framework/views/whenclosed.h"

namespace {

/// What the layers below do with screens.
class MainScreens : public above::Screens {
public:
    bool HasMain() override { return bool(MainController::instance()); }
    bool IsTownOnTop() override { return ::IsTownOnTop(TheWorld()); }

    bool Open(const std::string& view, Any data) override { return MainController::OpenUI(view, { .data = std::move(data) }); }
    bool OpenAtOnce(const std::string& view, Any data) override { return MainController::Reopen(view, { .data = std::move(data) }); }
    void OpenWhenFree(const std::string& view) override { MainController::instance()->AddPopViewNameHandle(view, /*isAdd=*/true); }

    bool IsOpen(std::string_view view) override { return bool(UIViewManager::FindPanel(view)); }
    bool IsVisible(std::string_view view) override { return UIViewManager::HasPanelActiv(view); }
    void WhenClosed(std::string_view view, std::function<void()> then) override { ::WhenClosed(view, std::move(then)); }
    void Close(const std::string& view) override { MainController::CloseUI(view); }
    void FadeAway(const std::string& view) override { MainController::CloseUIToView(view, {}); }
    void Dismiss(const std::vector<std::string_view>& views) override
    {
        for (const std::string_view view : views)
            if (IsOpen(view))
                MainController::CloseUIToView(std::string(view), { .additional = true, .queued = true });
        MainTopBtn::Forget(views);
    }

    Ref<GameObject> Front() override { return UIController::CanvasFront(); }
    Routine Fade(bool isOut, float seconds) override { return ScreenFade::Fade(isOut, seconds, { .takesTouches = true }); }
};

const bool registered = above::screens.Provide<MainScreens>();

}
