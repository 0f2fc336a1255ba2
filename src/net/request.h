#pragma once

#include "net/socketcontroller.h"
#include "platform/component.h"

class Widget;

/// What a screen or another component asks of the server:
///
///     Request("Mail.GetPrize", { { "id", mail->id } }).Send(*this, &MailPanel::OnGot);
///
/// OnGot takes the reply (`const json::object&`) or nothing. In its place may stand a function that is given the
/// component, so that nothing of the screen is captured:
///
///     .Send(*this, [id](MailPanel& panel, const json::object& reply) { panel.Remove(id); });
///
/// A second one hears of a refusal, whose text the player has seen already; it may take the text (`const
/// std::string&`). One of the two always runs, also when the server stays silent, but neither after the component's
/// death, unless the request `Finishes`.
class [[nodiscard]] Request {
public:
    explicit Request(std::string name, json::object parameters = {})
        : name_(std::move(name))
        , parameters_(std::move(parameters))
    {
    }

    /// This control takes no touches until the request has ended. Only for quiet requests: under the curtain nothing can be touched.
    Request& Locks(Ref<Widget> control);
    /// Shows no loading curtain, so the player can go on meanwhile.
    Request& Quietly()
    {
        curtain_ = Curtain::Hide;
        return *this;
    }
    /// For buttons that raise something step by step, and are pressed as fast as one can: each press counts. Otherwise the second press of
    /// a double one does nothing.
    Request& Repeatedly()
    {
        isRepeated_ = true;
        return *this;
    }
    /// What follows the answer must happen even if the component is gone; its fields can still be read then.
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
    /// For requests whose answer only changes records.
    void Send(Component& owner);

private:
    void SendFor(Component& owner, std::function<void(const json::object&)> done, std::function<void(const std::string&)> refused);

    std::string name_;
    json::object parameters_;
    std::vector<Ref<Widget>> locked_;
    Curtain curtain_ = Curtain::Show;
    bool finishes_ = false, isRepeated_ = false;
};
