/*
 * Checks three decisions about texts and addresses: which store page opens for an update, who
 * counts as a store reviewer, and what the legal texts say under given settings. The first two
 * need nothing but strings, while the legal texts read their settings from a scripted device and a
 * disk in memory.
 */
#include <gtest/gtest.h>

#include "menu/account_names.h"
#include "menu/force_update_modal.h"
#include "menu/legal_text.h"

namespace {

TEST(ForceUpdate, leads_to_the_phones_own_store) {
  constexpr const char *APPLE = "https://apps.apple.com/br/app/id1", *OTHER = "https://loja.example/orvalis",
                       *PLAY = "https://play.google.com/store/apps/details?id=com.orvalis";
  // A named address is kept, without the blanks around it, if it is https and fits the system.
  // Apple's on Android, plain http or an empty one gives way to the Play page of the package.
  const struct {
    const char *named, *system, *opened;
  } CASES[] = {
      {APPLE, "iOS", APPLE},
      {APPLE, "Android", PLAY},
      {OTHER, "Android", OTHER},
      {" https://loja.example/orvalis ", "Linux", OTHER},
      {"http://loja.example/orvalis", "Android", PLAY},
      {"", "Android", PLAY}};
  for (const auto& it : CASES)
    EXPECT_EQ(select_store_url(it.named, it.system, "com.orvalis"), it.opened) << it.named << it.system;
  // On iOS every one of these gives way to an Apple address, and the system's name may be in small
  // letters.
  for (const char* named : {"", OTHER, PLAY})
    EXPECT_TRUE(select_store_url(named, "ios", "com.orvalis").starts_with("https://apps.apple.com/"));
}

TEST(StoreReviewer, is_known_by_nickname_or_email) {
  EXPECT_TRUE(is_store_reviewer(" Revisao_Apple ", ""));
  EXPECT_TRUE(is_store_reviewer("Ana", "Revisao.Google@orvalis.example"));
  EXPECT_FALSE(is_store_reviewer("revisao", "ana@orvalis.example"));
  EXPECT_FALSE(is_store_reviewer("", ""));
}

TEST(LegalText, names_whom_to_turn_to_and_what_leaves_the_phone) {
  ScriptedDevice device;
  device.settings = {
      {"ORVALIS_SUPPORT_EMAIL", "ajuda@orvalis.example"}, {"ORVALIS_TERMS_URL", "https://termos.example"}};
  const auto files = files_on(std::make_shared<MemoryDisk>());
  const NetworkSettings settings(device, *files, *files);
  // Joins the runs, so that a phrase is found even where its format changes midway.
  const auto written = [&](LegalText::Kind kind) {
    std::string all;
    for (const RichText::Run& run : legal_text(kind, LegalText::SIGN_IN, settings).text.runs) all += run.text;
    return all;
  };
  const std::string privacy = written(LegalText::PRIVACY), terms = written(LegalText::TERMS);
  EXPECT_NE(terms.find("ajuda@orvalis.example | Termos completos: https://termos.example"), terms.npos);
  EXPECT_NE(privacy.find("100% opcional"), privacy.npos);
  EXPECT_NE(privacy.find("o modelo e o idioma do aparelho"), privacy.npos);
  EXPECT_EQ(privacy.find("https://termos.example"), privacy.npos);
  EXPECT_EQ(legal_text(LegalText::TERMS, LegalText::OPTIONS, settings).page, "https://termos.example");
}

}  // namespace
