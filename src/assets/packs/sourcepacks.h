#pragma once

#include "assets/packs/packfile.h"

#include <memory>

/// Packs made in memory from the source tree, for tests and for pictures of single screens: no update, no server.
namespace sourcepacks {

/// Reads the content of all features, once. What is wrong in it throws and names file and line.
void Use();
bool InUse();

std::shared_ptr<const PackFile> Find(const std::string& pack);

/// For tests of the update itself: as long as it lives, there are only the packs that were downloaded.
struct Without {
    Without();
    ~Without();
};

}
