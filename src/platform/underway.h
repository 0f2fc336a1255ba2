#pragma once

#include <memory>

class World;

/// Work outside the game's clock that somebody waits for: a request, a download, a load. Whoever steps the
/// clock faster than real time lets it stand still meanwhile, or waits would end before the work can.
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
