#pragma once

#include "shop/rules/iap_billing_service.h"
#include "social/services.h"

// What screens are given that sell something.
struct ShopServices : OnlineServices {
  IAPBillingService& billing;
};
