"""The stand-in campaign as its author sees it. scripts/campaign makes the tables of it.

A room is "Name" or "Name: who leads its last wave". That is a hero's number, or a figure's id and a name.
"""

# Front rank, second rank, and who shoots: figure, name, words for the preview.
TROOPS = {
    "rebels": [("M01", "Yellow Turban", "A rebel who fights for his next meal."),
               ("m04", "Turban Bruiser", "He trusts his club more than any charm."),
               ("m05", "Turban Shaman", "His spells pass through armour.")],
    "west": [("m06", "Xiliang Glaive", "A hard man from the western frontier."),
             ("M02", "Palace Guard", "He serves whoever holds the palace."),
             ("m07", "Xiliang Archer", "He learned to shoot from the saddle.")],
    "lords": [("M02", "Sworn Sabre", "A warlord's man, paid in rice."),
              ("m06", "Hired Glaive", "He has changed his banner three times."),
              ("M03", "Levy Archer", "A hunter, until the drums called him.")],
    "wei": [("m08", "Wei Halberdier", "Drilled until he moves as the line does."),
            ("m76", "Wei Ironguard", "Slow, heavy and hard to bring down."),
            ("m09", "Wei Archer", "He shoots over the heads of the front rank.")],
    "court": [("m08", "Wei Halberdier", "Drilled until he moves as the line does."),
              ("m76", "Wei Ironguard", "Slow, heavy and hard to bring down."),
              ("m10", "Wei Tactician", "His fan does more harm than a sword.")],
    "wu": [("m11", "Wu Boarder", "As sure on a deck as on dry land."),
           ("m12", "Wu Marine", "His trident was made for river fighting."),
           ("m13", "Wu Fire Archer", "He waits for the east wind.")],
    "south": [("m14", "Rattan Warrior", "His armour floats, and burns."),
              ("m15", "Jungle Spear", "He strikes from among the leaves."),
              ("m16", "Marsh Witch", "She knows which springs are poison.")],
}

# Rooms whose leader raises a great blow: it fells who doesn't break it with his god weapon. What the preview says of him.
GREAT_BLOWS = {"2_5": "When he readies his great blow, break it with your god weapon, or all your men fall."}

# For each floor: the level at which a player arrives, its troops, their country, its battlefields, its words, its
# rooms, and its elite rooms, whose last is the boss room. An elite room drops the shards of the hero after the "/".
FLOORS = [
    dict(lv=1, troops="rebels", belong=1, fields=[2, 1, 15], name="The Yellow Turbans",
         desc="Three brothers take an oath.",
         content="The Han is failing, and rebels fill the roads. Someone must stand.",
         contentend="The rebels scatter. Word of your name begins to travel.",
         rooms=["Peach Garden", "Village Gate", "Mount Daxing: b01 Cheng Yuanzhi", "Qingzhou Road",
                "Guangzong: 29", "Tiger Altar: s02 Yellow Sky Tiger"], elite=[]),
    dict(lv=10, troops="west", belong=1, fields=[3, 14, 9], name="The Tyrant",
         desc="Eighteen lords march on Luoyang.",
         content="Dong Zhuo holds the boy emperor and the capital. The lords swear to bring him down, and each waits "
                 "for another to go first.",
         contentend="Luoyang is ashes and the tyrant has fled. The alliance does not outlive its victory.",
         rooms=["Call to Arms", "Suanzao Camp", "Sishui Pass: 49", "Grain Carts", "Xingyang: b02 Xu Rong",
                "Night March", "Burning Luoyang", "Palace Well", "Phoenix Pavilion: 28", "Hulao Gate: 1"],
         elite=["Wine Still Warm: 49/49", "The Young Blade: 21/21", "Tyrant's Feast: 28/47", "Li Jue's Fury: b03 Li Jue/20"]),
    dict(lv=16, troops="lords", belong=1, fields=[1, 6, 12], name="Lords of the Plain",
         desc="Every city has a master, and none for long.",
         content="With no emperor to obey, each lord takes what he can hold. Xuzhou begs for help, and only you answer.",
         contentend="The Flying General falls at White Gate Tower. Two great powers are left in the north.",
         rooms=["Jie Bridge", "Relief of Beihai", "Xuzhou: 15", "Xiaopei Walls", "Halberd Shot: b04 Ji Ling",
                "Ride to Wan", "Shouchun", "Flood of Xiapi", "Trap Breakers: 18", "White Gate: 1"],
         elite=["Lone Rider: 23/23", "The Tiger Fool: 17/17", "Garden of Qiao: 22/22", "False Emperor: b05 Yuan Shu/41"]),
    dict(lv=23, troops="lords", belong=1, fields=[14, 10, 11], name="Guandu",
         desc="Ten against one, on the Yellow River.",
         content="Yuan Shao crosses the river with the greatest host of the age. Guan Yu, parted from his brothers, "
                 "has a debt to pay before he may ride home.",
         contentend="The granaries of Wuchao burn, and the north has one master.",
         rooms=["Plum Wine", "Earthen Hill", "White Horse: 47", "Yan Ford", "Wen Chou's Raid: 48", "Five Passes",
                "Old City", "Siege Towers", "Wuchao: 39", "Guandu: 30"],
         elite=["Twin Spears: 47/47", "River Ambush: 48/48", "Four Generations: 30/30", "White Wolf: s01 Wolf of Wuhuan/39"]),
    dict(lv=29, troops="wei", belong=2, fields=[7, 15, 4], name="The Sleeping Dragon",
         desc="Three visits, and a long retreat.",
         content="In a thatched hut lives a man who has divided the realm in his mind. You will need him: Cao Cao is "
                 "marching south.",
         contentend="The people are across the river and the child is safe. Now you need an ally.",
         rooms=["Tan Stream", "Three Visits", "Eight Gates: 40", "Sword in the Well", "Bowang Slope: 15", "Xinye Ablaze",
                "White River", "Long Retreat", "Changban: 38", "The Bridge: b06 Cao Chun"],
         elite=["Locked Gates: 40/40", "The Great Axe: 38/38", "Seven Charges: 17/17", "Tiger Riders: b07 Cao Xiu/34"]),
    dict(lv=34, troops="court", belong=2, fields=[5, 13, 8], name="Red Cliffs",
         desc="All is ready but the east wind.",
         content="A thousand ships lie chained on the Yangtze. Wu and Shu have one night, one wind and one fire.",
         contentend="The river is red until dawn. From this night on there are three powers under heaven.",
         rooms=["War of Words", "Three Rivers", "Stolen Letter: b08 Cai Mao", "Straw Boats", "Chained Ships: 17",
                "Wind Altar", "Fire Ships", "Wulin Forest", "Huarong Trail: 18", "Red Cliffs: 3"],
         elite=["The Old Ruse: 41/41", "Bronze Sparrow: 20/20", "Nanjun: 40/43", "River Admiral: b09 Zhang Yun/22"]),
    dict(lv=38, troops="west", belong=1, fields=[6, 1, 3], name="The Road to Shu",
         desc="Harder than climbing to the sky.",
         content="Beyond the plank roads lies a land of plenty under a timid lord. A kingdom needs ground to stand on.",
         contentend="Chengdu opens its gates. The sandal weaver has a realm at last.",
         rooms=["Four Counties", "Guiyang", "Changsha: 8", "Plank Roads", "Fu Pass: 34", "Fallen Phoenix", "Ba County",
                "Luo Castle", "Chengdu Gate: b05 Zhang Ren", "Jiameng Pass: 7"],
         elite=["Born Rebel: 34/34", "Borrowed Bride: 19/21", "Silver Lion: 7/49", "Snow Tiger: s03 Tiger of Min/23"]),
    dict(lv=42, troops="wei", belong=2, fields=[14, 10, 9], name="King of Hanzhong",
         desc="An old general takes a mountain.",
         content="Hanzhong is the gate of Shu, and Wei holds the key. Whoever keeps the heights will keep the valley.",
         contentend="Cao Cao calls the valley a chicken's rib, and leaves it. Liu Bei is king.",
         rooms=["Yangping Pass", "Baxi Woods", "Wakou Pass: 39", "Mount Tiandang", "Mount Dingjun: 37", "Han River",
                "Empty Camp", "Night Drums", "Yellow Beard: b07 Cao Zhang", "Xie Valley: 3"],
         elite=["Drunken Ruse: 39/39", "Backs to Water: 38/38", "Terror of Hefei: 18/30", "Iron Vanguard: b06 Cao Hong/40"]),
    dict(lv=46, troops="wu", belong=3, fields=[13, 5, 12], name="The Fall of Jing",
         desc="Merchants in white cross the river.",
         content="Guan Yu drowns seven armies and the realm trembles. Behind him, the beacons along the river stay dark.",
         contentend="Snow falls on Maicheng. One of the three brothers will not come home.",
         rooms=["Lone Blade", "Xiangyang", "Fan Castle: 40", "Seven Armies", "The Coffin: b04 Pang De", "Poison Arrow",
                "Dark Beacons", "Robes of White", "Linju Path: 10", "Maicheng: 43"],
         elite=["Three Days Apart: 43/43", "Father and Son: 21/21", "Bells at Night: 10/41", "Restless Shade: b12 Shade of Linju/48"]),
    dict(lv=50, troops="wu", belong=3, fields=[15, 4, 11], name="Fires of Yiling",
         desc="Grief is a poor general.",
         content="The emperor of Shu marches east for vengeance, and camps in the summer woods. A young scholar of Wu "
                 "has been waiting for that.",
         contentend="At White Emperor City a dying man gives his son and his dream into Zhuge Liang's hands.",
         rooms=["White Banners", "Wu Gorge", "Zigui: b08 Li Yi", "Xiaoting", "Fuchi Shore: 10", "Forty Camps", "Sea of Flame",
                "Saddle Hill", "Stone Maze: 12", "Yiling: 24"],
         elite=["Bow of the East: 23/23", "Two Sisters: 22/22", "Scarred Guard: b09 Zhou Tai/17", "Ember Wolf: s04 Wolf of Embers/20"]),
    dict(lv=55, troops="south", belong=1, fields=[2, 15, 6], name="Seven Captures",
         desc="To win the south, win its heart.",
         content="The king of the south has risen. Zhuge Liang means to catch him, and let him go, until he stays.",
         contentend="Freed for the seventh time, Meng Huo does not leave. The south will never rise again.",
         rooms=["Into the Mist", "Five Streams", "Lu River: b10 Ahuinan", "Poison Springs", "Flying Knives: 46",
                "Tulong Cave", "Beast Drums", "Silver Pit", "Coiled Snake: b11 Wutugu", "Seventh Time: 45"],
         elite=["Fire God's Heir: 46/46", "King of Caves: 45/45", "Rattan Host: b11 Wutugu/34", "King Mulu's Pet: s02 Jungle Tiger/45"]),
    dict(lv=62, troops="court", belong=2, fields=[7, 16, 10], name="The Falling Star",
         desc="Six times over Mount Qi.",
         content="A promise was made at a deathbed. Zhuge Liang goes north to keep it, and Sima Yi bars the road.",
         contentend="A star falls on the Wuzhang Plains. The kingdoms pass; the story of those who made them does not.",
         rooms=["The Memorial", "Mount Qi", "Tianshui: 35", "Jieting", "Empty Fort: b06 Guo Huai", "Chencang", "Wooden Oxen",
                "Gourd Valley", "Seven Lamps: b13 The Death Star", "Wuzhang Plains: 11"],
         elite=["Wooden Gate: 39/39", "The Last Revolt: 34/46", "Wolf's Glance: 11/43", "Heaven's Will: s06 Devouring Wolf/30"]),
]
LEVEL_AT_THE_END = 72
LEVELS_OF_FLOOR_1 = [1, 3, 5, 6, 8, 9]

# What a first win gives besides its drops: mostly what the guide that follows it needs.
FIRST_WINS = {
    "1_1": {"23_item": 2}, "1_2": {"112_equipment": 1}, "1_3": {"12_item": 2}, "1_4": {"23_item": 5},
    "1_5": {"20_card_patch": 20}, "1_6": {"30_item": 2, "31_item": 2, "32_item": 2},
    "2_5": {"gold": 5000}, "2_7": {"17_card": 1}, "2_9": {"gold": 5000}, "3_7": {"ticket": 5},
    "5_4": {"2_lgweapon": 1, "8_item": 120},
    **{f"{floor}_10": {"96_item": 1} for floor in range(2, 13)},  # by chance alone, a floor's lord might leave nothing
}

# The daily trials: the level of the first difficulty, and for each of the five how strong the enemies are, who leads
# them, and what a win yields.
DAILY_TRIALS = {
    "fly": dict(lv=18, strength=[0.8, 0.8, 0.8, 0.66, 0.67],
                leaders=["b02 Keeper of the Vault", "47", "49", "28", "1"],
                awards=[{"gold": gold} for gold in (8000, 14000, 20000, 27000, 35000)]),
    "sky": dict(lv=19, strength=[0.8, 0.8, 0.71, 0.71, 0.71],
                leaders=["b03 Keeper of the Altar", "48", "16", "18", "13"],
                awards=[{"2_item": 4}, {"2_item": 8}, {"24_item": 6}, {"24_item": 10}, {"3_item": 8}]),
    "party": dict(lv=20, strength=[0.5, 0.8, 0.85, 0.92, 0.96],
                leaders=["b04 Keeper of the Gate", "41", "48", "38", "b09 Keeper of the Throne"],
                awards=[{"12_item": pills} for pills in (4, 8, 12, 17, 24)]),
    "food": dict(lv=24, strength=[0.8, 0.8, 0.8, 0.78, 0.88],
                leaders=["b05 Keeper of the Granary", "41", "40", "b07 Keeper of the Scales", "b11 Keeper of the Seals"],
                awards=[{"11_item": stones, "123_item": sacks}
                        for stones, sacks in ((2, 1), (3, 2), (5, 3), (7, 5), (10, 8))]),
}

# The timed trial: by cycle the enemies who lead its five difficulties, the last of them its featured hero, whose shards
# a win yields. All of a team but the heroes whom the cycle favours fight at half strength.
TIMED_TRIAL = dict(lv=20, strength=[0.36, 0.45, 0.43, 0.56, 0.63], shards=[2, 3, 4, 6, 8], pills=[3, 5, 8, 12, 16])
TIMED_TRIALS = [["49", "48", "47", "28", "1"], ["b04 Keeper of the Moon Gate", "42", "26", "22", "27"],
                ["41", "39", "18", "7", "6"]]

# The expedition's last stand, in two difficulties: the waves that open it, the enemies' levels from the first group to
# the last, and of what there is one for every so many groups that were beaten.
LAST_STANDS = [
    dict(name="Yellow Turban Hordes", need_waves=0, levels=(27, 66), strength=1.1, field=1,
         every={"18_item": 2, "13_item": 8}),
    dict(name="Hordes of the Undying", need_waves=40, levels=(54, 93), strength=1.1, field=14,
         every={"19_item": 2, "13_item": 5}),
]
# The expedition's monster lair: for each difficulty its name, how strong the enemies are, who leads them, and what a win
# yields at level 40; it grows with the level.
LAIR_LEVELS = (40, 100)
LAIR = [("Outer Den", 0.65, "b10 Master of the Den", {"13_item": 2, "18_item": 6}),
        ("Bone Hall", 0.82, "b11 Master of the Hall", {"13_item": 3, "19_item": 4}),
        ("Heart of the Lair", 1.15, "s02 Devourer", {"13_item": 5, "20_item": 2})]

# The god palace: three palaces of three courts each, with the player's level that opens each court, the star stamina and
# the diamonds of a run (a guard takes a sixth of both), how strong its guards are, and which heroes they are. The box
# behind them yields `box` and one of the palace's god weapons; a sweep brings such a weapon in so many of a hundred.
PALACES = [
    dict(weapons=["2_lgweapon", "3_lgweapon"], courts=[
        dict(name="Outer Court", lv=25, stamina=12, strength=0.75, guards=[21, 47, 48, 41, 17, 49],
             guard={"gold": 1500, "8_item": 4}, box={"8_item": 30}, chance=25),
        dict(name="Inner Court", lv=34, stamina=18, strength=0.85, guards=[34, 38, 40, 39, 43, 28],
             guard={"gold": 2500, "8_item": 6}, box={"8_item": 45, "9_item": 1}, chance=45),
        dict(name="Throne Hall", lv=40, stamina=24, coin=30, strength=0.95, guards=[23, 45, 16, 15, 18, 30],
             guard={"gold": 4000, "8_item": 8}, box={"8_item": 60, "9_item": 2}, chance=70)]),
    dict(weapons=["4_lgweapon", "5_lgweapon", "6_lgweapon"], courts=[
        dict(name="Outer Court", lv=45, stamina=12, strength=0.85, guards=[46, 10, 37, 24, 8, 12],
             guard={"gold": 4000, "8_item": 8}, box={"8_item": 50, "9_item": 2}, chance=12),
        dict(name="Inner Court", lv=50, stamina=18, strength=0.9, guards=[22, 20, 26, 36, 19, 2],
             guard={"gold": 5000, "8_item": 10}, box={"8_item": 70, "9_item": 3}, chance=22),
        dict(name="Throne Hall", lv=55, stamina=24, coin=60, strength=1, guards=[42, 25, 32, 33, 4, 5],
             guard={"gold": 6000, "8_item": 12}, box={"8_item": 90, "9_item": 4}, chance=35)]),
    dict(weapons=["7_lgweapon", "8_lgweapon", "9_lgweapon"], courts=[
        dict(name="Outer Court", lv=65, stamina=12, strength=0.95, guards=[35, 29, 18, 7, 14, 13],
             guard={"gold": 6000, "8_item": 12}, box={"8_item": 70, "9_item": 4}, chance=8),
        dict(name="Inner Court", lv=75, stamina=18, strength=1, guards=[31, 59, 27, 60, 9, 11],
             guard={"gold": 8000, "8_item": 15}, box={"8_item": 100, "9_item": 6}, chance=15),
        dict(name="Throne Hall", lv=85, stamina=24, coin=120, strength=1.05, guards=[9, 6, 7, 11, 3, 1],
             guard={"gold": 10000, "8_item": 18}, box={"8_item": 130, "9_item": 8, "10_item": 1}, chance=25)]),
]
