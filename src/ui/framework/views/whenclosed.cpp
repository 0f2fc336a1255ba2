#include "ui/framework/views/whenclosed.h"

#include "core/theworld.h"
#include "platform/guard.h"
#include "ui/framework/views/uiview.h"

#include <vector>

namespace {

/// Stores the callbacks that wait for a view to close, with the names of these views.
class Waiting : public Object {
public:
    explicit Waiting(World&) { UIView::HideEvent().Add(*this, &Waiting::OnClosed); }

    std::vector<std::pair<std::string, std::function<void()>>> calls;

private:
    void OnClosed(const std::string& name)
    {
        std::vector<std::function<void()>> due;
        std::erase_if(calls, [&](auto& call) {
            if (call.first == name)
                due.push_back(std::move(call.second));
            return call.first == name;
        });
        for (const auto& then : due)
            Guard(this, "after " + name, then);
    }
};

}

void WhenClosed(std::string_view viewName, std::function<void()> then)
{
    TheWorld().Get<Waiting>().calls.emplace_back(viewName, std::move(then));
}
