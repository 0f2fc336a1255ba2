#pragma once

#include "platform/ref.h"

#include <algorithm>
#include <map>
#include <string>
#include <vector>

/// The interface for a node of a simple tree.
class INode {
public:
    virtual ~INode() = default;
    virtual void SetParent(INode* node) = 0;
    virtual bool SetChild(Ptr<INode> node) = 0;
    virtual void RemoveAllChild() = 0;
    virtual std::string GetNodeID() const = 0;
    virtual bool hasChild() const = 0;
};

/// A node that owns its children and finds them by their ids.
class Node : public INode {
public:
    void SetParent(INode* node) override { parent = node; }
    /// Adds a child. Returns false if it is a child already.
    bool SetChild(Ptr<INode> node) override
    {
        if (std::ranges::find(child, node) != child.end())
            return false;
        node->SetParent(this);
        dicNode[node->GetNodeID()] = node;
        child.push_back(std::move(node));
        return true;
    }
    void RemoveAllChild() override
    {
        for (const Ptr<INode>& each : child)
            each->RemoveAllChild();
        child.clear();
        dicNode.clear();
        parent = nullptr;
    }
    std::string GetNodeID() const override { return ""; }
    bool hasChild() const override { return !child.empty(); }
    int32_t Count() const { return int32_t(child.size()); }

protected:
    INode* parent = nullptr;
    std::vector<Ptr<INode>> child;
    std::map<std::string, Ptr<INode>> dicNode;
};
