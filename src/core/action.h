#pragma once

#include "platform/guard.h"
#include "platform/ref.h"

#include <algorithm>
#include <array>
#include <cstring>
#include <functional>
#include <vector>

/// A call to be made later, of a member function or of any other function. If the object no longer exists, the call does nothing. Two
/// actions are equal if they call the same member function of the same object, or if one is a copy of the other.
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

    /// If the function can be called after its creator was deleted, it must capture a Ref, Keep or Ptr, never `this`.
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
        const auto call = call_; // a copy, because the function may replace this action
        (*call)(args...);
    }

    friend bool operator==(const Action& a, const Action& b)
    {
        return a.call_ == b.call_ || (a.IsOperation() && a.key_ == b.key_ && a.object_ == b.object_);
    }

private:
    using Call = std::function<void(Args...)>;

    bool IsOperation() const { return key_ != Key(); }

    // Pointers to member functions can't be sorted or hashed, so their bytes are stored and compared.
    using Key = std::array<std::byte, 2 * sizeof(void*)>;
    Key key_ {};
    Ref<Object> object_;
    std::shared_ptr<const Call> call_;
};

/// A list of actions, called in the order in which they were added. An exception in one doesn't stop the others.
template <class... Args>
class Event {
public:
    void Add(Action<Args...> action) { actions_.push_back(std::move(action)); }
    /// Removes one occurrence of the action, the one that was added last.
    void Remove(const Action<Args...>& action)
    {
        const auto last = std::find(actions_.rbegin(), actions_.rend(), action);
        if (last != actions_.rend())
            actions_.erase(std::next(last).base());
    }
    void Clear() { actions_.clear(); }
    /// Returns whether there is an action whose object still exists.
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
