#pragma once

#include "platform/ref.h"

#include <vector>

struct Base_guide_node;

/// The tree of the become-stronger guide as this player sees it: areas, their parts, and the advice below them. Rows
/// refer to each other by `orderNum`.
class GuideNodes {
public:
    using Rows = std::vector<Ptr<Base_guide_node>>;
    enum Type : int32_t { Area, Part, Advice };
    /// The area that shows how far the player has come; it is always open, and its advice begins with the weakest.
    static constexpr int32_t Progress = 1;

    /// The rows whose function is open.
    static GuideNodes Open();
    explicit GuideNodes(Rows rows)
        : rows_(std::move(rows))
    {
    }

    Rows Areas() const { return Of(Area, -1); }
    /// In the order in which they are shown.
    Rows PartsOf(const Base_guide_node& area) const;
    Rows AdviceOf(const Base_guide_node& node) const;

private:
    Rows Of(Type type, int32_t parent) const;

    Rows rows_;
};

/// How much of the recommended power the player has in what a row is about; 1 is enough.
float GuideRatio(const Base_guide_node& row);
/// The aspect that a row is about, as its parameters name it.
std::string GuideAspect(const Base_guide_node& row);
