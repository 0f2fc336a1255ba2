#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>

namespace RedMessage {

class Node_Red;

/// What makes one kind of node red.
struct NodeCheck {
    /// The function of the game that must be unlocked. Until then the node and all nodes below it are dark. 0 stands for none.
    int32_t function = 0;
    /// Returns whether the node is red by itself. Null for nodes that are red only when one of their children is.
    bool (*isRed)(const Node_Red& node) = nullptr;
};

/// Registers the check of a kind of node. Every feature does this beside its own ports:
/// `static const bool registered = CheckNode("Node_SignGetPrize", { q签到, [](auto&) { return DataPort::sign->RedPoint(); } });`
/// A kind that the tree doesn't have, or that has a check already, throws.
bool CheckNode(std::string_view kind, NodeCheck check);
/// Returns the kinds of nodes that have no check yet.
std::string KindsWithoutCheck();

/// Remembers which functions are unlocked while the tree is looked at, since thousands of nodes ask for the same few.
class Unlocked {
public:
    bool Has(int32_t function);
    void Forget() { known_.clear(); }

private:
    std::unordered_map<int32_t, bool> known_;
};

/// One node of the red-dot tree. It is red if its own check says so or a child is red, unless its function or that of a node above
/// it is locked.
///
/// A state is worked out when somebody asks for it, and kept until Forget.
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
    /// What its check is about: a hero, or a career with the place of a skill and the hero. -1 where nothing is given.
    int32_t Id(size_t index = 0) const { return ids_.at(index); }
    void SetData(Ids ids) { ids_ = ids; }

    /// Adds a child and returns it. A child of that name that is there already stays as it is. `kind` names its check.
    Node_Red& AddNode(const std::string& name, std::string_view kind = {}, Ids ids = { -1, -1, -1 });
    /// Returns the node at a path, which begins with the root's name wherever it is looked for: "root/mail". Null if there is none.
    Node_Red* FindNode(std::string_view path);
    /// Removes the node at a path together with all below it. Returns whether it was there.
    bool RemoveNode(std::string_view path);
    /// Removes all children.
    void Clear();
    size_t GetCount() const { return DicNodes.size(); }
    const Children& Nodes() const { return DicNodes; }
    std::string GetTotalName() const;

    bool IsRed(Unlocked& unlocked);
    bool IsOpen(Unlocked& unlocked);
    /// Has the node, all below it and all above it worked out again at the next question.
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
