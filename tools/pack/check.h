#pragma once

#include "assets/packs/content.h"

/// Creates every template once and reads every settings record, in order to find mistakes in the content. All are reported together, each
/// with file and line.
void CheckContent(const Content& content);
