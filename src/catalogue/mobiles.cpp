/*
 * Builds the table of the ten mobiles as one constant, so its rows are checked and laid down at
 * compile time and nothing has to load or fill it at run time. Each row joins a mobile's own
 * values to its three weapons, first the two ordinary ones and then the one badged SS. An Id finds
 * its row by position alone, so the rows must follow MOBILE_IDS exactly. A surplus row doesn't fit
 * the array, while a forgotten one leaves an empty row at the end, whose null id fails the check
 * below the table. A new mobile therefore needs its name and its row at the same place in both
 * lists.
 */
#include "catalogue/vehicle_definitions.h"

using enum ArmorCategory;
using enum FiringDomain;
using enum DamageType;
using enum AnimType;
using E = ShotEffect;
using T = TrajStyle;

namespace {
// These name the bool in a weapon's fourth column, where a bare true or false would say nothing.
// The column goes together with others, and no check here ties them: the rows with BURROWS are
// those whose effect and trajectory begin with SUB_, and they stand only under HYBRID mobiles,
// whose first weapon still FLIES. Toy_engineer shows it: Obus Britador is FLIES with ARC_CLEAN,
// Broca Toupeira is BURROWS with SUB_DEEP. Whoever changes a weapon's way should look at its
// trajectory, effect, badge and description too, and at the domain of its mobile.
constexpr bool FLIES = false, BURROWS = true;
}

// clang-format off
constexpr std::array<MobileDefinition, std::size(MOBILE_IDS)> MOBILES = {{
    // id, name, short name, role,
    // armour, the weapons' domain, difficulty, how it moves, its own map,
    // health, shield, shield and health regained a turn, fuel, angles, gravity, picture's scale, description,
    // weapons: name, damage, projectiles, its way, damage type, radius, wind, delay,
    //          effect, trajectory, colour, badge, description, caption of its sketch

    {"toy_soldier", "Soldado de Brinquedo", "Soldado", "Artilharia Militar Clássica",
     MECHANICAL, AERIAL, 1, WHEELS, "mapa_01",
     1200, 0, 0, 0, 70, {-85, -5}, 1.08, 0.1631,
     "Um tambor de parada puxado a corda, com um canhão de bronze na proa.\n"
     "Aéreo ★☆☆: Obus Perfurante, Míssil Duplo Militar e Barragem de Morteiros.",
     {{{"Obus Perfurante",             230, 1, FLIES,   IMPACT,    52, 0.85, 245,
        E::SPRING_BULLET, T::ARC_CLEAN, 0xe62e00, "AÉREO DIRETO",
        "Obus balístico estável e previsível, ideal para calibrar a mira sob qualquer vento.",
        "ARCO PADRÃO"},
       {"Míssil Duplo Militar",        335, 2, FLIES,   EXPLOSION, 56, 0.85, 355,
        E::HEAVY_SHELL, T::ARC_TWIN, 0xff471a, "SALVA DUPLA 2X",
        "Dispara 2 mísseis militares em arco paralelo que escavam a cobertura rival.", "DUPLA OGIVA"},
       {"Barragem de Morteiros",       570, 3, FLIES,   EXPLOSION, 78, 0.85, 600,
        E::MISSILE_BARRAGE, T::ARC_SALVO, 0xff7043, "SS BARRAGEM 3X",
        "Salva pesada de 3 morteiros explosivos de amplo impacto em área!", "SALVA TRIPLA"}}}},

    {"toy_engineer", "Engenheiro Escavador", "Engenheiro", "Artilharia Híbrida & Brocas Subterrâneas",
     MECHANICAL, HYBRID, 2, WHEELS, "mapa_02",
     1080, 0, 0, 0, 95, {-85, -5}, 1.06, 0.1616,
     "Escavadeira amarela de esteiras, com braço mecânico e broca de aço.\n"
     "Híbrido ★★☆: Obus Britador, Broca Toupeira e Torpedo Sísmico.",
     {{{"Obus Britador",               235, 1, FLIES,   IMPACT,    52, 0.88, 245,
        E::DRILL_SHELL, T::ARC_CLEAN, 0xf59e0b, "ARCO BALÍSTICO",
        "Disparo aéreo calibrado de impacto mecânico direto, ideal para qualquer relevo.", "ARCO AÉREO"},
       {"Broca Toupeira",              420, 1, BURROWS, EXPLOSION, 68, 0.88, 370,
        E::SUB_MOLE_DRILL, T::SUB_DEEP, 0xfb923c, "SUBTERRÂNEO",
        "Mergulha fundo na rocha sólida (imune ao vento) e explode de baixo para cima!", "DUPLA BROCA"},
       {"Torpedo Sísmico",             675, 1, BURROWS, EXPLOSION, 96, 0.88, 615,
        E::SUB_SEISMIC_TORPEDO, T::SUB_ERUPTION, 0xff5722, "SS SUBTERRÂNEO",
        "Torpedo tectônico subterrâneo que atravessa trincheiras e ergue gêiser sísmico!",
        "RUPTURA SÍSMICA"}}}},

    {"time_traveler", "Viajante do Tempo", "Viajante", "Controle Temporal de Turno",
     MECHANICAL, AERIAL, 2, WHEELS, "mapa_03",
     1000, 0, 0, 0, 100, {-85, -5}, 1.0, 0.1498,
     "Relógio ambulante sobre engrenagens, com uma ampulheta às costas.\n"
     "Aéreo ★★☆: Agulha Crono, Engrenagens Duplas e Colapso Temporal.",
     {{{"Agulha Crono",                235, 1, FLIES,   LASER,     46, 1.0,  245,
        E::VORTEX, T::ARC_CLEAN, 0xbf80ff, "CRONO +40 DLY",
        "Ponteiro temporal preciso que atrasa o turno inimigo em +40 Delay.", "ARCO TEMPORAL"},
       {"Engrenagens Duplas",          365, 2, FLIES,   IMPACT,    54, 1.0,  360,
        E::CHRONO_GEARS, T::CHRONO_PAUSE, 0xf59e0b, "PAUSA CRONO 2X",
        "2 engrenagens que desaceleram brevemente no ápice e aplicam +80 Delay no impacto!",
        "DUPLA FENDA"},
       {"Colapso Temporal",            600, 1, FLIES,   LASER,     72, 1.0,  605,
        E::BLACK_HOLE, T::GRAVITY_WELL, 0xc084fc, "SS SINGULARIDADE",
        "Abre fenda espaço-temporal que puxa rivais ao centro e impõe +130 Delay!", "COLAPSO ASTRAL"}}}},

    {"noir_detective", "Detetive Noir", "Detetive", "Balística Tática Urbana",
     MECHANICAL, AERIAL, 1, WHEELS, "mapa_04",
     1020, 0, 0, 0, 95, {-85, -5}, 1.0, 0.1459,
     "Carro azul-noite de outros tempos, com chapéu, sobretudo e segredos.\n"
     "Aéreo ★☆☆: Bala Traçante de Fumaça, Rajada Tommy 3x e Dossiê Explosivo.",
     {{{"Bala Traçante de Fumaça",     235, 1, FLIES,   IMPACT,    48, 0.9,  245,
        E::SMOKE_SHOT, T::ARC_CLEAN, 0xcbd5e1, "AÉREO DIRETO",
        "Projétil calibre pesado de baixa deriva eólica com rastro tático de fumaça.", "CURVA FURTIVA"},
       {"Rajada Tommy 3x",             340, 3, FLIES,   IMPACT,    48, 0.9,  355,
        E::TOMMY_BURST, T::ARC_SALVO, 0xfbbf24, "RAJADA 3X",
        "Rajada tripla cerrada de submetralhadora que pune alvos expostos.", "DUPLO CALIBRE"},
       {"Dossiê Explosivo",            575, 1, FLIES,   EXPLOSION, 74, 0.9,  600,
        E::CASE_CLOSED, T::ORBITAL_BEAM, 0xef4444, "SS PILAR TÁTICO",
        "Selo confidencial explosivo que convoca um pilar tático devastador no impacto!",
        "IMPACTO DIRETO"}}}},

    {"cosmic_goalie", "Goleiro Cósmico", "Goleiro", "Ricochete Orbital & Escudo",
     SHIELD, AERIAL, 2, WHEELS, "mapa_05",
     1000, 300, 50, 0, 105, {-85, -10}, 1.0, 0.1569,
     "Um campo de futebol em órbita, com trave, rede e uma luva que não perdoa.\n"
     "Aéreo ★★☆: Meteoro Quicante, Chute Orbital Duplo e Singularidade Gravitacional.",
     {{{"Meteoro Quicante",            240, 1, FLIES,   LASER,     46, 1.0,  245,
        E::COSMIC_BALL, T::BOUNCE_1, 0x6366f1, "1 QUIQUE",
        "Esfera cósmica que quica 1 vez no terreno para buscar rivais atrás de rampas.", "ARCO CÓSMICO"},
       {"Chute Orbital Duplo",         370, 2, FLIES,   IMPACT,    52, 1.0,  360,
        E::COSMIC_BOUNCE, T::BOUNCE_2, 0x38bdf8, "2X • 2 QUIQUES",
        "Dispara 2 meteoros elásticos que quicam até 2 vezes varrendo trincheiras.", "QUIQUE TÁTICO"},
       {"Singularidade Gravitacional", 605, 1, FLIES,   LASER,     76, 1.0,  605,
        E::COSMIC_PORTAL, T::GRAVITY_WELL, 0xa855f7, "SS GRAVIDADE",
        "Colapso gravitacional que suga blindados próximos para o centro da cratera!", "ÓRBITA SUPREMA"}}}},

    {"energy_monk", "Monge de Energia", "Monge", "Hélice Espiritual & Cura Chi",
     SHIELD, AERIAL, 2, FLOAT, "mapa_06",
     1000, 300, 50, 0, 105, {-85, -5}, 1.0, 0.1627,
     "Lótus branca que flutua sobre a água, com um orbe de chi na palma da mão.\n"
     "Aéreo ★★☆: Esfera de Chi, Hélice Yin-Yang e Palma Celestial.",
     {{{"Esfera de Chi",               240, 1, FLIES,   ELECTRIC,  45, 1.04, 250,
        E::CHI_ORB, T::HELIX_WAVE, 0xfacc15, "ONDA DE CHI",
        "Orbe espiritual elétrico que oscila em onda harmônica até o alvo.", "ARCO SOLAR"},
       {"Hélice Yin-Yang",             385, 2, FLIES,   ELECTRIC,  50, 1.04, 365,
        E::CHI_HEAL, T::HELIX_CROSS, 0x22d3ee, "HÉLICE 2X + CURA",
        "2 esferas Yin-Yang entrelaçadas em X que curam +70 HP do Monge ao atingir!", "DUPLA HARMONIA"},
       {"Palma Celestial",             625, 5, FLIES,   LASER,     68, 1.04, 615,
        E::ELYSAR_STRIKE, T::ARC_SALVO, 0xff9800, "SS PALMA 5X",
        "Desfere 5 feixes solares convergentes com pilar celestial no impacto!", "MANDALA SUPREMA"}}}},

    {"light_dancer", "Dançarina da Luz", "Dançarina", "Refração Prismática Laser",
     SHIELD, AERIAL, 2, WHEELS, "mapa_07",
     900, 300, 50, 0, 120, {-85, -15}, 0.94, 0.1647,
     "Carruagem rosa coroada de cristais que dançam com a luz.\n"
     "Aéreo ★★☆: Raio Fotônico, Refração Prismática e Supernova de Cristal.",
     {{{"Raio Fotônico",               235, 1, FLIES,   LASER,     40, 1.1,  235,
        E::LASER_BEAM, T::ARC_CLEAN, 0xf472b6, "FEIXE LASER",
        "Feixe fotônico veloz de baixo delay que perfura escudos energéticos.", "FEIXE DIRETO"},
       {"Refração Prismática",         375, 3, FLIES,   LASER,     44, 1.1,  355,
        E::PRISM_SPLIT, T::PRISM_SPLIT, 0x67e8f9, "DIVISÃO 1➜3 ÁPICE",
        "Cristal único que se refrata em 3 feixes laser convergentes no ápice do voo!", "DUPLA REFRAÇÃO"},
       {"Supernova de Cristal",        615, 1, FLIES,   LASER,     68, 1.1,  595,
        E::PRISM_BLAST, T::ORBITAL_BEAM, 0xfef08a, "SS SUPERNOVA",
        "Detona um prisma estelar acompanhado de feixe orbital luminoso!", "ARCO PRISMÁTICO"}}}},

    {"sky_diver", "Aero-Buggy 4x4", "Aero-Buggy", "Mestre do Vento & Backshot",
     BIONIC, AERIAL, 3, WHEELS, "mapa_08",
     940, 0, 0, 35, 125, {-90, -15}, 0.93, 0.1514,
     "Bugue laranja de dentes afiados, com paraquedas e hélice.\n"
     "Aéreo ★★★: Disco Aerodinâmico, Bumerangue Ciclone e Furacão Vórtice.",
     {{{"Disco Aerodinâmico",          255, 1, FLIES,   IMPACT,    48, 1.6,  245,
        E::WIND_BOOMERANG, T::WIND_BOOMERANG, 0x2dd4bf, "CURVA EÓLICA",
        "Chakram eólico de alta sensibilidade ao vento (+12% dano em Backshot!).", "RETORNO VENTO"},
       {"Bumerangue Ciclone",          410, 2, FLIES,   IMPACT,    54, 1.6,  365,
        E::WIND_DOUBLE, T::WIND_DOUBLE, 0x38bdf8, "BACKSHOT 2X",
        "2 bumerangues ciclônicos que curvam forte no vento para acertar pelas costas (+12% DMG)!",
        "DUPLA ESPIRAL"},
       {"Furacão Vórtice",             660, 1, FLIES,   IMPACT,    78, 1.6,  610,
        E::WIND_VORTEX, T::WIND_VORTEX, 0x06b6d4, "SS VÓRTICE",
        "Supertufão aerodinâmico que curva no vento, empurra o rival e ganha +12% em Backshot!",
        "VÓRTICE SUPREMO"}}}},

    {"plant_biologist", "Biólogo Carnívoro", "Biólogo", "Artilharia Bio-Híbrida & Raízes Subterrâneas",
     BIONIC, HYBRID, 2, ORGANIC, "mapa_09",
     1150, 0, 0, 35, 80, {-85, -5}, 1.06, 0.1592,
     "Vaso de raízes que anda sozinho, guiado por uma planta sempre faminta.\n"
     "Híbrido ★★☆: Semente Espinhosa, Raiz Carnívora e Erupção da Rainha-Planta.",
     {{{"Semente Espinhosa",           235, 1, FLIES,   IMPACT,    48, 0.94, 245,
        E::THORN_SEED, T::ARC_CLEAN, 0x10b981, "ARCO ORGÂNICO",
        "Disparo aéreo de semente blindada que explode espinhos no impacto.", "ARCO AÉREO"},
       {"Raiz Carnívora",              415, 1, BURROWS, IMPACT,    64, 0.94, 365,
        E::SUB_CARNIVORE_ROOT, T::SUB_DEEP, 0x22c55e, "SUBTERRÂNEO",
        "Raiz perfuradora que corre por dentro da rocha e rasga o inimigo por baixo!", "RAIZ SUBSOLO"},
       {"Erupção da Rainha-Planta",    665, 1, BURROWS, EXPLOSION, 90, 0.94, 610,
        E::SUB_QUEEN_ERUPTION, T::SUB_ERUPTION, 0x84cc16, "SS SUBTERRÂNEO",
        "Brota sob os pés do alvo liberando explosão ácida e esporos corrosivos!", "ERUPÇÃO BIO"}}}},

    {"shadow_hunter", "Caçador das Sombras", "Caçador", "Predador Umbral Híbrido & Dreno Subterrâneo",
     BIONIC, HYBRID, 2, ORGANIC, "mapa_10",
     980, 0, 0, 35, 100, {-85, -5}, 0.98, 0.1498,
     "Fera violeta de garras de marfim, com um eclipse preso entre os chifres.\n"
     "Híbrido ★★☆: Orbe Sombrio, Mergulho das Sombras e Eclipse Abissal.",
     {{{"Orbe Sombrio",                240, 1, FLIES,   LASER,     46, 0.98, 245,
        E::SHADOW_BOLT, T::ARC_CLEAN, 0x9333ea, "ARCO UMBRAL",
        "Orbe aéreo veloz de energia umbral para ataques diretos de longa distância.", "ARCO AÉREO"},
       {"Mergulho das Sombras",        425, 1, BURROWS, ELECTRIC,  60, 0.98, 370,
        E::SUB_SHADOW_DIVE, T::SUB_DEEP, 0x9333ea, "SUBTERRÂNEO",
        "Atravessa paredes de rocha por baixo do chão e drena +70 HP ao emergir!", "PRESAS ABISSAIS"},
       {"Eclipse Abissal",             680, 1, BURROWS, EXPLOSION, 88, 0.98, 620,
        E::SUB_ABYSS_ECLIPSE, T::SUB_ERUPTION, 0xf43f5e, "SS SUBTERRÂNEO",
        "Singularidade abissal subterrânea que colapsa a rocha sob o adversário!", "ECLIPSE SUBSOLO"}}}},
}};
// clang-format on
static_assert(in_order(MOBILE_IDS, MOBILES), "MOBILE_IDS must name these rows, in this order");
