import type { Translation } from '../types';

export default {
  login: { invalid_password: 'Falsches Passwort, versuche es noch einmal.' },
  template_confirmation: { ok: 'OK', cancel: 'Abbrechen' },
} as const satisfies Translation;
