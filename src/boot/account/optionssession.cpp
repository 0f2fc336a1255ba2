#include "boot/account/optionssession.h"

#include "core/theworld.h"
#include "data/base/dataport.h"
#include "sdk/vessikarsdk.h"

std::string OptionsSession::pwInit;

/// Deletes the password from memory when the account changes.
static const bool forgets = DataPort::OfAccount([] { OptionsSession::pwInit.clear(); });

void OptionsSession::logOut()
{
    if (!TheWorld().Find("Scene_Cover"))
        VessikarSDK::logout(/*lCover=*/true);
}
