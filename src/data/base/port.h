#pragma once

#include "platform/signal.h"

#include <string>

/// One feature's part of the player's state: the client's copies of server records, functions that read them, and signals for changes.
/// DataPort creates all ports, and new ones at every login. Screens add listeners to a port's signals when they are created. A Ref to a
/// port that was replaced is null, so callbacks of server requests hold a Ref and do nothing once it is null.
class Port : public Object {
public:
    /// Releases records, cached rows and listeners.
    virtual void Destroy() { }

    std::string LogName() const override;

private:
    friend class PortMember;
};

/// A place in DataPort, which is empty if no class has registered for it.
class PortMember {
public:
    explicit operator bool() const { return Find(); }

protected:
    using Maker = Port* (*)();

    constexpr PortMember() = default;
    /// Returns the port or null. The first call creates all ports. The constructor of a port finds only those that stand before it in the
    /// order of dataport.cpp.
    Port* Find() const
    {
        if (!port_) [[unlikely]]
            BuildOnce();
        return port_.Get();
    }
    /// Registers the class of the port. `make` creates an object of it.
    bool MadeBy(Maker make);

private:
    friend class DataPort;
    friend class PortsOfWorld;

    /// Creates all ports, unless the running world has them already.
    static void BuildOnce();
    void Replace();
    void Drop();

    Keep<Port> port_;
    Maker make_ = nullptr;
};

/// A place in DataPort for a port of class T. If the program doesn't contain the port's feature, it converts to false, and `->` throws.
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

    /// Call it beside the port's code: `static const bool registered = DataPort::gem.Register();`
    bool Register()
    {
        return MadeBy([]() -> Port* { return new T; });
    }
};
