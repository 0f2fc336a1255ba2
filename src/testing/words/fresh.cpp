#include "testing/run.h"
#include "testing/screentexts.h"
#include "ui/framework/main/maincontroller.h"
#include "ui/framework/views/uicache.h"
#include "ui/framework/views/uiviewcontroller.h"
#include "ui/framework/views/uiviewpipeline.h"

// A word that checks whether an open screen is up to date, after something has changed: opened anew, it must show the same.

namespace tour {

namespace {

/// Closes a screen and opens it again. Throws if it then shows something else.
void Fresh(Run& run, const Args& args)
{
    const std::string& view = args[0];
    run.TheClient().Pass(1.5); // screens update what depends on the time once a second
    const std::vector<std::string> before = TextsOf(run.TheUi(), view);
    const auto page = UIViewManager::FindPanel(view)->object->Find<UIViewController<>>();
    // the argument of a page may have been an order that applies only once
    const Any data = page && page->view->isBack ? page->LeftWith() : UIViewPipeline::Get(view);
    MainController::CloseUI(view);
    run.Settle();
    UICache::ClearCache();
    MainController::OpenUI(view, { .data = data });
    run.Settle();
    for (size_t i = 1; i < args.size(); ++i) {
        run.TheClient().Pass(.5);
        run.Click(args[i]);
    }
    run.TheClient().Pass(1.5);
    const std::vector<std::string> now = TextsOf(run.TheUi(), view);
    if (const std::string difference = CompareTexts(before, now); !difference.empty())
        throw std::runtime_error(difference);
}

const Words words {
    { "fresh VIEW [TAB] [TAB]", "the open screen says what it says when it is opened anew, and those tabs are pressed; both happens then",
        Fresh },
};

}

}
