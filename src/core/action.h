#pragma once

#include "platform/guard.h"
#include "platform/ref.h"

#include <array>
#include <cstring>
#include <functional>
#include <vector>

/// A call to be made later: an operation of an object, or any function. One whose object has died does
/// nothing. Two actions are equal when they name the same operation of the same object, or are copies.
template <class... Args>
class Action {
public:
    Action() = default;
    Action(std::nullptr_t) { }

    template <class T, class Base, class... Params>
        requires std::derived_from<T, Object>
    Action(T& object, void (Base::*operation)(Params...))
        : object_(object)
        , call_(std::make_shared<const Call>([&object, operation]([[maybe_unused]] Args... args) {
            if constexpr (sizeof...(Params) == 0)
                (object.*operation)();
            else
                (object.*operation)(args...);
        }))
    {
        static_assert(sizeof(operation) == sizeof(key_));
        std::memcpy(&key_, &operation, sizeof(key_));
    }

    /// A function that outlives its maker captures Ref, Keep or Ptr, never `this`.
    template <class Function>
        requires(!std::same_as<std::remove_cvref_t<Function>, Action> && std::invocable<Function&, Args...>)
    Action(Function function)
        : call_(std::make_shared<const Call>(std::move(function)))
    {
    }

    explicit operator bool() const { return call_ && (!IsOperation() || object_); }

    void operator()(Args... args) const
    {
        if (!*this)
            return;
        const auto call = call_; // it may replace this very action
        (*call)(args...);
    }

    friend bool operator==(const Action& a, const Action& b)
    {
        return a.call_ == b.call_ || (a.IsOperation() && a.key_ == b.key_ && a.object_ == b.object_);
    }

private:
    using Call = std::function<void(Args...)>;

    bool IsOperation() const { return key_ != Key(); }

    // A pointer to a member function has no order, but its bytes tell it apart.
    using Key = std::array<std::byte, 2 * sizeof(void*)>;
    Key key_ {};
    Ref<Object> object_;
    std::shared_ptr<const Call> call_;
};

/// Actions that run in the order they were added. One that fails doesn't keep the others from running.
template <class... Args>
class Event {
public:
    void Add(Action<Args...> action) { actions_.push_back(std::move(action)); }
    /// Takes back one registration, the last one made.
    void Remove(const Action<Args...>& action)
    {
        const auto last = std::find(actions_.rbegin(), actions_.rend(), action);
        if (last != actions_.rend())
            actions_.erase(std::next(last).base());
    }
    void Clear() { actions_.clear(); }
    /// Whether anybody would hear of it.
    explicit operator bool() const
    {
        return std::ranges::any_of(actions_, [](const auto& action) { return bool(action); });
    }

    void operator()(Args... args) const
    {
        for (const auto& action : std::vector(actions_))
            Guard(nullptr, "event", [&] { action(args...); });
    }

private:
    std::vector<Action<Args...>> actions_;
};
