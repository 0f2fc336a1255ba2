#pragma once

#include <memory>
#include <string>
#include <string_view>

/// Pictures and recordings that exist as files, by the names that widgets and sounds use. The game puts those of its
/// packs here. What is missing is painted or played by the program itself.
namespace media {

/// Takes the place of an older one. `owner` keeps the bytes.
void Offer(const std::string& name, std::string_view bytes, std::shared_ptr<const void> owner);
/// Empty when there is no such file.
std::string_view Find(std::string_view name);

}
