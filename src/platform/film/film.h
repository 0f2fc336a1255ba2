#pragma once

#include "platform/ui/widgets.h"

/// A film that fills the whole screen. Until there are recordings it is a still picture that slowly comes nearer, with
/// a sound of its name. `co_await Until([film] { return !film; })` waits for its end.
class Film : public Box {
public:
    enum class Skip : uint8_t { Never, ByTouch };

    /// Above everything on that screen. Without a screen there is none, and nothing to wait for.
    static Ref<Film> Play(Ref<GameObject> screen, const std::string& name, Skip skip = Skip::ByTouch, double seconds = 6);

    /// Also when it was skipped.
    Signal<> ended;

private:
    void OnCreate() override;
    void OnDestroy() override;
    void End();

    uint64_t sound_ = 0;
};
