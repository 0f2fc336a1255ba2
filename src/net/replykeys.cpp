#include "replykeys.h"

bool OnReplyKey(std::string_view, LoadReplyKey) { return true; }
