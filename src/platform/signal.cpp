#include "platform/signal.h"

#include <algorithm>

struct HandlerList::List {
    std::vector<std::shared_ptr<Handler>> handlers;
    int running = 0;

    // Erases handlers that were removed or whose objects are dead. While handlers run, their indices must stay the same.
    void Tidy()
    {
        if (running == 0)
            std::erase_if(handlers, [](const auto& handler) { return !handler->Works(); });
    }
};

std::vector<Binding> HandlerList::Bindings() const
{
    std::vector<Binding> all;
    for (size_t i = 0; list_ && i < list_->handlers.size(); ++i)
        if (const auto& handler = *list_->handlers[i]; handler.IsBound() && handler.Works())
            all.push_back(handler.binding);
    return all;
}

HandlerList::operator bool() const
{
    return list_ && std::ranges::any_of(list_->handlers, [](const auto& handler) { return handler->Works(); });
}

void HandlerList::RemoveAll()
{
    if (list_)
        for (auto& handler : list_->handlers)
            handler->removed |= !handler->IsBound();
}

size_t HandlerList::BoundCount() const
{
    return list_ ? std::ranges::count_if(list_->handlers, [](const auto& handler) { return handler->IsBound() && handler->Works(); }) : 0;
}

void HandlerList::Add(std::shared_ptr<Handler> handler)
{
    if (!list_)
        list_ = std::make_shared<List>();
    list_->Tidy();
    list_->handlers.push_back(std::move(handler));
}

/// Removes the newest handler that calls this operation of the object.
void HandlerList::RemoveLast(Object& object, const OperationKey& key)
{
    if (!list_)
        return;
    for (size_t i = list_->handlers.size(); i-- > 0;) {
        auto& handler = *list_->handlers[i];
        if (handler.Works() && handler.object == Ref<Object>(object) && handler.key == key) {
            handler.removed = true;
            return;
        }
    }
}

void HandlerList::Run(void (*call)(const void* arguments, const Handler&), const void* arguments) const
{
    if (!list_)
        return;
    const auto list = list_; // a copy of the pointer, because a handler may destroy the signal itself
    ++list->running;
    for (size_t i = 0, count = list->handlers.size(); i < count; ++i) {
        const auto handler = list->handlers[i]; // a copy, because a handler may add others, which reallocates the list
        if (handler->Works())
            Guard(handler->object.Get(), "signal handler", [&] { call(arguments, *handler); });
    }
    --list->running;
    list->Tidy();
}
