#include "request.h"

#include "platform/ui/widget.h"

Request& Request::Locks(Ref<Widget> control)
{
    locked_.push_back(control);
    return *this;
}

/// Keeps the controls of one request from being touched.
class ControlLock {
public:
    explicit ControlLock(std::vector<Ref<Widget>> controls)
    {
        for (const auto& control : controls)
            if (control)
                locked_.emplace_back(control, std::exchange(control->touch, Touchable::Off));
    }
    void Release()
    {
        for (const auto& [control, touch] : std::exchange(locked_, {}))
            if (control)
                control->touch = touch;
    }

private:
    std::vector<std::pair<Ref<Widget>, Touchable>> locked_;
};

void Request::SendFor(Component& owner, std::function<void(const json::object&)> done, std::function<void(const std::string&)> refused)
{
    const auto lock = New<ControlLock>(locked_);
    const Ref<Component> alive = owner;
    const auto ends = [lock, alive, finishes = finishes_] { lock->Release(); return finishes || alive; };
    SocketController::api(name_, std::move(parameters_),
        [ends, done](const json::object& reply) { if (ends()) done(reply); },
        [ends, refused](const json::object&, const std::string& error) { if (ends()) refused(error); }, curtain_);
}
