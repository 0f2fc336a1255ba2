#include "platform/media.h"

#include <map>

namespace media {

namespace {

struct File {
    std::string_view bytes;
    std::shared_ptr<const void> owner;
};

std::map<std::string, File, std::less<>>& Files()
{
    static std::map<std::string, File, std::less<>> files;
    return files;
}

}

void Offer(const std::string& name, std::string_view bytes, std::shared_ptr<const void> owner)
{
    Files()[name] = { bytes, std::move(owner) };
}

std::string_view Find(std::string_view name)
{
    const auto found = Files().find(name);
    return found == Files().end() ? std::string_view() : found->second.bytes;
}

}
