import type { ControlWords } from '@nembra/design-system';
import { strings } from '~/locales/i18n';

/** The labels of the components' built-in controls, in the user's language. */
export const getControlWords = (): ControlWords => ({
  back: strings('controls.back'),
  close: strings('controls.close'),
  clear: strings('controls.clear'),
  cancel: strings('controls.cancel'),
  menu: strings('controls.menu'),
  copied: strings('controls.copied'),
  copyFailed: strings('controls.copy_failed'),
});
