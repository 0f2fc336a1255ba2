#include "net/request.h"

#include "net/socketserver.h"
#include "platform/ui/lastclick.h"

Request& Request::Locks(Ref<Widget> control)
{
    locked_.push_back(control);
    return *this;
}

/// Disables a control as long as any request that has locked it is running.
class ControlLock : public Component {
public:
    static void Take(const Ref<Widget>& control)
    {
        if (!control)
            return;
        const Ref<ControlLock> known = control->object->Find<ControlLock>();
        const Ref<ControlLock> lock = known ? known : control->object->Add<ControlLock>();
        if (lock->count_++ == 0)
            lock->touch_ = std::exchange(control->touch, Touchable::Off);
    }

    static void Release(const Ref<Widget>& control)
    {
        const Ref<ControlLock> lock = control ? control->object->Find<ControlLock>() : nullptr;
        if (lock && --lock->count_ == 0)
            control->touch = lock->touch_;
    }

private:
    int32_t count_ = 0;
    Touchable touch_ = Touchable::On;
};
DESCRIBE(ControlLock)

void Request::Send(Component& owner)
{
    Send(owner, [](Component&) { });
}

/// Sends the request, and locks its controls until the answer arrives. If `owner` has been destroyed by then, the callbacks run only if
/// `Finishes` was called.
void Request::SendFor(Component& owner, std::function<void(const json::object&)> done, std::function<void(const std::string&)> refused)
{
    World& world = TheWorld();
    const bool isPressed
        // for requests with the curtain, SocketController and SocketServer tell LastClick about request and answer
        = curtain_ == Curtain::Hide && !locked_.empty();
    std::ranges::for_each(locked_, ControlLock::Take);
    if (isPressed)
        world.Get<LastClick>().UseUp(world.clock);
    const auto ends = [locked = locked_, alive = Ref<Component>(owner), finishes = finishes_, isPressed, &world] {
        std::ranges::for_each(locked, ControlLock::Release);
        if (isPressed)
            world.Get<LastClick>().Answered(world.clock);
        return finishes || alive;
    };
    SocketController::api(
        name_, std::move(parameters_),
        [ends, done](const json::object& reply) {
            if (ends())
                done(reply);
        },
        [ends, refused](const json::object&, const std::string& error) {
            if (ends())
                refused(error);
        },
        curtain_);
    if (isRepeated_)
        world.Get<LastClick>().Free();
    if (curtain_ == Curtain::Hide && (!locked_.empty() || finishes_))
        SocketServer::ShowIfLate(name_); // if the answer is late, the curtain appears; otherwise the player might press again and pay twice
}
