import { en } from './en';

type Texts = { readonly [name: string]: string | Texts };

type KeyOf<Tree> = {
  [Name in keyof Tree & string]: Tree[Name] extends string ? Name : `${Name}.${KeyOf<Tree[Name]>}`;
}[keyof Tree & string];

/** A section and the path to a text in it, such as "login.invalid_password". */
export type TextKey = KeyOf<typeof en>;

const textsByLanguage: Record<string, Texts> = { en };

/** The current language tag, with or without a region. */
export let locale = 'en';

export function setLocale(tag: string): void {
  locale = tag;
}

export function getLocaleLanguageCode(): string {
  return locale.split('-')[0] as string;
}

/** The text of a key in the current language, with the parameters in place of its {{placeholders}}. */
export function strings(key: TextKey, params: Record<string, string | number> = {}): string {
  const text = findText(textsByLanguage[getLocaleLanguageCode()], key) ?? findText(en, key) ?? key;
  return text.replace(/\{\{(\w+)\}\}/g, (placeholder, name) => String(params[name] ?? placeholder));
}

function findText(texts: Texts | undefined, key: string): string | undefined {
  let found: string | Texts | undefined = texts;
  for (const name of key.split('.')) found = typeof found === 'object' ? found[name] : undefined;
  return typeof found === 'string' ? found : undefined;
}
