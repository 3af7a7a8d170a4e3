import type { Translation } from '../types';

export default {
  login: { invalid_password: 'Неверный пароль, попробуйте ещё раз.' },
  template_confirmation: { ok: 'ОК', cancel: 'Отмена' },
} as const satisfies Translation;
