#pragma once

#include "core/constutility.h"
#include "core/theworld.h"
#include "platform/any.h"
#include "platform/signal.h"

#include <map>

/// A message on the message bus. It exists only during the call of SendMessage.
struct Message {
    std::string type;
    Any data;
    Ref<Object> sender;
    std::string recipient;
};

/// Sends messages between parts of the game that don't include each other. The types are listed in ConstUtility:
///
///     MessageBus::AddListener(ConstUtility::MESSAGEGAMESETTING, *this, &Fog::UpdateSetting);
///     MessageBus::SendMessage(ConstUtility::MESSAGEGAMESETTING);
///
/// SendMessage calls all current listeners before it returns; messages aren't stored for later listeners. A message with a recipient
/// reaches only listeners that were added for this recipient, and a message without one only those that were added without.
class MessageBus {
public:
    explicit MessageBus(World&);

    /// The member function has the parameter `const Message&`, or none. A listener is removed automatically when it is deleted.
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

    /// Returns whether there is a listener. Senders that need an answer check this first.
    static bool IsHeard(std::string_view type, std::string_view recipient = "") { return bool(Channel(type, recipient)); }

    static void SendMessage(std::string_view type, Any data = {}, Ref<Object> sender = {}, std::string_view recipient = "");

private:
    static Signal<Message>& Channel(std::string_view type, std::string_view recipient);

    std::map<std::pair<std::string, std::string>, Signal<Message>> channels_;
};
