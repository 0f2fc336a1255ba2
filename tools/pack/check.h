#pragma once

#include "assets/packs/content.h"

/// Creates every template once and reads every settings record, in order to find mistakes in the content. All are reported together, each
/// with file and line. A screen that doesn't exist is no mistake, as its feature may have been taken out, but gets a warning.
void CheckContent(const Content& content);
