#pragma once

#include "platform/ui/widgets.h"

/// A film that fills the whole screen. Films without a recording show a still picture with a slow zoom, and play the sound of the film's
/// name. `co_await Until([film] { return !film; })` waits for the film's end.
class Film : public Box {
public:
    enum class Skip : uint8_t { Never, ByTouch };

    /// Plays a film above everything else on `screen`. Returns null if `screen` is null; then there is nothing to wait for.
    static Ref<Film> Play(Ref<GameObject> screen, const std::string& name, Skip skip = Skip::ByTouch, double seconds = 6);

    /// Sent when the film has ended or was skipped.
    Signal<> ended;

private:
    void OnCreate() override;
    void OnDestroy() override;
    void End();

    uint64_t sound_ = 0;
};
