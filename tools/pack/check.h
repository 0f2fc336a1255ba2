#pragma once

#include "assets/packs/content.h"

/// Makes every template once and reads every settings record, so that whatever is misspelt is found before a player
/// does. All mistakes are told together, each with file and line.
void CheckContent(const Content& content);
