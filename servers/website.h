#pragma once

#include "platform/http/server.h"

namespace server {

/// Returns a page of the game's website: "/agreement", "/news", "/community", "/update" or "/". A path that ends in "/zh" or
/// "/zh-TW" means the page in simplified or traditional Chinese. Any other path has status 404.
http::Answer Page(std::string_view path);

/// Returns what the path of a page must end in for the language of the request that is being answered. It is empty for English.
std::string PageEnding();

}
