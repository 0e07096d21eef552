/*
 * Makes the shop's avatar items out of a compact table while compiling. Each Row holds what is
 * entered by hand; stats() derives three further bonuses from its rarity, its numbers and its id,
 * and slot() reads the body part from the id's prefix. A lambda joins these into SHOP_CATALOG in
 * the order of the rows. Two assertions then compare that order with AVATAR_ITEM_IDS and require
 * the items of a slot to stand together. An id is thus more than a name here: changing one can
 * move an item to another slot or alter its popularity.
 */
#include "catalogue/cosmetics.h"

// Prices are in gold, a legendary item's in gems. The last three bonuses follow from the others, and from the
// id: see `prestigious`.
namespace {
using enum Rarity;

// An item as it is typed in, before anything is derived from it. It has no slot and no dig,
// popularity or item delay bonus, as these would have to be kept in step by hand with the id and
// the other columns. The members stand in the order of the table's columns, and as the rows are
// filled by position, swapping two of the int members would compile and silently mix up the
// values.
struct Row {
  const char* id;
  Rarity rarity;
  int price, attack_pct, defense_pct, hp_bonus, delay_bonus;
  Colour accent;
  const char *name, *desc;
};

// clang-format off
constexpr Row ROWS[] = {
    // id                     rarity     price  atk def hp   del accent    name, description
    {"head_default",          STANDARD,  0,     0,  0,  0,   0,  0x4094eb, "Cabelo Cadete",
     "Corte tático padrão da academia Orvalis."},
    {"head_crown",            LEGENDARY, 485,   15, 14, 135, 10, 0xffcc38, "Coroa Imperial",
     "Coroa forjada em ouro maciço com rubis imperiais."},
    {"head_viking",           RARE,      6100,  5,  7,  57,  5,  0xd9763a, "Elmo Aviador",
     "Couro, lã e óculos de latão para quem entra na batalha voando."},
    {"head_pirate_hat",       EPIC,      18700, 10, 10, 87,  8,  0x7a6cf0, "Chapéu Noir",
     "Feltro violeta de detetive: a aba esconde tudo, menos o sorriso."},
    {"head_cyber_visor",      EPIC,      20150, 11, 11, 91,  8,  0x2fe0f0, "Elmo Ciberturbo",
     "Viseira panorâmica e aletas de cristal que cortam o vento."},
    {"head_halo",             LEGENDARY, 490,   15, 15, 130, 11, 0x8a4cf0, "Capuz Sombrio",
     "Da escuridão deste capuz só escapam dois olhos em brasa."},
    {"head_general",          RARE,      6450,  6,  8,  60,  5,  0x6cc03c, "Capacete do General",
     "Aço verde com duas estrelas, folhas de camuflagem e uma margarida."},
    {"head_chef",             RARE,      5900,  6,  6,  61,  5,  0xff6a4c, "Touca do Chef Explosivo",
     "Colher de pau em punho e a prova de que o molho espirrou."},
    {"head_silver_knight",    RARE,      7050,  7,  9,  66,  5,  0xb8c6ec, "Elmo do Cavaleiro de Prata",
     "Aço polido, pluma rubra e um amassado que rende boas histórias."},
    {"head_crimson_dragon",   LEGENDARY, 545,   18, 16, 146, 11, 0xf5352f, "Fúria do Dragão Carmesim",
     "Encare o inimigo de dentro das mandíbulas de um dragão."},
    {"head_shogun_kabuto",    EPIC,      23100, 10, 14, 107, 8,  0x4a5cf0, "Kabuto do Xogum",
     "Laca azul, cordões vermelhos e uma lua de ouro na testa."},
    {"head_star_wizard",      EPIC,      20650, 13, 9,  99,  7,  0x4c7cff, "Chapéu do Mago Estelar",
     "Na ponta balança uma estrela que caiu do céu e quis ficar."},
    {"head_mecha_neon",       EPIC,      22600, 13, 10, 105, 8,  0xff4fc0, "Cabeça Mecha Neon",
     "Uma tela blindada que estampa a sua fúria em rosa e limão."},
    {"head_valkyrie_gold",    LEGENDARY, 530,   16, 16, 138, 11, 0xffd24a, "Elmo Dourado da Valquíria",
     "Asas brancas de pontas douradas que abrem o céu da batalha."},
    {"head_corsair_tricorne", RARE,      6650,  8,  6,  62,  5,  0xee3a4c, "Tricórnio do Corsário",
     "Feltro escarlate, galão dourado e uma pluma que desafia o vento."},
    {"head_tribal_feathers",  EPIC,      19200, 10, 10, 102, 7,  0xff9a2a, "Cocar do Sol Nascente",
     "Penas vivas em leque, presas por uma faixa trançada à mão."},
    {"head_nordic_horned",    RARE,      6850,  8,  6,  64,  5,  0xe0a468, "Elmo Nórdico de Chifres",
     "Aço, cobre e dois chifres, um deles já lascado em combate."},
    {"head_astro_dome",       EPIC,      21650, 10, 13, 102, 8,  0x5ab4ff, "Cúpula do Astronauta",
     "Vidro à prova de vácuo com vista para todas as estrelas."},
    {"head_steam_tophat",     EPIC,      19700, 10, 10, 104, 7,  0xd83c6c, "Cartola a Vapor",
     "Engrenagem, óculos de latão e uma chaminé que nunca apaga."},
    {"head_shinobi_band",     RARE,      6300,  7,  7,  55,  6,  0xf0443c, "Faixa do Shinobi",
     "Máscara azul e faixa vermelha: quando alguém vê, já é tarde."},
    {"head_seraph_halo",      LEGENDARY, 550,   16, 16, 155, 11, 0xfff09a, "Auréola do Serafim",
     "Um anel de pura luz flutua sobre asas brancas."},
    {"head_abyss_diadem",     LEGENDARY, 510,   15, 15, 148, 10, 0x5fffe0, "Diadema do Abismo",
     "Mandíbula das profundezas com a lanterna ainda acesa."},
    {"head_pharaoh_nemes",    LEGENDARY, 515,   15, 17, 141, 10, 0xffb81e, "Nemes do Faraó",
     "Ouro, lápis-lazúli e uma naja que nunca fecha os olhos."},
    {"head_spartan_crest",    EPIC,      22100, 10, 13, 104, 8,  0x3f8cff, "Elmo Espartano",
     "Bronze de guerra e crina azul que se vê do outro lado do campo."},
    {"head_lunar_ears",       RARE,      5700,  6,  6,  49,  5,  0xff9ad0, "Orelhas do Coelho Lunar",
     "Uma em pé, outra caída e a lua crescente bem na testa."},
    {"head_super_golden",     LEGENDARY, 500,   17, 15, 138, 10, 0xffd23a, "Juba de Ouro Vivo",
     "Cabelos que brilham como se o sol morasse neles."},
    {"head_frost_tiara",      EPIC,      21150, 11, 11, 109, 7,  0x8fdcff, "Tiara do Gelo Eterno",
     "Cristais que não derretem nem no calor da batalha."},
    {"head_phoenix_crest",    LEGENDARY, 540,   16, 16, 153, 11, 0xff6a1a, "Crista da Fênix",
     "Bico de ouro e penas em chamas que renascem a cada vitória."},
    {"head_drovak_crest",     LEGENDARY, 520,   15, 17, 142, 10, 0x22cc8a, "Elmo Drovak",
     "Couraça de besouro-rei com chifres de ouro e olhos em brasa."},
    {"head_cosmic_crown",     LEGENDARY, 560,   17, 17, 143, 12, 0x8a6cff, "Coroa Cósmica",
     "Um planeta inteiro gira, com anel e lua, acima de quem a usa."},

    {"body_default",          STANDARD,  0,     0,  0,  0,   0,  0x4094eb, "Jaqueta Cadete",
     "Uniforme azul tático com ombreiras metálicas."},
    {"body_gold_armor",       LEGENDARY, 525,   15, 17, 143, 10, 0xffc21a, "Armadura Áurea Real",
     "Placas de ouro maciço que brilham antes do primeiro tiro."},
    {"body_shadow_cloak",     EPIC,      20700, 11, 11, 93,  8,  0x7c66f0, "Manto do Corvo Lunar",
     "Plumas noturnas presas por uma lua que nunca se põe."},
    {"body_cyber_suit",       EPIC,      22900, 12, 12, 100, 9,  0x2fdcff, "Traje Pulso Ciano",
     "Blindagem branca e leve, com energia correndo em cada junta."},
    {"body_pirate_vest",      RARE,      6400,  6,  6,  66,  5,  0xf08038, "Couraça Vapor",
     "Peito de cobre com manômetro, válvula e chaminé sempre acesa."},
    {"body_admiral_coat",     EPIC,      22550, 13, 10, 105, 8,  0xffd24a, "Casaca do Grande Almirante",
     "Dragonas de ouro tão largas que o vento pede licença."},
    {"body_chef_tunic",       EPIC,      20350, 13, 9,  98,  7,  0xf5352f, "Dólmã Chef de Guerra",
     "Tampa de panela no ombro e revanche no cardápio."},
    {"body_noir_coat",        EPIC,      21100, 11, 11, 94,  8,  0x6a6ef0, "Sobretudo Meia-Noite",
     "Gola erguida, forro de seda e nenhuma testemunha."},
    {"body_paladin_plate",    RARE,      7700,  7,  9,  73,  6,  0xff9a22, "Placas do Paladino Solar",
     "Aço polido, martelo pesado e um sol que protege o ombro."},
    {"body_dragon_scales",    LEGENDARY, 570,   16, 18, 151, 11, 0x4cd43c, "Escamas do Dragão Jade",
     "A fera no ombro ainda morde, e só obedece a você."},
    {"body_samurai_yoroi",    EPIC,      24400, 11, 14, 111, 8,  0xee3040, "Yoroi Trovão Rubro",
     "Lâminas laqueadas e cordões de seda que já pararam canhões."},
    {"body_archmage_robe",    EPIC,      24000, 14, 10, 109, 8,  0x6a3ae0, "Túnica do Arquimago Astral",
     "Estrelas bordadas que mudam de lugar quando ninguém olha."},
    {"body_neon_exo",         EPIC,      24750, 14, 11, 112, 8,  0xd8ff3a, "Exotraje Garra Neon",
     "Um terceiro braço que segura firme quando o chão some."},
    {"body_valkyrie_mail",    LEGENDARY, 550,   17, 17, 141, 12, 0x5cb4ff, "Malha da Valquíria Alada",
     "Penas de prata e ouro que fazem cada queda virar voo."},
    {"body_buccaneer_coat",   RARE,      7200,  9,  7,  68,  5,  0x14a08c, "Casaco Lobo do Mar",
     "Vem com um papagaio que canta os erros do inimigo."},
    {"body_shaman_furs",      EPIC,      21800, 11, 11, 111, 8,  0x2fe6e0, "Pele do Cervo Ancestral",
     "O espírito da floresta vigia do ombro com um olho aceso."},
    {"body_viking_furs",      RARE,      7450,  8,  8,  76,  6,  0xffe2b4, "Peles do Lobo Branco",
     "Quente como uma fogueira e farta como um banquete."},
    {"body_astronaut_suit",   EPIC,      23300, 11, 11, 115, 8,  0xff8a22, "Traje Órbita Zero",
     "Pressurizado, testado e pronto para crateras de qualquer planeta."},
    {"body_steampunk_trench", EPIC,      22200, 11, 11, 112, 8,  0xb84474, "Sobretudo do Inventor",
     "Uma engrenagem no ombro e duas ideias perigosas em frascos."},
    {"body_shinobi_garb",     RARE,      6900,  7,  7,  61,  6,  0xf5352f, "Traje Vento Escarlate",
     "Quando o cachecol aparece, o golpe já passou."},
    {"body_celestial_tunic",  LEGENDARY, 515,   16, 16, 135, 11, 0xb490ff, "Túnica Eclipse Celeste",
     "O sol e a lua dividem a mesma nuvem sobre os seus ombros."},
    {"body_void_armor",       LEGENDARY, 585,   19, 17, 154, 11, 0xe02cf0, "Armadura Buraco Negro",
     "Engole a luz, o medo e a esperança do outro time."},
    {"body_pharaoh_regalia",  LEGENDARY, 535,   16, 16, 153, 11, 0x18b4c8, "Regalia do Faraó Eterno",
     "Ouro, turquesa e um chacal sagrado que guarda as suas costas."},
    {"body_spartan_cuirass",  EPIC,      23650, 10, 14, 108, 8,  0xf88a34, "Couraça Último Bastião",
     "Bronze batido e capa rubra para quem não dá um passo atrás."},
    {"body_martial_gi",       EPIC,      21450, 13, 10, 102, 8,  0xf4f0ff, "Kimono Tigre Branco",
     "O guizo toca uma vez; ninguém ouve a segunda."},
    {"body_glacier_plate",    LEGENDARY, 560,   16, 18, 149, 11, 0x8ce4ff, "Armadura Coração de Gelo",
     "Cristais eternos que esfriam até o canhão mais quente."},
    {"body_phoenix_armor",    LEGENDARY, 575,   17, 17, 160, 11, 0xff5a1c, "Armadura Fênix Renascida",
     "Plumas em chamas que voltam mais fortes a cada derrota."},
    {"body_commando_vest",    RARE,      6650,  8,  6,  62,  5,  0x6cb832, "Colete Comando Jaguar",
     "Rádio, munição e camuflagem para sumir à vista de todos."},
    {"body_crimson_mecha",    LEGENDARY, 540,   16, 16, 146, 9,  0xf53d47, "Armadura Mecha Titã",
     "Chassi cibernético pesado com reator peitoral vermelho."},
    {"body_galaxy_armor",     LEGENDARY, 595,   19, 17, 156, 11, 0x8a3cf0, "Armadura Rei dos Planetas",
     "Um mundo com anel em um ombro e a lua dele no outro."},

    {"face_none",             STANDARD,  0,     0,  0,  0,   0,  0x8c9eb8, "Sem Acessório",
     "Rosto livre sem acessórios ópticos."},
    {"face_sunglasses",       RARE,      5050,  5,  5,  45,  5,  0xf0407a, "Óculos Pôr do Sol",
     "Lentes escuras com um pôr do sol dentro: ninguém vê para onde você mira."},
    {"face_optrix",           EPIC,      16500, 10, 9,  88,  7,  0x38f285, "Visor Optrix",
     "Monóculo holográfico verde que analisa o vento e a distância."},
    {"face_eyepatch",         RARE,      4950,  5,  5,  45,  4,  0x40d9f2, "Goggles Vapor",
     "Óculos de aviação em bronze com lentes ciano luminosas."},
    {"face_ninja_mask",       RARE,      5950,  6,  6,  51,  6,  0x5c60dc, "Véu do Passo Mudo",
     "Pano índigo que abafa até a risada depois do tiro certeiro."},
    {"face_dragon_visor",     EPIC,      19800, 12, 9,  96,  7,  0x1fc090, "Focinho de Dragão",
     "Escamas, chifre e fogo no nariz: espie o rival de dentro da fera."},
    {"face_crimson_laser",    EPIC,      19500, 12, 9,  95,  7,  0xff2a4c, "Laser Carmesim",
     "Três rubis giratórios e um feixe que chega antes de você."},
    {"face_dark_aviator",     RARE,      5300,  5,  5,  45,  5,  0x4c8cf4, "Óculos do Ás de Folga",
     "Lentes espelhadas, espiga no canto da boca e nenhuma pressa."},
    {"face_brass_goggles",    RARE,      5700,  7,  5,  53,  4,  0xe89a2a, "Olho de Relojoeiro",
     "Lentes tão fortes que contam os parafusos do outro lado do mapa."},
    {"face_skull_patch",      RARE,      5450,  7,  5,  50,  4,  0x7a5cd8, "Tapa-Olho Caveira",
     "Dizem que a caveira pisca quando há tesouro por perto."},
    {"face_gold_monocle",     EPIC,      17600, 9,  12, 89,  7,  0xffc933, "Monóculo do Barão",
     "Ouro, safiras e um relógio de bolso que nunca se atrasa para o ataque."},
    {"face_oni_fangs",        LEGENDARY, 460,   16, 14, 130, 9,  0xf0303c, "Presas do Oni Flamejante",
     "Laca vermelha, presas enormes e uma barba de fogo que nunca se apaga."},
    {"face_kitsune_mask",     LEGENDARY, 430,   14, 14, 124, 9,  0xfa6b52, "Máscara Raposa Kitsune",
     "Máscara espiritual branca e escarlate dos santuários orientais."},
    {"face_royal_masquerade", EPIC,      18400, 10, 10, 100, 7,  0xb45cff, "Baile de Máscaras Real",
     "Veludo, ouro e três plumas: até a batalha vira festa."},
    {"face_pixel_shades",     EPIC,      16800, 10, 10, 80,  7,  0xff3ca0, "Óculos Pixelados",
     "Montados bloco a bloco; os últimos ainda estão chegando."},
    {"face_night_vision",     EPIC,      17900, 12, 8,  90,  7,  0xb4f83c, "Olhos da Madrugada",
     "Dois tubos potentes que pintam a noite mais escura de verde."},
    {"face_selvane_star",     LEGENDARY, 445,   14, 14, 124, 10, 0x3cf0b8, "Estrelas de Selvane",
     "Cristais caídos do céu de Selvane, lapidados em forma de estrela."},
    {"face_knight_visor",     RARE,      6050,  5,  7,  56,  5,  0xa2b4e8, "Viseira Bico de Aço",
     "Aço polido em ponta, para quem entra na briga de cara."},
    {"face_pharaoh_beard",    EPIC,      17050, 9,  10, 84,  6,  0x3dc7f5, "Barba Real de Faraó",
     "Barba cerimonial trançada em ouro e turquesa sagrada."},
    {"face_elder_beard",      RARE,      5800,  6,  6,  60,  5,  0xf4f0ff, "Barba do Velho Sábio",
     "Cada fio branco guarda o segredo de uma batalha vencida."},
    {"face_arcane_mask",      LEGENDARY, 470,   16, 14, 132, 10, 0x8a4cff, "Máscara do Eclipse Arcano",
     "Sol e lua disputam este rosto; quando a lua vence, os olhos se acendem."},
    {"face_bionic_eye",       EPIC,      19000, 12, 9,  94,  7,  0xff9a2c, "Olho Biônico",
     "Nunca pisca, nunca erra a conta e só pede uma gota de óleo."},
    {"face_tribal_paint",     RARE,      5550,  7,  5,  51,  4,  0xe01e3c, "Pintura de Guerra",
     "Vermelho e turquesa no rosto avisam que hoje é para valer."},
    {"face_rose_retro",       RARE,      5200,  5,  5,  54,  4,  0xff4c9c, "Óculos Rosa Retrô",
     "Lentes rosadas e uma flor na haste: o mundo fica bem mais gentil."},
    {"face_rainbow_ski",      EPIC,      17300, 10, 10, 83,  8,  0xffd02a, "Viseira Arco-Íris da Neve",
     "Óculos de esqui que espelham todas as cores da descida."},
    {"face_plague_beak",      EPIC,      18700, 10, 10, 101, 7,  0x8e74e0, "Bico do Doutor Corvo",
     "Couro costurado, ponta de latão e ervas que espantam a má sorte."},
    {"face_samurai_menpo",    EPIC,      19250, 9,  12, 95,  7,  0xd83a5c, "Menpo do Bigode Branco",
     "Laca escura, dentes de ouro e um bigode que impõe respeito."},
    {"face_toxic_respirator", EPIC,      18150, 9,  12, 91,  7,  0x8cdc1c, "Respirador Tóxico",
     "Dois filtros, uma mangueira e nenhum medo de fumaça verde."},
    {"face_cosmic_visor",     LEGENDARY, 485,   15, 15, 129, 11, 0xd83cd8, "Visor Planeta Anelado",
     "Um planeta inteiro diante dos olhos, com anel, luas e estrelas."},

    {"back_none",             STANDARD,  0,     0,  0,  0,   0,  0x8c9eb8, "Sem Costas",
     "Sem equipamento dorsal acoplado."},
    {"back_angel_wings",      LEGENDARY, 610,   18, 18, 165, 12, 0xbfe2ff, "Asas do Anjo da Guarda",
     "Penas alvas que já levaram mil almas para casa."},
    {"back_demon_wings",      LEGENDARY, 555,   16, 16, 156, 11, 0x2fd0cc, "Manto Espectral",
     "Um fantasma ciumento que abraça você e assusta todos os outros."},
    {"back_jetpack",          EPIC,      23000, 12, 12, 100, 9,  0xf5352f, "Foguetes Gêmeos",
     "Dois foguetes, um botão vermelho e nenhum manual."},
    {"back_cape",             LEGENDARY, 550,   17, 17, 141, 12, 0xf5203c, "Asas Rubi Real",
     "Plumas lapidadas em rubi, presas a um arco de ouro digno de um trono."},
    {"back_seraph_wings",     LEGENDARY, 635,   19, 19, 158, 12, 0xffd860, "Seis Asas do Serafim",
     "Seis asas de pontas douradas que brilham mais a cada vitória."},
    {"back_archangel_bronze", LEGENDARY, 585,   19, 17, 154, 11, 0xffa23c, "Lâminas do Arcanjo",
     "Cada pena é uma espada de bronze, e todas já vêm afiadas."},
    {"back_bat_abyss",        LEGENDARY, 575,   17, 17, 146, 12, 0x9a30e8, "Asas do Abismo",
     "Você olha para o alvo; elas olham para todos os outros."},
    {"back_phoenix_fire",     LEGENDARY, 620,   19, 18, 161, 12, 0xff5a1a, "Asas da Fênix Eterna",
     "Um fogo que renasce a cada batalha, com cauda de pavão em brasa."},
    {"back_dragon_wyvern",    LEGENDARY, 615,   17, 19, 160, 12, 0x2cc07a, "Asas do Dragão Serpe",
     "Asas de couro, garras de marfim e uma cauda que responde por você."},
    {"back_emerald_fairy",    EPIC,      26400, 13, 13, 118, 9,  0x38f5a3, "Asas Fada Esmeralda",
     "Asas bioluminescentes verdes que amplificam a agilidade."},
    {"back_plasma_wings",     LEGENDARY, 605,   18, 18, 152, 12, 0xf03cf0, "Asas de Plasma Puro",
     "Sete lâminas de luz que flutuam em volta de um reator."},
    {"back_clockwork_wings",  EPIC,      25400, 13, 13, 108, 9,  0xffb020, "Asas de Corda do Inventor",
     "Pás de lona e latão: é só dar corda e sair voando."},
    {"back_emperor_mantle",   EPIC,      24950, 12, 12, 122, 8,  0xe02444, "Manto do Imperador",
     "Veludo vermelho e arminho branco para quem já nasceu vencendo."},
    {"back_twin_katanas",     EPIC,      24450, 14, 11, 111, 8,  0xe0243c, "Katanas Irmãs",
     "Uma vermelha, uma azul, e nenhuma das duas sabe perder."},
    {"back_paladin_aegis",    EPIC,      25900, 11, 15, 115, 8,  0x2f7cf4, "Égide do Paladino",
     "O escudo alado que guarda as costas de quem nunca recua."},
    {"back_samurai_banner",   RARE,      8250,  9,  9,  78,  6,  0xdbd1ad, "Estandarte de Guerra Sashimono",
     "Flâmula tradicional de bambu que inspira toda a equipe."},
    {"back_jolly_roger",      RARE,      7700,  9,  7,  73,  6,  0x6a54d0, "Bandeira do Caolho",
     "Quem a vê no horizonte já vai entregando o tesouro."},
    {"back_raijin_drums",     LEGENDARY, 580,   19, 17, 153, 11, 0xffe23a, "Tambores do Trovão",
     "Sete tambores rufam a tempestade antes de cada disparo."},
    {"back_void_grimoire",    LEGENDARY, 570,   18, 16, 151, 11, 0xb040f0, "Grimório do Vazio",
     "Ele lê você de volta e vira as páginas com os próprios tentáculos."},
    {"back_hunter_quiver",    RARE,      7150,  9,  7,  67,  5,  0x2fae5a, "Aljava do Caçador",
     "Três flechas, três cores e nenhuma desculpa para errar."},
    {"back_astro_pack",       EPIC,      22500, 10, 13, 105, 8,  0xff8a22, "Mochila Lunar",
     "Oxigênio de sobra e sinal até do outro lado da Lua."},
    {"back_alchemist_vat",    EPIC,      23450, 11, 11, 116, 8,  0xf5309c, "Frasco do Alquimista",
     "Borbulha, fumega e tem um leve cheiro de vitória."},
    {"back_crystal_wings",    LEGENDARY, 590,   17, 19, 155, 11, 0x4fc0ff, "Asas de Cristal Eterno",
     "Cristais colhidos no coração de uma geleira que canta."},
    {"back_giant_shuriken",   EPIC,      23950, 14, 10, 109, 8,  0xdfe6ff, "Shuriken Gigante",
     "Grande demais para lançar, perfeita para impor respeito."},
    {"back_solar_halo",       LEGENDARY, 600,   18, 18, 165, 11, 0xffb81a, "Halo do Sol Dourado",
     "Um anel de sol que faz toda batalha parecer meio-dia."},
    {"back_treasure_chest",   EPIC,      22000, 11, 11, 111, 8,  0xffc21a, "Baú Transbordante",
     "Ouro, rubis e pérolas à vista: que tentem pegar!"},
    {"back_bone_wings",       LEGENDARY, 560,   16, 18, 149, 11, 0xfff0d2, "Asas de Osso Ancestral",
     "Os ossos de um gigante extinto que ainda sabem voar."},
    {"back_prism_wings",      LEGENDARY, 630,   19, 19, 157, 12, 0xff9a1a, "Asas do Prisma Sagrado",
     "Um diamante reparte a luz e veste você com todas as cores."},
    {"back_nebula_wings",     LEGENDARY, 640,   19, 19, 165, 12, 0x9e61ff, "Asas Galáxia Infinita",
     "Asas supremas tecidas com nebulosas e estrelas do universo."},
};
// clang-format on

constexpr int hundredths(int number, int of) {
  // Takes a percentage in whole numbers, rounding halves up: adding 50 before the division does
  // it. 16 percent of 29 is 4.64, computed as (464 + 50) / 100 = 5, while 16 percent of 28 is 4.48
  // and gives 498 / 100 = 4. This holds for amounts from zero up, as a negative one would be cut
  // towards zero instead.
  return (number * of + 50) / 100;
}

// Tells whether an id earns the extra popularity that stats() gives to EPIC and LEGENDARY items.
// It looks at the id and not at the title: "back_solar_halo" is called Halo do Sol Dourado, yet
// has none of the words and gets nothing extra.
constexpr bool prestigious(std::string_view id) {
  // Adding a word here changes every EPIC or LEGENDARY item whose id happens to contain it, so
  // look through the table first.
  constexpr std::string_view WORDS[] = {
      "crown", "gold", "valkyrie", "seraph", "celestial", "angel", "prism", "nebula", "pharaoh", "cosmic"};
  // A word counts wherever it stands, even inside a longer one: "head_super_golden" matches by
  // "gold" and "back_archangel_bronze" by "angel". The answer is yes or no, so
  // "head_valkyrie_gold", with two of the words, gains no more than an id with one.
  return std::ranges::any_of(WORDS, [&](auto word) { return id.find(word) != id.npos; });
}

// Copies the four typed bonuses and derives the other three by rarity. Digging grows with attack
// plus defense, popularity with attack plus delay, and item delay follows the delay alone. A rarer
// item starts from a higher base but gains a smaller share of its numbers, and each result is
// clamped to a range of its rarity. The clamps also hold for rows added later, so an extreme
// attack or defense can't carry a RARE item beyond 7 for digging.
constexpr LoadoutStats stats(const Row& row) {
  const int attack = row.attack_pct, defense = row.defense_pct, delay = row.delay_bonus;
  // The bool becomes 0 or 1, so that the formulas below can add it or double it without a branch
  // of their own.
  const int prestige = prestigious(row.id);
  // Only the four typed values go in here, by position, so their order must agree with that of the
  // members of LoadoutStats. The remaining three are assigned in the switch.
  LoadoutStats all = {attack, defense, row.hp_bonus, delay};
  // There is no default branch, so a rarity added to the enumeration would pass through with just
  // the four typed values until it gets a case here.
  switch (row.rarity) {
    // The starting items have zeros in all their columns and must stay without bonuses. The
    // formulas wouldn't leave them so, since even the lowest clamp of the RARE case would give 4,
    // 4 and 3.
    case STANDARD:
      break;
    case RARE:
      // For "head_viking" attack and defense are 5 + 7 = 12, of which 22 percent is 2.64, rounded
      // to 3, so digging becomes 3 + 3 = 6.
      all.dig_pct = std::clamp(3 + hundredths(22, attack + defense), 4, 7);
      // For "head_viking" attack and delay are 5 + 5 = 10, of which 26 percent is 2.6, rounded to
      // 3, and the result is 6. Prestige has no part in this case: a RARE item gains nothing by a
      // word in its id.
      all.popularity_pct = std::clamp(3 + hundredths(26, attack + delay), 4, 8);
      // One less than the item's delay bonus: a delay of 4 gives 3, and 6 gives 5, which are just
      // the limits of the range.
      all.item_delay_pct = std::clamp(delay - 1, 3, 5);
      break;
    case EPIC:
      // "head_pirate_hat" has 10 + 10 = 20, of which 20 percent is 4, so digging becomes 10. The
      // sum has to reach 23 before the share rounds up to 5 and the result to 11.
      all.dig_pct = std::clamp(6 + hundredths(20, attack + defense), 8, 12);
      // Prestige adds one point before the clamp. "face_gold_monocle" has 9 + 7 = 16, of which 24
      // percent is 3.84, rounded to 4, so it gets 7 + 4 + 1 = 12, where another id with the same
      // numbers would get 11.
      all.popularity_pct = std::clamp(7 + hundredths(24, attack + delay) + prestige, 9, 14);
      // The lower limit matters here: "face_pharaoh_beard" has a delay of 6, which would give 5
      // and is raised to 6. "back_emerald_fairy", with 9, reaches the upper limit of 8.
      all.item_delay_pct = std::clamp(delay - 1, 6, 8);
      break;
    case LEGENDARY:
      // "head_crown" has 15 + 14 = 29, of which 16 percent rounds to 5, so digging becomes 16. One
      // point less in either column would round to 4 and give 15, as it does for
      // "face_kitsune_mask" with 14 + 14.
      all.dig_pct = std::clamp(11 + hundredths(16, attack + defense), 13, 18);
      // Prestige counts double here, and the upper limit can swallow part of it. "head_crown" has
      // 15 + 10 = 25, of which 18 percent is 4.5, rounded to 5, and 14 + 5 + 2 = 21 is cut to 20.
      // "head_halo", without any of the words, has 15 + 11 = 26 and ends at 19.
      all.popularity_pct = std::clamp(14 + hundredths(18, attack + delay) + 2 * prestige, 15, 20);
      // The delay is taken whole, without the one point that the other rarities lose: "head_crown"
      // keeps its 10, and "head_cosmic_crown" reaches the limit with 12.
      all.item_delay_pct = std::clamp(delay, 9, 12);
  }
  return all;
}

// Derives the slot from the beginning of the id, so the table needs no column for it and the two
// can't disagree.
constexpr AvatarSlot slot(std::string_view id) {
  using enum AvatarSlot;
  // BACK is what remains when none of the three prefixes fits, not a prefix that is tested. A new
  // kind of item therefore needs a branch of its own here, or its rows would be counted among the
  // backs.
  return id.starts_with("head") ? HEAD : id.starts_with("body") ? BODY : id.starts_with("face") ? FACE : BACK;
}
}  // namespace

// The lambda is called on the spot, and since the result is constexpr, the whole conversion is
// done by the compiler. The declared size comes from AVATAR_ITEM_IDS but the returned array's from
// ROWS, so a row without a name, or a name without a row, is already a type mismatch that doesn't
// compile.
constexpr std::array<AvatarItem, std::size(AVATAR_ITEM_IDS)> SHOP_CATALOG = [] {
  std::array<AvatarItem, std::size(ROWS)> items;
  // Writes one item for each row at the same index, so the array is completely filled before it is
  // returned, and the order of ROWS becomes that of the catalogue.
  std::ranges::transform(ROWS, items.begin(), [](const Row& row) {
    // Filled by position, so a new member in the middle of AvatarItem needs its value at the same
    // place here. The texts are passed on as pointers to the literals in ROWS.
    return AvatarItem{
        row.id, slot(row.id), row.rarity, row.price, stats(row), row.accent, row.name, row.desc};
  });
  return items;
}();
// The sizes agree by now, so this is about the order. An Id holds just a row number: if two rows
// were swapped against their names, looking up one item would give the other's price and bonuses.
static_assert(in_order(AVATAR_ITEM_IDS, SHOP_CATALOG), "AVATAR_ITEM_IDS must name these rows, in this order");
// Compares neighbours by the slot alone, in the order of AvatarSlot's values, and equal slots may
// follow each other. Within a slot the items may thus stand in any order, as long as
// AVATAR_ITEM_IDS has the same one. A new head belongs among the heads in both lists: put at the
// end, after the backs, it would stop the build here.
static_assert(
    std::ranges::is_sorted(SHOP_CATALOG, {}, &AvatarItem::slot),
    "the shop's pages need the items of one slot together: head, body, face, back");
