// Whatever fingers and keys do from the program's start on, while a server answers late, wrongly or never.
#include <gtest/gtest.h>

#include "app/orvalis.h"
#include "engine/net/scripted_net.h"
#include "engine/rehearsal.h"

namespace {

// In scripted seconds; with a step of 0.1 s this makes about 900 deeds.
constexpr Seconds LENGTH = 90;
const std::string SERVER = "https://conta.example/api/v1";
constexpr const char* KEYS[] = {"AVANÇAR",
                                "CRIAR NOVA CONTA",
                                "Declaro ter",
                                "CADASTRAR E ENTRAR",
                                "VOLTAR AO LOGIN",
                                "ENTRAR NO JOGO",
                                "RECUPERAR SENHA",
                                "SALVAR NOVA SENHA",
                                "PEDIR CÓDIGO",
                                "SAIR DA CONTA",
                                "OPÇÕES",
                                "TROCAR DE CONTA",
                                "EXCLUIR MINHA CONTA",
                                "1. Estou ciente",
                                "EXCLUIR PERMANENTEMENTE",
                                "Termos de Uso",
                                "FECHAR",
                                "Silenciar",
                                "Ouvir Música",
                                "BLOQUEAR MINHA CONTA",
                                "APENAS SAIR",
                                "VOLTAR AO MENU"};
constexpr const char* FIELDS[] = {
    "piloto@email",
    "PilotoOrvalis",
    "Senha",
    "Confirmar",
    "••••",
    "3. Digite",
    "2. Digite",
    "E-mail ou Apelido"};
// Besides plain input there are backspaces that may meet an empty field, a line break, and an
// emoji joined from several code points with braces after it.
constexpr const char* WORDS[] = {
    "ana@email.example", "segredo", "EXCLUIR", "x", "\b\b\b", "\n", "👩‍🚀{}"};

// Counts the pieces of music that are heard.
struct Loudspeaker : Sounds {
  std::set<int> music;
  int last = 0;
  // The id is raised before it is returned, so named sounds get voices from 1 on, and the 0 that
  // clips get is never in the set.
  Voice play(const std::string&, Volume) override { return music.insert(++last), Voice(last); }
  Voice play(std::shared_ptr<const Clip>, Volume) override { return Voice(0); }
  void change(Voice, Volume) override {}
  void stop(Voice voice) override { music.erase(int(voice)); }
  void mute(bool) override {}
  bool playing(Voice voice) const override { return music.contains(int(voice)); }
  Seconds length(Voice) const override { return 1; }
};

TEST(RandomFingers, find_no_way_to_break_the_start) {
  // Without shuffling this seed is 0, so a plain run repeats the same deeds; a failure prints the
  // number that brings back a shuffled one.
  const auto seed =
      uint64_t(testing::UnitTest::GetInstance()->random_seed());  // --gtest_shuffle brings others
  Random random{seed + 1};
  // Declared before the rehearsal, whose stage holds the game to the end, so the sounds still
  // exist when the game is destroyed.
  Loudspeaker sounds;
  Rehearsal rehearsal;
  const App real = rehearsal.app();
  const App app = {real.stage, real.random, real.player_files, real.resources, sounds, real.net, real.device};
  Stage& stage = app.stage;
  ScriptedNet& net = static_cast<ScriptedNet&>(app.net);
  static_cast<ScriptedDevice&>(app.device).settings = {{"ORVALIS_API_URL", SERVER}};
  const auto one_of = [&](const auto& all) { return all[size_t(random.pick(int(std::size(all))))]; };

  const auto game = std::make_shared<Own<Orvalis>>(app);
  (*game)->begin();
  stage.shows([game] { return Part(*game); });
  for (Seconds time = 0; time < LENGTH; time += 0.1) {
    constexpr int STATUSES[] = {200, 200, 200, 401, 403, 500};
    constexpr Seconds DELAYS[] = {0, 0.3, 2, 60};
    // The body is a good login even under 401 or 500, so the status has to decide. A delay of 60 s
    // can bring the answer long after the player has moved on.
    net.answer(
        SERVER + "/auth",
        {Reply::ARRIVED, one_of(STATUSES), R"({"auth_token": "t", "player_id": "7", "display_name": "Ana"})"},
        one_of(DELAYS));
    // Of twelve deeds five tap a button, three type, two drag and one presses a key. The last one
    // ends the session from another device, but only once in 20 times, so about four times in a
    // run.
    const int deed = random.pick(12);
    if (deed < 5) {
      if (const char* text = one_of(KEYS); stage.sees(text)) stage.press(text), stage.release();
    } else if (deed < 8) {
      if (const char* text = one_of(FIELDS); stage.sees(text)) stage.press(text), stage.release();
      // Types even if the field isn't on the screen, so words also arrive where nobody expects
      // them.
      stage.type(one_of(WORDS));
    } else if (deed < 10) {
      stage.press({random.pick(1280), random.pick(720)}), stage.drag({random.pick(99) - 50, 9}),
          stage.release();
    } else if (deed == 10) {
      const Key key = Key(random.pick(NO_KEY));
      stage.press(key), stage.release(key);
    } else if (random.pick(20) == 0) {
      (*game)->services().account.session_kicked_other_device(
          Record().set("security_lock_token", "k").set("kicking_device_id", "other"));
    }
    rehearsal.play(0.1);
    // Taps can lead into a battle; going straight back to the menu keeps the rest of the run on
    // the screens that KEYS and FIELDS belong to.
    if ((*game)->battle()) (*game)->services().screens.change_scene_smooth(Scene::MAIN_MENU, 0);
    // Checked after every step, so a screen that starts its music without stopping the one before
    // fails at the deed that caused it.
    ASSERT_LE(sounds.music.size(), 1) << "seed " << seed;
  }
  EXPECT_EQ(stage.speed, 1) << "seed " << seed;
}

}  // namespace
