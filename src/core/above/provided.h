#pragma once

/// What a layer needs from those above it, whose headers it may not include. The lower layer declares it as a class whose functions do
/// nothing, and calls them:
///
///     above::notices->Say("Not open yet.");
///
/// A class of a higher layer overrides them and registers itself in its source file:
///
///     const bool registered = above::notices.Provide<TipNotices>();
///
/// In a program without that layer, such as a test of the lower ones alone, the calls do nothing.
namespace above {

template <class T>
class Provided {
public:
    template <class Provider>
    bool Provide()
    {
        static Provider provider;
        provider_ = &provider;
        return true;
    }
    T* operator->() const
    {
        static T nothing;
        return provider_ ? provider_ : &nothing;
    }

private:
    T* provider_ = nullptr;
};

}
