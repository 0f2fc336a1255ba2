#pragma once

#include "assets/packs/assetbundle.h"

/// Returns the pack that is part of the program, so it is available before any update. The client calls this first, because the first call
/// also registers the theme, the texts and the templates in the pack.
AssetBundle& BuiltInPack();
