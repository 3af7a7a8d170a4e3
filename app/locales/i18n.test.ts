import { afterEach, expect, it } from 'vitest';
import { getLocaleLanguageCode, setLocale, strings, type TextKey } from './i18n';

afterEach(() => setLocale('en'));

it('falls back to English, then to the key', () => {
  setLocale('tlh-QO');
  expect(getLocaleLanguageCode()).toBe('tlh');
  expect(strings('template_confirmation.ok')).toBe('OK');
  expect(strings('template_confirmation.missing' as TextKey)).toBe('template_confirmation.missing');
  // @ts-expect-error a key without a text is a mistake
  strings('template_confirmation.missing');
});
