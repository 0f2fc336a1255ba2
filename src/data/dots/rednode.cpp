#include "data/dots/rednode.h"

#include "data/unlocks/openfunc.h"
#include "platform/guard.h"

#include <fmt/format.h>
#include <spdlog/spdlog.h>

#include <algorithm>

namespace RedMessage {

namespace {

/// The registered checks, by the types of nodes.
std::map<std::string_view, NodeCheck>& Checks()
{
    static std::map<std::string_view, NodeCheck> checks;
    return checks;
}

std::set<std::string, std::less<>>& Unchecked()
{
    static std::set<std::string, std::less<>> kinds;
    return kinds;
}

}

const std::set<std::string, std::less<>>& KindsWithoutCheck() { return Unchecked(); }

bool CheckNode(std::string_view kind, NodeCheck check)
{
    if (!Checks().emplace(kind, check).second)
        throw std::logic_error(fmt::format("{} has two checks", kind));
    return true;
}

bool Unlocked::Has(int32_t function)
{
    const auto [known, isNew] = known_.try_emplace(function);
    if (isNew)
        known->second = OpenFunc::IsOpen(function);
    return known->second;
}

Node_Red& Node_Red::AddNode(const std::string& name, std::string_view kind, Ids ids)
{
    const auto check = Checks().find(kind);
    if (!kind.empty() && check == Checks().end() && Unchecked().emplace(kind).second)
        spdlog::warn("no red dot has a check of the kind {}", kind);
    const auto [place, isNew] = DicNodes.try_emplace(name);
    if (!isNew)
        return *place->second;
    place->second = std::make_unique<Node_Red>(name);
    Node_Red& node = *place->second;
    node.parent_ = this;
    node.ids_ = ids;
    if (check != Checks().end())
        node.check_ = &check->second;
    return node;
}

Node_Red* Node_Red::FindNode(std::string_view path)
{
    Node_Red* node = this;
    while (node->parent_)
        node = node->parent_;
    size_t slash = path.find('/');
    if (slash == path.npos)
        return path == node->name_ ? node : nullptr;
    while (slash != path.npos) {
        const size_t end = path.find('/', slash + 1);
        const auto child = node->DicNodes.find(path.substr(slash + 1, end - slash - 1));
        if (child == node->DicNodes.end())
            return nullptr;
        node = child->second.get();
        slash = end;
    }
    return node;
}

bool Node_Red::RemoveNode(std::string_view path)
{
    const Node_Red* node = FindNode(path);
    if (!node || !node->parent_)
        return false;
    node->parent_->Forget();
    node->parent_->DicNodes.erase(node->parent_->DicNodes.find(node->name_));
    return true;
}

void Node_Red::Clear()
{
    DicNodes.clear();
    Forget();
}

std::string Node_Red::GetTotalName() const { return parent_ ? parent_->GetTotalName() + "/" + name_ : name_; }

bool Node_Red::IsRed(Unlocked& unlocked)
{
    if (red_ == Known::Nothing) {
        const bool isRed = IsOpen(unlocked)
            && (IsSelfRed() || std::ranges::any_of(DicNodes, [&](const auto& child) { return child.second->IsRed(unlocked); }));
        red_ = isRed ? Known::Yes : Known::No;
    }
    return red_ == Known::Yes;
}

bool Node_Red::IsOpen(Unlocked& unlocked)
{
    if (open_ == Known::Nothing) {
        const bool isOpen = (!parent_ || parent_->IsOpen(unlocked)) && (!check_ || check_->function == 0 || unlocked.Has(check_->function));
        open_ = isOpen ? Known::Yes : Known::No;
    }
    return open_ == Known::Yes;
}

/// Runs the node's own check. If the check throws, the node isn't red, and the error is reported only once.
bool Node_Red::IsSelfRed()
{
    if (!check_ || !check_->isRed)
        return false;
    try {
        return check_->isRed(*this);
    } catch (...) {
        if (!std::exchange(hasFailed_, true))
            ReportFailure(nullptr, GetTotalName());
        return false;
    }
}

void Node_Red::Forget()
{
    ForgetBelow();
    for (Node_Red* above = parent_; above; above = above->parent_)
        above->red_ = Known::Nothing;
}

void Node_Red::ForgetBelow()
{
    red_ = open_ = Known::Nothing;
    for (const auto& [name, child] : DicNodes)
        child->ForgetBelow();
}

}
