import { strings } from '~/locales/i18n';

/** What the buttons of the shared alerts say, in English. */
export const CommonSelectorsText = {
  OK_ALERT_BUTTON: strings('template_confirmation.ok'),
  CANCEL_BUTTON: strings('template_confirmation.cancel'),
  YES_ALERT_BUTTON: strings('drawer.lock_ok'),
};
