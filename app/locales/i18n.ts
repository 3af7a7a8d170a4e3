import { getDecimalMark, getIntlNumberFormatter, setFigureLocale, withDecimalMark } from '@nembra/primitives';
import { getDeviceLocales } from '~/platform/device-locale';
import { AppLogger } from '~/util/logger';
import { KeyValueStorage, StorageKeyNames } from '~/util/storage';
import { en } from './en';
import { loadTranslation, NO_TEXTS, toLanguageCode } from './languages';
import type { English, Texts } from './types';

type KeyOf<Tree> = {
  [Name in keyof Tree & string]: Tree[Name] extends string ? Name : `${Name}.${KeyOf<Tree[Name]>}`;
}[keyof Tree & string];

/** A section and the path to a text in it, such as "login.invalid_password". */
export type TextKey = KeyOf<English>;

/** The texts of the current language; empty for English. */
let translation: Texts = NO_TEXTS;
const listeners = new Set<() => void>();

/** The current language tag, with or without a region. */
export let locale = 'en';

/** Increases each time the shown texts become outdated. */
export let textsRevision = 0;

/**
 * Sets the current locale. Resolves when its texts are loaded. Until then, and for missing translations, the English
 * texts are used.
 */
export async function setLocale(tag: string): Promise<void> {
  const code = toLanguageCode(tag) ?? 'en';
  if (code !== toLanguageCode(locale)) translation = NO_TEXTS;
  locale = tag;
  setFigureLocale(tag);
  announceTexts();
  try {
    const texts = await loadTranslation(code);
    // The user may have chosen another language meanwhile.
    if (locale !== tag || texts === translation) return;
    translation = texts;
    announceTexts();
  } catch (error) {
    AppLogger.error(error, `The texts of the language ${code} could not be loaded`);
  }
}

/** Sets the language that the user has chosen, and stores the choice. */
export async function chooseLocale(tag: string): Promise<void> {
  await KeyValueStorage.setItem(StorageKeyNames.LOCALE, tag);
  await setLocale(tag);
}

/** Sets the language that the user has chosen, else the first of the phone's languages that the app supports. */
export async function restoreLocale(): Promise<void> {
  const chosen = KeyValueStorage.getItemSync(StorageKeyNames.LOCALE);
  return setLocale(chosen ?? unifyFigures(getDeviceLocales().find(toLanguageCode) ?? 'en'));
}

/**
 * Changes a phone's language tag if numbers would look different on the same screen. The digits that a user types are
 * always Latin, even on a phone that is set to others. And some regions write money with another decimal mark than other
 * numbers: English in Germany has "€1,234.50" beside "1.234,5".
 */
function unifyFigures(phoneTag: string): string {
  if (phoneTag === 'en-US') return phoneTag;
  const tag = phoneTag.replace(/-nu-\w+/, '-nu-latn');
  const money = getIntlNumberFormatter(tag, { style: 'currency', currency: 'EUR' }).format(1.1);
  if (money.includes(`1${getDecimalMark(tag)}1`)) return tag;
  const language = toLanguageCode(tag) ?? 'en';
  return language === 'en' ? 'en-GB' : language;
}

export function getLocaleLanguageCode(): string {
  return locale.split('-')[0] as string;
}

/** Calls the listener when the shown texts are outdated. Returns a function that unsubscribes it. */
export function subscribeToTexts(listener: () => void): () => void {
  listeners.add(listener);
  return () => listeners.delete(listener);
}

/** The text of a key in the current language. The parameters replace its {{placeholders}}. */
export function strings(key: TextKey, params: Record<string, string | number> = {}): string {
  const text = findText(translation, key.split('.')) ?? findEnglishText(key) ?? key;
  return text.replace(/\{\{(\w+)\}\}/g, (placeholder, name) => isolate(write(params[name] ?? placeholder)));
}

/** The English text of a key, for content that must not depend on the language, such as reports. */
export const englishText = (key: TextKey): string => findEnglishText(key) ?? key;

function findEnglishText(key: string): string | undefined {
  const [section = '', ...path] = key.split('.');
  return Object.hasOwn(en, section) ? findText(en[section as keyof English](), path) : undefined;
}

function findText(texts: Texts | undefined, path: string[]): string | undefined {
  let found: string | Texts | undefined = texts;
  for (const name of path) found = typeof found === 'object' ? found[name] : undefined;
  return typeof found === 'string' ? found : undefined;
}

const write = (value: string | number): string =>
  Number.isInteger(value) ? String(value) : typeof value === 'number' ? withDecimalMark(locale, String(value)) : value;

// Isolate values that contain right-to-left text or direction marks. They would otherwise reorder the words and amounts
// around them.
function isolate(value: string): string {
  return /[\u0590-\u08ff\u200e\u200f\u202a-\u202e\u2066-\u2069\ufb1d-\ufefc]/.test(value)
    ? `\u2068${value.replace(/[\u2066-\u2069]/g, '')}\u2069`
    : value;
}

function announceTexts(): void {
  textsRevision += 1;
  for (const listener of listeners) listener();
}
