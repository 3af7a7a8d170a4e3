import type { Translation } from '../types';

export default {
  login: { invalid_password: 'Mật khẩu không đúng, hãy thử lại.' },
  template_confirmation: { ok: 'OK', cancel: 'Hủy' },
} as const satisfies Translation;
