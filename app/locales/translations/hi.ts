import type { Translation } from '../types';

export default {
  login: { invalid_password: 'पासवर्ड गलत है, फिर से कोशिश करें।' },
  template_confirmation: { ok: 'ठीक है', cancel: 'रद्द करें' },
} as const satisfies Translation;
