#pragma once

struct CardModule;

// Where a hero shows a red tip.
namespace HeroTips {

bool weapon(const CardModule&);  // its head in the growth tab
bool treasure(const CardModule&);
bool growthTab(const CardModule&);  // without refining the weapon
bool tile(const CardModule&);       // without skills

}  // namespace HeroTips
