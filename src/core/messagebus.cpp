#include "core/messagebus.h"

MessageBus::MessageBus(World&) { }

void MessageBus::SendMessage(std::string_view type, Any data, Ref<Object> sender, std::string_view recipient)
{
    if (HasWorld())
        Channel(type, recipient)({ std::string(type), std::move(data), sender, std::string(recipient) });
}

/// Returns the listeners for this type and recipient.
Signal<Message>& MessageBus::Channel(std::string_view type, std::string_view recipient)
{
    return TheWorld().Get<MessageBus>().channels_[{ std::string(type), std::string(recipient) }];
}
