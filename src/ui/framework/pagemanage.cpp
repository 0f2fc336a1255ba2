#include "pagemanage.h"

DESCRIBE(PageButtons)
