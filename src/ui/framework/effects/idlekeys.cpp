#include "ui/framework/effects/idlekeys.h"

#include "platform/ui/keymap.h"

DESCRIBE(IdleKeys)

void IdleKeys::OnFrame() { keyboard.LetGo(); } // so nobody sees a pressed key in this frame
