import type { Translation } from '../types';

export default {
  login: { invalid_password: 'Maling password, subukan muli.' },
  template_confirmation: { ok: 'OK', cancel: 'Kanselahin' },
} as const satisfies Translation;
