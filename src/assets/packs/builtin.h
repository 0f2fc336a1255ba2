#pragma once

#include "assets/packs/assetbundle.h"

/// What comes with the program and is there before any update. The client calls it first: the first call makes the
/// theme, the texts and the templates known.
AssetBundle& BuiltInPack();
