#pragma once

#include <optional>
#include <string>
#include <vector>

#include "rules/Stats.h"

// A piece of the leader's equipment: one that the player owns, or, built from its id alone, one that is on show.
struct LWeaponModule {
    static constexpr int positions = 6;
    static constexpr int suitStage = 5;  // only such pieces count towards a suit

    enum class Advice { none, wear, wash, transfer };  // the last two with the piece that is worn in its place

    struct Attribute {
        int _stage = 0;
        std::string _type;  // "attack_add"
        double _num = 0;
        std::string _text;
    };
    struct SuitLine {
        std::string _text;
        bool _activate = false;
    };
    struct SuitBonus {
        int _jian = 0;  // the pieces that it needs
        std::string _type;
        double _num = 0;
        std::string _text;
        bool _activate = false;
    };

    explicit LWeaponModule(std::string_view lwid, std::string_view uniqueId = {});
    LWeaponModule& update(const Json& record);

    Stats ownBonus() const;  // of its attributes and stars, without the suit
    // Lights the suit's lines for the positions that are filled, position 1 first.
    void showSuit(const std::array<bool, positions>& filled);

    std::string lwid_, ulweapon_;
    std::string name_, desc_;
    int pos_ = 0, require_lv_ = 0;
    int stage_ = 0, quality_ = 0;  // always the same
    int star_ = 0;
    int64_t sell_ = 0;
    int64_t choose_attr_gold_ = 99999, exchange_attr_gold_ = 9999;  // what a wash and a transfer cost

    std::string firsttype_, firsttext_;
    double firstnum_ = 0;
    int firststage_ = 6;
    std::vector<std::optional<Attribute>> second_attr_;  // six slots, once the server has told of them
    double allAdd_ = 0;                                  // all its amounts added up, whatever they raise

    int suit_ = 0;
    Json suitData_;  // the suit's row
    SuitLine group_attrtexttitle_;
    std::vector<SuitLine> group_attrtext_;  // the members, by position
    std::vector<SuitBonus> group_attrnum_;  // by the pieces that they need

    // Set by the leader.
    bool iswear_ = false;
    Advice nowearstate_ = Advice::none;
    double epPower_ = 0;  // of all that the leader would wear with this piece on

private:
    void takeAttributes(const Json& record);
    void takeSuit(const Json& bonuses);
};
