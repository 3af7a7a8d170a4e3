import type { Translation } from '../types';

export default {
  login: { invalid_password: 'Mot de passe incorrect, réessayez.' },
  template_confirmation: { ok: 'OK', cancel: 'Annuler' },
} as const satisfies Translation;
