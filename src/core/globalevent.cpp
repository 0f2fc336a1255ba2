#include "core/globalevent.h"

/// Returns the event of this type, or null for an unknown type.
Event<const json::value&>* GlobalEvent::Find(GameEventType type)
{
    const auto index = static_cast<size_t>(type);
    return index < events_.size() ? &events_[index] : nullptr;
}

void GlobalEvent::AddEvent(GameEventType type, Action<const json::value&> action)
{
    if (auto* event = Find(type))
        event->Add(std::move(action));
}

void GlobalEvent::RemoveEvent(GameEventType type, const Action<const json::value&>& action)
{
    if (auto* event = Find(type))
        event->Remove(action);
}

void GlobalEvent::SendEvent(GameEventType type, const json::value& data)
{
    if (auto* event = Find(type))
        (*event)(data);
}
