#pragma once

#include "platform/http/server.h"

namespace server {

/// Returns a page of the game's website: "/agreement", "/news", "/community", "/update" or "/". A path that ends in "/zh" means the
/// Chinese page. Any other path has status 404.
http::Answer Page(std::string_view path);

}
