import type { Translation } from '../types';

export default {
  login: { invalid_password: 'パスワードが正しくありません。もう一度お試しください。' },
  template_confirmation: { ok: 'OK', cancel: 'キャンセル' },
} as const satisfies Translation;
