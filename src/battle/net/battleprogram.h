#pragma once

/// This program as a battle server: without a window, for one room. A spawner starts it (docs/rooms.md).
namespace battleserver {

/// The arguments name a room to serve.
bool IsWanted();

/// Serves it until the battle is over. The environment holds what the arguments may not show: KELF_CONFIG names the file of the
/// servers, KELF_HOST_SECRET is the hosts' secret, and KELF_CONTENT may name the folder of the packs.
void Run();

}
