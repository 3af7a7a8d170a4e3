import type { Translation } from '../types';

export default {
  login: { invalid_password: '비밀번호가 올바르지 않습니다. 다시 시도해 주세요.' },
  template_confirmation: { ok: '확인', cancel: '취소' },
} as const satisfies Translation;
