import type { Translation } from '../types';

export default {
  login: { invalid_password: 'Λάθος κωδικός πρόσβασης, δοκιμάστε ξανά.' },
  template_confirmation: { ok: 'ΟΚ', cancel: 'Άκυρο' },
} as const satisfies Translation;
