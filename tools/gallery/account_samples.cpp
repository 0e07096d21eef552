/*
 * Shows the windows for accounts, legal texts and options in states that normally need a server
 * and a player. A scripted player owns a whole game, whose network gives one fixed reply and whose
 * controls are tapped and filled in by a list of actions. Most samples go through one helper,
 * which builds that player, opens the wanted window on the game's services and returns a function
 * that shows both. Samples therefore differ mainly in their actions, in the status and text of the
 * reply, and in its delay.
 */
#include "app/orvalis.h"
#include "engine/net/scripted_net.h"
#include "gallery.h"
#include "menu/main_menu_screen.h"
#include "with_keyboard.h"

namespace {

constexpr const char* SERVER = "https://conta.example/api/v1";
// Text that is hard to show: very long, with braces that a formatter could take for a placeholder,
// and with a line break. In a raw string \n stays two characters, which JSON then reads as the
// break.
constexpr const char* ENDLESS =
    R"({"auth_token": "secret", "display_name": "Um nome que não acaba nunca mais, porque {quem} o\nescreveu achou",
        "email": "um.endereco.que.tambem.nao.acaba.de.jeito.nenhum.na.linha.em.que.ele.esta@servidor.example"})";

// The game with a server that gives one and the same reply, and a player who acts in it: "Senha" taps the
// control with this text, ">abc" types abc.
class ScriptedPlayer : public Living {
 public:
  ScriptedPlayer(
      App app, std::vector<std::string> actions, int status, const std::string& reply, Seconds delay)
      : Living(app.stage),
        _stage(app.stage),
        _net(app.stage),
        orvalis(App{
            app.stage, app.random, app.player_files, app.resources, app.sounds, _net, with_server(_device)}) {
    // The reply is in place before the first action, so that no tap can send a request ahead of
    // it.
    _net.answer(SERVER, {Reply::ARRIVED, status, reply}, delay);
    act(std::move(actions));
  }

 private:
  // Called while the arguments for orvalis are put together, so the address is in the settings
  // before the game is constructed and can read it.
  static Device& with_server(ScriptedDevice& device) {
    device.settings = {{"ORVALIS_API_URL", SERVER}};
    return device;
  }
  // The list is taken by value because the coroutine goes on after the constructor has returned; a
  // reference would then point at nothing.
  Task act(std::vector<std::string> actions) {
    for (const std::string& action : actions) {
      // The pause gives the stage time to show what the last action led to, such as a field that
      // has to be there for the next tap. Five actions are done after about half a second.
      co_await seconds(0.1, REAL);
      if (action.starts_with('>'))
        _stage.type(action.substr(1));
      else
        _stage.press(action), _stage.release();
    }
  }

  Stage& _stage;
  ScriptedDevice _device;
  ScriptedNet _net;

 public:
  // Declared after _device and _net, because it is built from both and must be destroyed before
  // them.
  const Own<Orvalis> orvalis;
};

template <class Shown, class... Values>
Sample::Opened opened(
    App app,
    std::vector<std::string> actions,
    int status,
    const std::string& reply,
    Seconds delay,
    Values... values) {
  // The player comes first, since the window is built from its services. Both are held by shared
  // pointers, so copies of the returned function show the same two objects and keep them alive.
  const auto player = std::make_shared<Own<ScriptedPlayer>>(app, std::move(actions), status, reply, delay);
  const auto window = std::make_shared<Own<Shown>>((*player)->orvalis->services(), values...);
  return [player, window] { return part({}, (*player)->orvalis, *window); };
}

// A field is tapped by the text it shows, then filled: the address first, then the password behind
// the dots.
const std::vector<std::string> SIGNS_IN = {
    "piloto@email", ">ana@email.example", "•••", ">errada", "ENTRAR NO"};
constexpr const char* REFUSAL =
    R"({"detail": "E-mail/Apelido ou Senha inválidos. Depois de mais três tentativas esta conta fica fechada por quinze minutos, e quem a abriu recebe um aviso com a hora, o lugar e o aparelho de quem tentou entrar."})";

const Sample LOGIN("sign_in", [](App app) { return opened<AuthOverlay>(app, {}, 200, "{}", 0, false); });
// The reply takes a minute, while the actions are through after half a second, so the window is
// seen waiting.
const Sample WAITING("sign_in_waiting", [](App app) {
  return opened<AuthOverlay>(app, SIGNS_IN, 200, "{}", 60, true);
});
// The same actions as above, but the refusal arrives without delay and with a very long message.
const Sample REFUSED("sign_in_refused", [](App app) {
  return opened<AuthOverlay>(app, SIGNS_IN, 401, REFUSAL, 0, false);
});
// Here the reply carries a flag and no message, so the window has to find its own words.
const Sample LOCKED("sign_in_locked", [](App app) {
  return opened<AuthOverlay>(app, SIGNS_IN, 403, R"({"account_security_locked": true})", 0, false);
});
const Sample NEW("new_account", [](App app) {
  return opened<AuthOverlay>(app, {"+ CRIAR", "CADASTRAR"}, 200, "{}", 0, false);
});
const Sample RECOVERY("recover_password", [](App app) {
  return opened<AuthOverlay>(app, {"RECUPERAR SENHA", "PEDIR CÓDIGO"}, 200, "{}", 0, false);
});
// Every field gets a long entry before the form is sent, and the server still refuses it. Thirteen
// actions put the last tap at about 1.3 seconds.
const Sample NEW_REFUSED(
    "new_account_refused",
    [](App app) {
      return opened<AuthOverlay>(
          app,
          {"+ CRIAR",
           "PilotoOrvalis",
           ">IMPERATRIZ_DO_CANHÃO_MWM",
           "Nome Completo (Opcional)",
           ">Maria Antônia Leopoldina dos Canhões e Bragança de Albuquerque Cavalcanti e Silva Sauro",
           "piloto@email",
           ">um.endereco.que.nao.acaba.de.jeito.nenhum.na.linha.em.que.ele.esta@servidor.example",
           "Senha",
           ">uma senha que também não acaba",
           "Confirmar",
           ">uma senha que também não acaba",
           "5. Declaro",
           "CADASTRAR"},
          409,
          REFUSAL,
          0,
          false);
    },
    2);
// Wraps the function from opened in another widget, so the form is seen together with the
// keyboard.
const Sample KEYBOARD("recover_password_typing", [](App app) {
  const auto shown = std::make_shared<Own<WithKeyboard>>(
      app.stage,
      opened<AuthOverlay>(app, {"RECUPERAR SENHA", "Confirmar Nova", ">abc"}, 200, "{}", 0, false));
  return [shown] { return Part(*shown); };
});

const Sample TERMS("legal_terms", [](App app) {
  return opened<LegalDocument>(app, {}, 200, "{}", 0, LegalText::TERMS, LegalText::SIGN_IN);
});
const Sample PRIVACY("legal_privacy", [](App app) {
  return opened<LegalDocument>(app, {}, 200, "{}", 0, LegalText::PRIVACY, LegalText::OPTIONS);
});

// The document has to be on the stage, with some time passed, before the press: that is aimed at a
// point, not at a text, and needs something laid out there. The drag marks a stretch of text and
// must be released before the copy key is pressed.
const Sample MARKED("legal_marked", [](App app) {
  const auto shown = opened<LegalDocument>(app, {}, 200, "{}", 0, LegalText::TERMS, LegalText::SIGN_IN);
  app.stage.shows(shown);
  app.stage.advance(0.5);
  app.stage.press({400, 220}, 0, MOUSE);
  app.stage.drag({300, 60}), app.stage.release();
  app.stage.press(KEY_COPY), app.stage.release(KEY_COPY);
  return shown;
});

const Sample OPTIONS("options", [](App app) { return opened<OptionsOverlay>(app, {}, 200, "{}", 0); });
// Built by hand instead of through opened, because the account has to be changed before the first
// frame and the window is reached by a tap in the game itself.
const Sample ENDLESS_NAMES("options_marshal", [](App app) {
  const auto player =
      std::make_shared<Own<ScriptedPlayer>>(app, std::vector<std::string>{"OPÇÕES"}, 200, ENDLESS, 0.0);
  Account& account = (*player)->orvalis->services().account;
  // What is typed here does not matter, since the server answers everything with ENDLESS. The
  // answer needs no handling here, hence the empty function.
  account.login_account({.identifier = "ana", .password = "123456"}).start([](const AccountAnswer&) {});
  (*player)->orvalis->services().game.apply_xp_delta_with_demotion(100'000'000);
  return [player] { return Part((*player)->orvalis); };
});
const Sample DELETION("delete_account", [](App app) {
  return opened<DeleteAccountModal>(app, {"EXCLUIR PERMANENTEMENTE"}, 200, "{}", 0);
});
const Sample TAKEOVER("taken_over", [](App app) { return opened<SecurityKickAlert>(app, {}, 200, "{}", 0); });
const Sample UPDATE("update_required", [](App app) {
  return opened<ForceUpdateModal>(app, {}, 200, "{}", 0, VersionPolicy{.required_version = "v1.2.0"});
});

}  // namespace
