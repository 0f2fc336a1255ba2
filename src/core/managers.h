#pragma once

#include "core/log.h"
#include "platform/room/listener.h"
#include "core/scenes.h"
#include "core/theworld.h"

namespace M {

/// Base of components of which only one may exist, such as the asset loader or the battle manager. `Manager::I()` returns it, and
/// `Manager::IsValid()` checks without a search whether it exists. A second one removes itself.
///
/// The manager of a special game mode overrides CheckInstance and calls SetInstance(*this), so that the base class's I() returns it.
template <class T, class Base>
class SingletonComponent : public Base {
public:
    /// Returns the existing T in the loaded scenes. If there is none, it returns null and logs an error.
    static Ref<T> I()
    {
        if (Ref<T>& held = Slot(); held || !HasWorld())
            return held;
        const Ref<T> found = TheWorld().template Find<T>();
        Slot() = found;
        if (found)
            found->Init();
        else
            spdlog::error("{} is nothing", TypeName(typeid(T)));
        return found;
    }

    static bool IsValid() { return bool(Slot()); }

    /// Returns the existing T, or adds one to a new object with the name of the class.
    static Ref<T> CreateInstance(bool dontDestroyOnLoad = false)
    {
        if (Slot())
            return Slot();
        std::string name = TypeName(typeid(T));
        name.erase(0, name.rfind(':') + 1);
        const Ref<GameObject> object = TheWorld().Create(name);
        // Add has already called Init through CheckInstance, so Init must also work when it is called twice.
        Slot() = object->template Add<T>();
        Slot()->Init();
        if (dontDestroyOnLoad)
            KeepOnLoad(*object);
        return Slot();
    }

    /// Makes this object the one that `I` returns.
    static void SetInstance(T& instance) { Slot() = instance; }

    /// If another instance exists, removes this one and returns false.
    virtual bool CheckInstance()
    {
        if (I() == Ref<SingletonComponent>(*this))
            return true;
        RemoveDuplicate();
        return false;
    }

    /// Sets the manager up.
    virtual void Init() { }

    void OnCreate() override { CheckInstance(); }
    void OnDestroy() override
    {
        if (Slot() == Ref<SingletonComponent>(*this))
            Slot() = nullptr;
    }

protected:
    /// Destroys a second manager together with its object.
    virtual void RemoveDuplicate() { this->object->Destroy(); }

private:
    /// Returns the reference to the existing manager. It can be null.
    static Ref<T>& Slot()
    {
        static Ref<T> slot;
        return slot;
    }
};

template <class T>
using BaseISingleton = SingletonComponent<T, Component>;

/// Base of managers that take part in battles between players. They also work without a connection to a room.
template <class T>
using BaseINetSingleton = SingletonComponent<T, RoomListener>;

}

/// Base of a component whose object has other components as well. If there is a second one, only the component is removed, not its object.
template <class T>
class Single : public M::BaseISingleton<T> {
protected:
    void RemoveDuplicate() override { this->Destroy(); }
};
