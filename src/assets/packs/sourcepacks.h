#pragma once

#include "assets/packs/packfile.h"

#include <memory>

/// Packs that are created in memory from the source tree, for tests and for pictures of single screens. They need no update and no server.
namespace sourcepacks {

/// Reads the content of all features at the first call, and makes the program use it instead of downloaded packs. Throws for any error in
/// it, with file and line.
void Use();
bool InUse();

/// Returns a pack, or null if there is none with that name.
std::shared_ptr<const PackFile> Find(const std::string& pack);

/// For tests of the update: as long as an instance exists, these packs are ignored, and only downloaded ones are used.
struct Without {
    Without();
    ~Without();
};

}
