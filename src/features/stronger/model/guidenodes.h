#pragma once

#include "platform/ref.h"

#include <vector>

struct Base_guide_node;

/// The tree of the guide to becoming stronger, as far as this player can see it. Areas contain parts, and both contain advice. Rows refer
/// to each other by `orderNum`.
class GuideNodes {
public:
    using Rows = std::vector<Ptr<Base_guide_node>>;
    enum Type : int32_t { Area, Part, Advice };
    /// The `orderNum` of the area that shows the player's progress. This area is always open, and its advice begins with the weakest
    /// aspect.
    static constexpr int32_t Progress = 1;

    /// Returns the rows whose functions are unlocked.
    static GuideNodes Open();
    explicit GuideNodes(Rows rows)
        : rows_(std::move(rows))
    {
    }

    Rows Areas() const { return Of(Area, -1); }
    /// The lists are in the order in which they are shown.
    Rows PartsOf(const Base_guide_node& area) const;
    Rows AdviceOf(const Base_guide_node& node) const;

private:
    Rows Of(Type type, int32_t parent) const;

    Rows rows_;
};

/// Returns the player's power in the aspect of this row, divided by the recommended power. 1 or more is enough.
float GuideRatio(const Base_guide_node& row);
/// Returns the name of the aspect to which a row belongs, such as a part of the player's power. It is one of the row's parameters.
std::string GuideAspect(const Base_guide_node& row);
