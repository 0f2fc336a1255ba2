#include "ui/common/widgets/idlekeys.h"

#include "platform/ui/keymap.h"

DESCRIBE(IdleKeys)

void IdleKeys::OnFrame() { keyboard.LetGo(); }
