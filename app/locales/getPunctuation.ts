import { locale } from './i18n';
import { type LanguageCode, toLanguageCode } from './languages';

type Punctuation = {
  fullStop: string;
  /** Between the things of a list. */
  comma: string;
  /** Between sentences, and between the pieces of one. */
  space: string;
};

const LATIN: Punctuation = { fullStop: '.', comma: ', ', space: ' ' };
const IDEOGRAPHIC: Punctuation = { fullStop: '。', comma: '、', space: '' };
const OTHERS: Partial<Record<LanguageCode, Punctuation>> = {
  hi: { ...LATIN, fullStop: '।' },
  ja: IDEOGRAPHIC,
  zh: IDEOGRAPHIC,
};

/** The marks of the current language, for a sentence that is put together from pieces. */
export function getPunctuation(): Punctuation {
  return OTHERS[toLanguageCode(locale) ?? 'en'] ?? LATIN;
}
