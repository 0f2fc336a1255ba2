#pragma once

#include "core/log.h"
#include "platform/room/listener.h"
#include "core/scenes.h"
#include "core/theworld.h"

namespace M {

/// Base of components of which at most one may live, such as the asset loader or the battle manager.
/// `Manager::I()` finds it, `Manager::IsValid()` asks without searching; a second one removes itself.
///
/// A mode's own manager overrides CheckInstance and calls SetInstance(*this), so that whoever asks for
/// the base class gets the variant.
template <class T, class Base>
class SingletonComponent : public Base {
public:
    /// Returns the living T of the loaded scenes. If there is none, it returns null and logs an error.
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

    /// Returns the living T, or adds one to a new object with the name of the class.
    static Ref<T> CreateInstance(bool dontDestroyOnLoad = false)
    {
        if (Slot())
            return Slot();
        std::string name = TypeName(typeid(T));
        name.erase(0, name.rfind(':') + 1);
        const Ref<GameObject> object = TheWorld().Create(name);
        // Add has called Init already, through CheckInstance. So Init must work when it is called twice.
        Slot() = object->template Add<T>();
        Slot()->Init();
        if (dontDestroyOnLoad)
            KeepOnLoad(*object);
        return Slot();
    }

    static void SetInstance(T& instance) { Slot() = instance; }

    /// Removes this component if another one lives, and returns false then.
    virtual bool CheckInstance()
    {
        if (I() == Ref<SingletonComponent>(*this))
            return true;
        RemoveDuplicate();
        return false;
    }

    /// The one-time set-up of a manager.
    virtual void Init() { }

    void OnCreate() override { CheckInstance(); }
    void OnDestroy() override
    {
        if (Slot() == Ref<SingletonComponent>(*this))
            Slot() = nullptr;
    }

protected:
    /// Destroys a second manager, and the object that it is on.
    virtual void RemoveDuplicate() { this->object->Destroy(); }

private:
    static Ref<T>& Slot()
    {
        static Ref<T> slot;
        return slot;
    }
};

template <class T>
using BaseISingleton = SingletonComponent<T, Component>;

/// For managers that take part in battles between players. They work without a room as well.
template <class T>
using BaseINetSingleton = SingletonComponent<T, RoomListener>;

}

/// For a component that shares its object with others: a second one leaves the object alone.
template <class T>
class Single : public M::BaseISingleton<T> {
protected:
    void RemoveDuplicate() override { this->Destroy(); }
};
