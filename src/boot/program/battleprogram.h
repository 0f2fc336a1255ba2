#pragma once

/// Runs this program without a window: as the battle server of one room, or as the spawner that starts such servers (see docs/rooms.md).
namespace battleserver {

/// Returns whether the program's arguments request a battle server or a spawner: they name a room to serve, or contain -kelfStartSpawner,
/// or `-kelfLoadScene TestGame`, which only tests whether battles can run on this machine.
bool IsWanted();

/// Serves the room until its battle is over; or starts battle servers until the process is terminated. Values that must not be visible in
/// the arguments are environment variables: KELF_CONFIG is the file with the addresses of the servers, KELF_HOST_SECRET the secret of the
/// hosts, KELF_SPAWN_CODE the code with which a battle server enters its room, and KELF_ROOM_PASS lets it connect even during a flood of
/// strangers. KELF_CONTENT can name the folder of the asset packs, and KELF_LOGS that of the logs.
void Run();

}
