#pragma once

// What is fixed for this edition of the client. What an installation may change is in AppSettings.h.

// The design size in points. The width always fills the window; `the<Director>().visibleSize()` has the fitted height.
inline constexpr int CONFIG_SCREEN_WIDTH = 1334;
inline constexpr int CONFIG_SCREEN_HEIGHT = 750;

inline constexpr char GAME_TITLE[] = "Three Kingdoms";
inline constexpr double SHIPPED_VERSION = 1.0001;  // `the<MyApp>().GAME_VERSION` until an update raises it
inline constexpr char FONTFAMILYNAME[] = "TrebuchetMS";
inline constexpr char COMFILEPATH[] = "";  // goes before some picture, particle and sound paths

// Edition switches.
inline constexpr bool BUYSERVER = false;  // purchase limits show a toast instead of offering a top-up
inline constexpr bool GAME_OPEN = false;  // hides the time-limited dungeon, worship and the arenas' weekly awards
inline constexpr bool GOVERMENT = false;  // closes three city buildings and most of the god-weapon palace

// Keys of the device's settings store.
inline constexpr char SERVERUPDATAINFO[] = "serverupdateinfo123";  // the last hot-update block, as JSON
inline constexpr char SAVED_OPEN_ID[] = "openId";
inline constexpr char APPSTORE_PURCHASE_DATA[] = "appstore_purchase_data";  // purchases not yet confirmed, as JSON
inline constexpr char GOOGLEPLAY_PURCHASE_DATA[] = "googleplay_purchase_data";
inline constexpr char MYCARD_PURCHASE_DATA[] = "mycard_purchase_data";

// Folders below the writable one. The "res" inside each is on the search path.
inline constexpr char UPDATE_FOLDER[] = "dunMar";           // hot updates: found before the shipped files
inline constexpr char SPLIT_PACKAGE_FOLDER[] = "dunMarBC";  // split packages: found after them

// A hot update says in this resource which version it makes of the game: {"GAME_VERSION": 1.0002}.
inline constexpr char UPDATED_CONFIG_FILE[] = "config.json";

// The enciphered tables: shipped ones on the search path, downloaded ones below the update folder.
inline constexpr char TABLES_FOLDER[] = "ipa_config/";
inline constexpr char CHECK_LIST_FILE[] = "configList";

// What the keys are until the settings say otherwise. The local server and the shipped tables start from them too.
inline constexpr char DEFAULT_SIGN_KEY[] = "peach-garden-oath-184-local";
inline constexpr char DEFAULT_MD5KEY[] = "7c1e5a90d3b2f846";
inline constexpr char DEFAULT_QX_KEY[] = "L0CAL7PLATF0RM4KEY9";
inline constexpr char DEFAULT_QX_PASSWORD_KEY[] = "b4m8oo2x";
