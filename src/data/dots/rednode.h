#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <string_view>
#include <unordered_map>

namespace RedMessage {

class Node_Red;

/// The condition under which a node of a certain type is red.
struct NodeCheck {
    /// The feature of the game that must be unlocked (an id in base_openfunc), or 0 for none. While it is locked, the node and all nodes
    /// below it aren't red.
    int32_t function = 0;
    /// Returns whether the node is red by itself. Null for nodes that are red only if one of their children is.
    bool (*isRed)(const Node_Red& node) = nullptr;
};

/// Registers the check for a type of nodes. Each feature does this for its own nodes: `static const bool registered =
/// CheckNode("Node_SignGetPrize", { q签到, [](auto&) { return DataPort::sign->RedPoint(); } });` Throws if the type has a check already.
bool CheckNode(std::string_view kind, NodeCheck check);
/// Returns the types of nodes that were added without a check.
const std::set<std::string, std::less<>>& KindsWithoutCheck();

/// Caches which features of the game are unlocked while the tree is being read, since thousands of nodes depend on the same few features.
class Unlocked {
public:
    bool Has(int32_t function);
    void Forget() { known_.clear(); }

private:
    std::unordered_map<int32_t, bool> known_;
};

/// A node in the tree of red dots. It is red if its own check returns true or one of its children is red, unless a feature of the game that
/// it or a node above it needs is locked.
///
/// The state is calculated when it is read for the first time, and cached until Forget is called.
class Node_Red {
public:
    using Ids = std::array<int32_t, 3>;
    using Children = std::map<std::string, std::unique_ptr<Node_Red>, std::less<>>;

    explicit Node_Red(std::string name)
        : name_(std::move(name))
    {
    }
    Node_Red(const Node_Red&) = delete;
    Node_Red& operator=(const Node_Red&) = delete;

    const std::string& Name() const { return name_; }
    /// Returns one of the ids with which the node was added, for its check: for example the hero's id, or a career, the index of a skill
    /// and the hero's id. -1 if the node has no id at this index.
    int32_t Id(size_t index = 0) const { return ids_.at(index); }
    void SetData(Ids ids) { ids_ = ids; }

    /// Adds a child and returns it. If there is a child with that name already, returns it unchanged. `kind` is the type whose check the
    /// node uses. Without such a check, which belongs to a feature, the node is never red by itself.
    Node_Red& AddNode(const std::string& name, std::string_view kind = {}, Ids ids = { -1, -1, -1 });
    /// Returns the node with this path, or null. The path begins with the name of the root, also when the function is called for another
    /// node: "root/mail".
    Node_Red* FindNode(std::string_view path);
    /// Removes the node with this path, and all nodes below it. Returns whether it existed.
    bool RemoveNode(std::string_view path);
    /// Removes all children.
    void Clear();
    size_t GetCount() const { return DicNodes.size(); }
    const Children& Nodes() const { return DicNodes; }
    /// Returns the path of the node, such as "root/mail".
    std::string GetTotalName() const;

    bool IsRed(Unlocked& unlocked);
    /// Returns whether all features of the game that the node and the nodes above it need are unlocked.
    bool IsOpen(Unlocked& unlocked);
    /// Deletes the cached states of the node, of all nodes below it, and of all nodes above it.
    void Forget();

private:
    enum class Known : int8_t { Nothing, No, Yes };

    bool IsSelfRed();
    void ForgetBelow();

    std::string name_;
    Node_Red* parent_ = nullptr;
    const NodeCheck* check_ = nullptr;
    Ids ids_ { -1, -1, -1 };
    Known red_ = Known::Nothing, open_ = Known::Nothing;
    bool hasFailed_ = false;
    Children DicNodes;
};

}
