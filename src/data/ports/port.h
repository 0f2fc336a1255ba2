#pragma once

#include "platform/signal.h"

#include <string>

/// One feature's part of the player's state: its records, the questions about them and the events that tell
/// of changes. The registry makes it, and a new one for every login.
///
/// Screens subscribe to a port's signals when they are made. A Ref to a port that was replaced is null, so
/// closures that wait for an answer hold a Ref to it and drop the answer when it is gone.
class Port : public Object {
public:
    /// Lets go of records, cached rows and events.
    virtual void Destroy() { }

    std::string LogName() const override;

private:
    friend class PortMember;
};

/// A place of the registry, with or without a port in it.
class PortMember {
public:
    explicit operator bool() const { return Find(); }

protected:
    using Maker = Port* (*)();

    constexpr PortMember() = default;
    /// The first call of a run makes all ports. A port that asks for others while they are made finds
    /// those that stand before it in the registry's order.
    Port* Find() const
    {
        if (!port_) [[unlikely]]
            BuildOnce();
        return port_.Get();
    }
    bool MadeBy(Maker make);

private:
    friend class DataPort;
    friend class PortsOfWorld;

    static void BuildOnce();
    void Replace();
    void Drop();

    Keep<Port> port_;
    Maker make_ = nullptr;
};

/// The port of that class reads as none while its feature isn't there; `->` throws then.
template <class T>
class PortOf : public PortMember {
public:
    constexpr PortOf() = default;

    T* Get() const { return static_cast<T*>(Find()); }
    T& operator*() const { return *operator->(); }
    T* operator->() const
    {
        if (T* port = Get()) [[likely]]
            return port;
        ThrowNullReference(typeid(T));
    }

    /// `static const bool registered = DataPort::gem.Register();` beside the port's code.
    bool Register()
    {
        return MadeBy([]() -> Port* { return new T; });
    }
};
