/*
 * Forwards each lookup to the LanguageTable registered at that moment, so nothing is cached here.
 */
#include "app/Language/Language.h"

#include "app/Language/LanguageTable.h"
#include "engine/base/Services.h"

std::string Language::getLanText(std::string_view key) {
    return the<LanguageTable>().text(key);
}

Json Language::getLanTable(std::string_view key) {
    return the<LanguageTable>()[key];
}
