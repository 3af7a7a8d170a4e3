import type { Translation } from '../types';

export default {
  login: { invalid_password: 'Senha incorreta, tente novamente.' },
  template_confirmation: { ok: 'OK', cancel: 'Cancelar' },
} as const satisfies Translation;
