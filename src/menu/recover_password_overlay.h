/*
 * Draws a RecoveryForm kept elsewhere, so typed text and running requests survive the window.
 */
#pragma once

#include "kit/modals.h"
#include "menu/recovery_form.h"

class RecoverPasswordOverlay : public Modal {
 public:
  explicit RecoverPasswordOverlay(RecoveryForm& form) : _form(form) {}  // which outlives it

 private:
  Part picture() override;

  RecoveryForm& _form;
};
