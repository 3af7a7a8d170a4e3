import type { Texts } from './types';

/** All languages except English. Each is loaded when it is first used. */
const TRANSLATIONS = {
  de: () => import('./translations/de'),
  el: () => import('./translations/el'),
  es: () => import('./translations/es'),
  fr: () => import('./translations/fr'),
  hi: () => import('./translations/hi'),
  id: () => import('./translations/id'),
  ja: () => import('./translations/ja'),
  ko: () => import('./translations/ko'),
  pt: () => import('./translations/pt'),
  ru: () => import('./translations/ru'),
  tl: () => import('./translations/tl'),
  tr: () => import('./translations/tr'),
  vi: () => import('./translations/vi'),
  zh: () => import('./translations/zh'),
};

export type LanguageCode = 'en' | keyof typeof TRANSLATIONS;

export const LANGUAGE_CODES = ['en', ...Object.keys(TRANSLATIONS)] as LanguageCode[];

// Android uses different codes for some languages.
const OTHER_CODES: Record<string, LanguageCode> = { fil: 'tl', in: 'id' };

/** The language of a tag, if the app supports it. */
export function toLanguageCode(tag: string): LanguageCode | undefined {
  const [code = ''] = tag.toLowerCase().split(/[-_]/);
  return LANGUAGE_CODES.find((language) => language === (OTHER_CODES[code] ?? code));
}

export const NO_TEXTS: Texts = {};

/** The texts of a language, which may be incomplete. */
export async function loadTranslation(code: LanguageCode): Promise<Texts> {
  return code === 'en' ? NO_TEXTS : ((await TRANSLATIONS[code]()).translation as Texts);
}
