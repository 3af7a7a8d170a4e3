import type { Translation } from '../types';

export default {
  login: { invalid_password: '密码不正确，请重试。' },
  template_confirmation: { ok: '好', cancel: '取消' },
} as const satisfies Translation;
