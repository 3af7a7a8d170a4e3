/*
 * Compares each package's translations with its English texts: they must cover the app's languages
 * and have the same names, in the same order, with the same placeholders.
 */
import { expect, it } from 'vitest';
import { LANGUAGE_CODES } from '~/locales/languages';

type Texts = Record<string, string>;

const places = [
  'packages/chain-moxel',
  ...['bitcoin', 'solana', 'stellar', 'tron'].map((name) => `moxels/${name}-wallet`),
];

it.each(places)("has the texts of %s in the app's languages, each with its values", async (place) => {
  const { en }: { en: Texts } = await import(new URL(`../${place}/src/texts.ts`, import.meta.url).href);
  const { translations }: { translations: Record<string, Texts> } = await import(
    new URL(`../${place}/src/translations.ts`, import.meta.url).href
  );
  expect(['en', ...Object.keys(translations)].sort()).toEqual([...LANGUAGE_CODES].sort());
  // `{amount} to {name}` gives `{amount}` and `{name}`, sorted because a language may put them in
  // another order.
  const listValues = (texts: Texts) =>
    Object.entries(texts).map(([name, text]) => [name, (text.match(/\{\w+\}/g) ?? []).sort()]);
  for (const [language, texts] of Object.entries(translations)) {
    // The language is part of both sides so that a failure shows it.
    expect([language, listValues(texts)]).toEqual([language, listValues(en)]);
  }
});
