#pragma once

class Session;

// The two lists that fill a session, each in its order.
namespace LoadFile {

// What every screen needs: texts, the table registry, the user record, the network clients.
void requireFristLoad(Session&);
// The player's stores, added when the start scene is ready to log in. A second call changes nothing.
void requireDataLoad(Session&);

}  // namespace LoadFile
