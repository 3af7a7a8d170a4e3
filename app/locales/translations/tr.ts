import type { Translation } from '../types';

export default {
  login: { invalid_password: 'Şifre yanlış, tekrar deneyin.' },
  template_confirmation: { ok: 'Tamam', cancel: 'İptal' },
} as const satisfies Translation;
