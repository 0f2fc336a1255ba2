#pragma once

#include "net/socketcontroller.h"
#include "platform/component.h"

class Widget;

/// A request to the server from a screen or another component:
///
///     Request("Mail.GetPrize", { { "id", mail->id } }).Send(*this, &MailPanel::OnGot);
///
/// OnGot takes the reply (`const json::object&`) or nothing. Instead of a member function, Send accepts a function that gets the component
/// as an argument, so that it needn't capture anything of the screen:
///
///     .Send(*this, [id](MailPanel& panel, const json::object& reply) { panel.Remove(id); });
///
/// A second function is called if the request is refused. It may take the error's text (`const std::string&`), which has already been shown
/// to the player. One of the two functions is always called, even if the server never answers. But neither is called if the component has
/// been destroyed, unless the request `Finishes`.
class [[nodiscard]] Request {
public:
    explicit Request(std::string name, json::object parameters = {})
        : name_(std::move(name))
        , parameters_(std::move(parameters))
    {
    }

    /// Disables a control until the request has ended. Needed only for quiet requests, because the loading curtain blocks all touches.
    Request& Locks(Ref<Widget> control);
    /// Shows no loading curtain, so that the player can continue meanwhile.
    Request& Quietly()
    {
        curtain_ = Curtain::Hide;
        return *this;
    }
    /// For buttons that players press as fast as they can, such as to raise a level: each press counts. Without this, the second press of a
    /// double press is ignored.
    Request& Repeatedly()
    {
        isRepeated_ = true;
        return *this;
    }
    /// Runs the callback even if the component has been destroyed meanwhile. Its fields can still be read then.
    Request& Finishes()
    {
        finishes_ = true;
        return *this;
    }

    template <class Owner, class Done>
    void Send(Owner& owner, Done done)
    {
        Send(owner, std::move(done), [](Owner&) { });
    }

    template <class Owner, class Done, class Refused>
    void Send(Owner& owner, Done done, Refused refused)
    {
        SendFor(
            owner,
            [self = Keep<Owner>(owner), done = std::move(done)](const json::object& reply) {
                if constexpr (std::invocable<const Done&, Owner&, const json::object&>)
                    std::invoke(done, *self, reply);
                else
                    std::invoke(done, *self);
            },
            [self = Keep<Owner>(owner), refused = std::move(refused)](const std::string& error) {
                if constexpr (std::invocable<const Refused&, Owner&, const std::string&>)
                    std::invoke(refused, *self, error);
                else
                    std::invoke(refused, *self);
            });
    }
    /// For requests without a callback, whose reply only changes records.
    void Send(Component& owner);

private:
    void SendFor(Component& owner, std::function<void(const json::object&)> done, std::function<void(const std::string&)> refused);

    std::string name_;
    json::object parameters_;
    std::vector<Ref<Widget>> locked_;
    Curtain curtain_ = Curtain::Show;
    bool finishes_ = false, isRepeated_ = false;
};
