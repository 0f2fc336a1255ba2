#pragma once

#include <memory>
#include <string>
#include <string_view>

/// Pictures and sound recordings that exist as files, by the names that widgets and sounds use. The game registers those of its
/// packs here. The program draws or synthesises whatever is missing.
namespace media {

/// Registers a file and replaces an older one of the same name. `owner` keeps `bytes` alive.
void Offer(const std::string& name, std::string_view bytes, std::shared_ptr<const void> owner);
/// Returns the bytes of a file, or an empty view if it isn't registered.
std::string_view Find(std::string_view name);

}
