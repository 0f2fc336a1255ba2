/*
 * Describes the `tbView` field for both kinds of table owner.
 */
#include "datalistcontroller.h"

DESCRIBE(TableOwner<Component>, tbView)
DESCRIBE(TableOwner<UIViewController<>>, tbView)
