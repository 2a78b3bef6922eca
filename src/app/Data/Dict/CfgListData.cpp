/*
 * Finds out which configuration tables the device already holds in the listed version, registers
 * those and names the rest for download. The check list has to arrive by its reply before
 * getNeedUpdateList() is called; each name that this answers can then go through takeDownload().
 * Shipped and cached files are both enciphered with the same key, while the digests are taken over
 * the plain text.
 */
#include "app/Data/Dict/CfgListData.h"

#include "app/Data/Dict/ConfigFunc.h"
#include "app/MyApp.h"
#include "app/Network/Replies.h"
#include "engine/base/Digest.h"
#include "engine/base/Log.h"
#include "engine/base/Services.h"
#include "engine/base/Xxtea.h"

namespace {

using Bytes = std::optional<std::string>;

Path configPath() {
    return the<Files>().writable() / UPDATE_FOLDER / TABLES_FOLDER;
}

Bytes deciphered(const Bytes& file) {
    return file ? xxteaDecipher(*file, the<MyApp>().settings.MD5KEY) : std::nullopt;
}

Bytes shippedText(const std::string& name) {
    return deciphered(the<Files>().read(TABLES_FOLDER + name));
}

// No text, another digest and unreadable JSON all end in a value that doesn't exist, so the caller
// simply tries the next source.
Json tableIfListed(const Bytes& text, const std::string& name, const std::string& digest) {
    if (!text || md5Hex(*text) != digest) return {};
    const Result<Json> table = Json::read(*text, name);
    return table ? *table : Json();
}

Json localTable(const std::string& name, const std::string& digest, const Json& shippedDigests) {
    if (!isPlainName(name)) return {};
    // Comparing the two lists first spares reading and deciphering a shipped table that is out of
    // date.
    if (shippedDigests[name].toText() == digest)
        if (Json table = tableIfListed(shippedText(name), name, digest); table.exists()) return table;
    return tableIfListed(deciphered(readFile(configPath() / name)), name, digest);
}

}  // namespace

CfgListData::CfgListData() {
    the<Replies>().on(*this, {Req::KREQCONFIGLIST}, [this](const Json& data) { setBaseData(data["check_list"]); });
}

std::vector<std::string> CfgListData::getNeedUpdateList() {
    cache(CHECK_LIST_FILE, configList.dump());
    const Json shippedDigests = Json::parse(shippedText(CHECK_LIST_FILE).value_or(""));
    std::vector<std::string> missing;
    for (const auto& [name, digest] : configList.members()) {
        // A table found here is registered at once; only the others are left to the caller.
        if (const Json table = localTable(name, digest.toText(), shippedDigests); table.exists())
            readConfig(name, table);
        else if (!name.empty())
            missing.push_back(name);
    }
    return missing;
}

Status CfgListData::takeDownload(const std::string& name, std::string_view body) {
    const Result<Json> table = Json::read(body, name);
    if (!table) return Failure{table.error()};
    // A bare number or string is valid JSON too, but has no rows to look up.
    if (!table->isObject() && !table->isArray()) return Failure{name + " is not a table"};
    // Registered before it is cached, so a failed write doesn't cost this session the table.
    readConfig(name, *table);
    // The body as it came: the list's digest is over these very bytes.
    cache(name, body);
    return Done{};
}

// Takes the name by value to strip its own copy: "card_config" is registered as "cardconfig",
// while the cached file keeps the underscore.
void CfgListData::readConfig(std::string name, const Json& table) {
    std::erase(name, '_');
    the<ConfigFunc>().setConfig(name, table);
}

bool CfgListData::checkDirOK(const Path& folder) {
    std::error_code error;
    std::filesystem::create_directories(folder, error);
    // The result of create_directories() is false for a folder that was already there, so the
    // folder itself is asked.
    return std::filesystem::is_directory(folder, error);
}

// Without a cache the game still plays; it only downloads again at the next login.
void CfgListData::cache(std::string_view name, std::string_view text) const {
    // localTable() passes over such names as well, so their tables are downloaded at every login.
    if (!isPlainName(name)) return;
    if (!checkDirOK(configPath())) return logWarning("the folder for cached tables can't be made");
    const Status saved = writeFile(configPath() / name, xxteaEncipher(text, the<MyApp>().settings.MD5KEY));
    if (!saved) logWarning(saved.error());
}
