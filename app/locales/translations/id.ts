import type { Translation } from '../types';

export default {
  login: { invalid_password: 'Kata sandi salah, coba lagi.' },
  template_confirmation: { ok: 'Oke', cancel: 'Batal' },
} as const satisfies Translation;
