#pragma once

#include "core/constutility.h"
#include "core/theworld.h"
#include "platform/any.h"
#include "platform/signal.h"

/// What travels over the message bus. It lives for the call only.
struct Message {
    std::string type;
    Any data;
    Ref<Object> sender;
    std::string recipient;
};

/// Messages between parts of the game that don't know each other, by the keys in ConstUtility:
///
///     MessageBus::AddListener(ConstUtility::MESSAGEGAMESETTING, *this, &Fog::UpdateSetting);
///     MessageBus::SendMessage(ConstUtility::MESSAGEGAMESETTING);
///
/// A message arrives before SendMessage returns, at those who listen then. One with a recipient reaches only
/// listeners that asked for that recipient, one without only those that didn't. Nothing is stored.
class MessageBus {
public:
    explicit MessageBus(World&);

    /// The operation takes the `const Message&`, or nothing. A dead listener falls away by itself.
    template <class T, class Base, class... Params>
    static void AddListener(std::string_view type, T& listener, void (Base::*operation)(Params...), std::string_view recipient = "")
    {
        Channel(type, recipient).Add(listener, operation);
    }
    template <class T, class Base, class... Params>
    static void RemoveListener(std::string_view type, T& listener, void (Base::*operation)(Params...), std::string_view recipient = "")
    {
        if (HasWorld())
            Channel(type, recipient).Remove(listener, operation);
    }

    /// Whether anybody would hear it. Who waits for an answer asks first.
    static bool IsHeard(std::string_view type, std::string_view recipient = "") { return bool(Channel(type, recipient)); }

    static void SendMessage(std::string_view type, Any data = {}, Ref<Object> sender = {}, std::string_view recipient = "");

private:
    static Signal<Message>& Channel(std::string_view type, std::string_view recipient);

    std::map<std::pair<std::string, std::string>, Signal<Message>> channels_;
};
