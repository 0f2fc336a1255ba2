#include "ui/framework/lists/datalistcontroller.h"

DESCRIBE(TableOwner<Component>, tbView)
DESCRIBE(TableOwner<UIViewController<>>, tbView)
