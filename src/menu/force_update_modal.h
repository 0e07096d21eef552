#pragma once

#include "kit/modals.h"
#include "social/services.h"

// The server lets this version in no more. The only way on leads to the store, and back.
class ForceUpdateModal : public Modal {
 public:
  ForceUpdateModal(const OnlineServices&, VersionPolicy);

 private:
  Part picture() override;

  const OnlineServices _services;
  const VersionPolicy _policy;
};

// "v1.0.52 " is "1.0.52".
std::string normalize_version_label(const std::string& version);

// Where this phone gets the game. The server may name the page: on iOS it must lie in the App Store, and
// elsewhere it must not.
std::string select_store_url(
    const std::string& named, const std::string& system_name, const std::string& package_name);
