import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { formatAmountWithLocaleSeparators } from '~/util/amounts';
import { getFormatters } from '~/util/intl';
import { KeyValueStorage, StorageKeyNames } from '~/util/storage';
import {
  chooseLocale,
  getLocaleLanguageCode,
  restoreLocale,
  setLocale,
  strings,
  subscribeToTexts,
  type TextKey,
} from './i18n';

// An incomplete translation.
vi.mock('./translations/de', () => ({ translation: { template_confirmation: { cancel: 'Abbrechen' } } }));

afterEach(() => vi.unstubAllGlobals());
beforeEach(() => setLocale('en'));

it('falls back to English key by key, then to the key', async () => {
  await setLocale('de-AT');
  expect(getLocaleLanguageCode()).toBe('de');
  expect(strings('template_confirmation.cancel')).toBe('Abbrechen');
  expect(strings('accounts.srp_index', { index: 2 })).toBe('Recovery phrase 2');
  await setLocale('tlh-QO');
  expect(strings('template_confirmation.ok')).toBe('OK');
  expect(strings('template_confirmation.missing' as TextKey)).toBe('template_confirmation.missing');
  // @ts-expect-error a key without a text is a mistake
  strings('template_confirmation.missing');
});

it('notifies listeners of changed texts, and starts in the chosen language', async () => {
  const heard: string[] = [];
  const stop = subscribeToTexts(() => heard.push(strings('template_confirmation.cancel')));
  await chooseLocale('fr-CA');
  stop();
  expect(heard).toEqual(['Cancel', 'Annuler']);
  await setLocale('en');
  await restoreLocale();
  expect(strings('template_confirmation.cancel')).toBe('Annuler');
});

it.each([
  ['es-ES', '1,125 ETH'],
  ['es-MX', '1.125 ETH'],
  ['de-CH', '1.125 ETH'],
])("writes amounts in the region's format, with a single set of formatters: %s", async (tag, text) => {
  await setLocale(tag);
  expect(getFormatters().formatTokenAmount('1.125', 'ETH')).toBe(text);
  expect(getFormatters()).toBe(getFormatters());
});

it.each(['en-DE', 'en-SE', 'fr-CH', 'de-CH', 'hi-IN-u-nu-deva'])(
  'writes money like typed amounts on a phone in %s',
  async (tag) => {
    await KeyValueStorage.removeItem(StorageKeyNames.LOCALE);
    vi.stubGlobal('navigator', { languages: [tag] });
    await restoreLocale();
    expect(getFormatters().formatCurrency('1234.56', 'EUR')).toContain(formatAmountWithLocaleSeparators('1234.56'));
  },
);

it("writes a number with a fraction in the language's format", async () => {
  const describe = (leverage: number) =>
    strings('social_leaderboard.profile.perp', { symbol: 'ETH', leverage, direction: 'long' });
  expect([describe(2.5), describe(10)]).toEqual(['ETH 2.5x long', 'ETH 10x long']);
  await setLocale('de');
  expect([describe(2.5), describe(10)]).toEqual([expect.stringContaining('2,5'), expect.stringContaining('10')]);
});

it('does not let a right-to-left name reorder the text around it', () => {
  expect(strings('accounts.srp_index', { index: 'שלי' })).toBe('Recovery phrase \u2068שלי\u2069');
  expect(strings('accounts.srp_index', { index: '\u202e1\u2069' })).toBe('Recovery phrase \u2068\u202e1\u2069');
});
