import { locale } from './i18n';
import { type LanguageCode, toLanguageCode } from './languages';

type Punctuation = {
  fullStop: string;
  /** The separator of a list's items. */
  comma: string;
  /** The separator of sentences and of a sentence's parts. */
  space: string;
};

const LATIN: Punctuation = { fullStop: '.', comma: ', ', space: ' ' };
const IDEOGRAPHIC: Punctuation = { fullStop: '。', comma: '、', space: '' };
const OTHERS: Partial<Record<LanguageCode, Punctuation>> = {
  hi: { ...LATIN, fullStop: '।' },
  ja: IDEOGRAPHIC,
  zh: IDEOGRAPHIC,
};

/** The current language's punctuation, for sentences that are built from parts. */
export function getPunctuation(): Punctuation {
  return OTHERS[toLanguageCode(locale) ?? 'en'] ?? LATIN;
}
