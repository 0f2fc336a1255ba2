#pragma once

/// This program without a window: as the battle server of one room, which a spawner starts, or as such a spawner (docs/rooms.md).
namespace battleserver {

/// The arguments name a room to serve, or -kelfStartSpawner, or `-kelfLoadScene TestGame`, which only shows that it runs here.
bool IsWanted();

/// Serves the room until its battle is over; or starts battle servers until it is told to end. The environment holds what the
/// arguments may not show: KELF_CONFIG names the file of the servers, KELF_HOST_SECRET is the hosts' secret, KELF_SPAWN_CODE lets a
/// battle server into its room, KELF_ROOM_PASS brings it there beside a flood of strangers, KELF_CONTENT may name the folder of the packs,
/// and KELF_LOGS that of the logs.
void Run();

}
