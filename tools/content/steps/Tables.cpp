/*
 * Writes the tables for client and server, and for both a check list that gives the digest of each
 * table by its name. The digests are gathered on the way, so the list comes last.
 */
#include "config.h"
#include "engine/base/Digest.h"
#include "engine/base/Xxtea.h"
#include "server/services/ServedTables.h"
#include "tools/content/Steps.h"
#include "tools/content/Work.h"

// Each table loses its comments and blanks, and is written twice: enciphered for the client, plain for the local
// server.
void addTables(Workshop& workshop) {
    const std::string shipped = TABLES_FOLDER;
    std::vector<Json::Member> digests;
    for (const std::string& file : filesBelow(workshop.content / "tables", ".json")) {
        // Subfolders are dropped from the name, so file names must differ across all of them.
        const std::string origin = "tables/" + file, name = Path(file).stem().string();
        const std::string text = Json::read(readSource(workshop.content / origin), origin)->dump();
        workshop.output.add(shipped + name, origin, xxteaEncipher(text, DEFAULT_MD5KEY));
        workshop.output.add(std::string(ServedTables::folder) + name, origin, text);
        // Taken from the plain text, so one list fits both sides; enciphered bytes have to be
        // deciphered before they are compared.
        digests.push_back({name, md5Hex(text)});
    }
    const std::string checkList = Json::object(digests).dump();
    workshop.output.add(shipped + CHECK_LIST_FILE, "tables", xxteaEncipher(checkList, DEFAULT_MD5KEY));
    workshop.output.add(std::string(ServedTables::checkListFile), "tables", checkList);
}
