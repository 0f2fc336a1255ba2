#include "ui/framework/views/pagemanage.h"

DESCRIBE(PageButtons)
