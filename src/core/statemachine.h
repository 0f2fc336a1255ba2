#pragma once

#include "core/log.h"
#include "platform/gameobject.h"

#include <fmt/format.h>

#include <map>

/// One state of an object such as a battle manager. It is a component of the owner's object, and enabled while it is the current state.
/// Parallel states can run together with it; an override must call the base function if they are to follow.
template <class T>
class State : public Component {
public:
    virtual void OnEnter() { RunParallel(&State::OnEnter); }
    virtual void OnUpdate() { RunParallel(&State::OnUpdate); }
    virtual void OnExit() { RunParallel(&State::OnExit); }

    Ref<T> Owner() const { return mOwner; }
    void Owner(Ref<T> owner) { mOwner = owner; }

    /// Runs a state together with this one. Returns null if it is already running.
    Ref<State> AddParallelState(Ref<State> value)
    {
        if (IsParallel(value))
            return nullptr;
        parallelState.push_back(value);
        return value;
    }
    bool RemoveParallelState(Ref<State> value) { return std::erase(parallelState, value) > 0; }

    Ref<T> mOwner;
    Ref<State> parent, nextState;

protected:
    std::vector<Ref<State>> parallelState;

private:
    bool IsParallel(Ref<State> value) const { return std::ranges::find(parallelState, value) != parallelState.end(); }

    /// Calls the function of all parallel states in the order in which they were added. States that are removed during this are skipped,
    /// and new ones are called from the next time on.
    void RunParallel(void (State::*operation)())
    {
        for (const Ref<State>& state : std::vector(parallelState)) {
            if (state && IsParallel(state))
                ((*state).*operation)();
        }
    }
};

/// The states of one owner, each with a number, and the change from one to another. The owner must call OnUpdate of the current state in
/// each frame.
template <class Number, class Owner>
class StateManager {
public:
    /// Adds a component of this class to the owner's object, and registers it as a state.
    void AddState(Number number, const Class& type, Owner& owner) { Register(number, owner.object->Add(type), owner); }
    template <class S>
    void AddState(Number number, Owner& owner)
    {
        AddState(number, Class::Of<S>(), owner);
    }

    /// Registers a component that the owner's object already has.
    template <class S>
    void SetState(Number number, Owner& owner)
    {
        Register(number, owner.object->template Find<S>(), owner);
    }

    /// Leaves the current state and enters another one. With an unknown number, no state is enabled afterwards.
    void Change(Number number)
    {
        mNextStateNo = number;
        if (!m_FirstTransition) {
            mBeforeStateNo = mCurrentStateNo;
            if (const auto old = GetState(mCurrentStateNo)) {
                old->OnExit();
                old->Enabled(false);
            }
        }
        m_FirstTransition = false;
        const auto found = Find(number);
        if (found == mStateList.end())
            return spdlog::error("Illegal State : {}", NameOf(number));
        mCurrentStateNo = number;
        if (const auto state = found->second) {
            state->Enabled(true);
            state->OnEnter();
        }
    }

    Ref<State<Owner>> GetState(Number number) const
    {
        const auto found = Find(number);
        return found == mStateList.end() ? nullptr : found->second;
    }
    Number GetState(Ref<State<Owner>> state) const
    {
        const auto found = std::ranges::find(mStateList, state, [](const auto& entry) { return entry.second; });
        return found == mStateList.end() ? Number() : found->first;
    }

    Number CurrentStateNo() const { return mCurrentStateNo; }
    Number NextStateNo() const { return mNextStateNo; }
    Number BeforeStateNo() const { return mBeforeStateNo; }

private:
    auto Find(Number number) const
    {
        return std::ranges::find(mStateList, number, [](const auto& entry) { return entry.first; });
    }

    /// Registers a component as a state. It is disabled until the owner enters this state.
    void Register(Number number, Ref<Component> component, Owner& owner)
    {
        auto* state = dynamic_cast<State<Owner>*>(component.Get());
        if (!state)
            return spdlog::error("State is Null!!!");
        if (Find(number) != mStateList.end())
            throw std::invalid_argument(fmt::format("state {} is registered already", NameOf(number)));
        state->Owner(owner);
        state->Enabled(false);
        mStateList.emplace_back(number, state);
    }

    /// Returns the name of a state for messages, or its number if it has no name.
    static std::string NameOf(Number number)
    {
        const auto value = static_cast<int64_t>(number);
        if constexpr (std::is_enum_v<Number>) {
            if (value >= 0 && value < int64_t(enumWords<Number>.size()) && !enumWords<Number>[size_t(value)].empty())
                return std::string(enumWords<Number>[size_t(value)]);
        }
        return std::to_string(value);
    }

    std::vector<std::pair<Number, Ref<State<Owner>>>> mStateList; // in the order in which they were registered
    bool m_FirstTransition = true;
    Number mCurrentStateNo {}, mNextStateNo {}, mBeforeStateNo {};
};
