#pragma once

#include <memory>

class World;

/// Counts work that doesn't depend on the game's clock but that somebody waits for: requests, downloads, loads. Tests and tours,
/// which run the clock faster than real time, stop it while there is such work; otherwise waits would time out before the work
/// can finish.
///
///     const std::shared_ptr<void> mark = world.Get<Underway>().Mark(); // until the last copy is gone
class Underway {
public:
    explicit Underway(World&) { }

    std::shared_ptr<void> Mark() const { return marks_; }
    long Count() const { return marks_.use_count() - 1; }
    bool Any() const { return Count() > 0; }

private:
    std::shared_ptr<int> marks_ = std::make_shared<int>();
};
