import type { Translation } from '../types';

export default {
  login: { invalid_password: 'Contraseña incorrecta, inténtelo de nuevo.' },
  template_confirmation: { ok: 'Aceptar', cancel: 'Cancelar' },
} as const satisfies Translation;
