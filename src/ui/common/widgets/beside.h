#pragma once

#include "platform/ref.h"

class Widget;

/// Puts a small menu beside the element that opened it, and keeps it on the screen.
void PutBeside(Widget& menu, const Ref<Widget>& anchor, bool isToTheRight);
