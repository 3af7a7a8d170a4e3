import { beforeAll, expect, it, vi } from 'vitest';
import {
  buildQuoteWithRedirectUrl,
  getProviderLimitMessage,
  getRampCallbackBaseUrl,
  getWidgetRedirectConfig,
} from '~/util/ramps';
import { getFiatDecimals, getQuickAmounts } from './buildQuote/quickAmounts';
import { judgePageError } from './checkout/judgePageError';
import { findCountryByPhonePrefix, formatNumberToTemplate, getLocalPhoneDigits } from './native/phone';
import { timestampToTransakFormat, validateAddress, validateBasicInfo } from './native/validateForms';
import { getRegionCode } from './region/getRegionCode';
import { formatFees, readQuoteProvider, readQuoteReliability } from './settings/readQuote';

beforeAll(() => void vi.stubEnv('TZ', 'UTC'));

const [america, antigua, canada] = [
  { isoCode: 'US', phone: { prefix: '+1' } },
  { isoCode: 'AG', phone: { prefix: '+1 268' } },
  { isoCode: 'CA', phone: { prefix: '+1' } },
];

it.each([
  { typed: '+1 268 555', preferred: undefined, found: antigua },
  { typed: '+1 415', preferred: canada, found: canada },
  { typed: '+1 415', preferred: antigua, found: america },
  { typed: 'none', preferred: undefined, found: null },
])('assigns a number that begins with $typed to $found.isoCode', ({ typed, preferred, found }) => {
  expect(findCountryByPhonePrefix([america, antigua, canada], typed, preferred)).toBe(found);
});

it('formats a number like its country does, and never loses a digit', () => {
  const written = ['4155550100', '415', '4155', '41555501001', ''].map((digits) =>
    formatNumberToTemplate(digits, '(XXX) XXX-XXXX'),
  );
  expect(written).toEqual(['(415) 555-0100', '(415', '(415) 5', '41555501001', '']);
  expect(getLocalPhoneDigits('+1 (415) 555-0100', america)).toBe('4155550100');
});

it('accepts a form only when all fields are valid', () => {
  const ada = {
    firstName: 'Ada',
    lastName: 'Lovelace',
    mobileNumber: '+14155550123',
    dob: String(Date.UTC(1990, 4, 31)),
  };
  expect(timestampToTransakFormat(ada.dob)).toBe('31-05-1990');
  expect(validateBasicInfo(ada, false)).toEqual({});
  const wrong = { firstName: ' ', lastName: '<b>', mobileNumber: '12', dob: 'x', ssn: '' };
  expect(Object.keys(validateBasicInfo(wrong, true))).toEqual(Object.keys(wrong));
  const nowhere = { addressLine1: '', addressLine2: '', city: ' ', state: '', postCode: '' };
  expect(Object.keys(validateAddress(nowhere))).toEqual(['addressLine1', 'city', 'state', 'postCode']);
});

it.each([
  { stateId: 'CA', code: 'us-ca' },
  { stateId: 'us-ca', code: 'us-ca' },
  { stateId: undefined, code: 'us' },
])('the code of the US state $stateId is $code', ({ stateId, code }) => {
  expect(getRegionCode({ isoCode: 'US' }, { stateId })).toBe(code);
});

it.each([
  { amount: 9.99, message: /least.*€10/ },
  { amount: 10, message: null },
  { amount: 500.01, message: /most.*€500/ },
  { amount: 0, message: null },
  { amount: 20, backendError: 'MAXIMUM  purchase is 7', message: /purchase is 7/ },
  { amount: 20, backendError: 'Internal error of 10.0.0.1', message: null },
])('for $amount euros and the refusal $backendError, shows: $message', ({ amount, backendError, message }) => {
  const limits = { fiat: { eur: { card: { minAmount: 10, maxAmount: 500 } } } };
  const provider = { id: 'a', name: 'A', limits };
  const told = getProviderLimitMessage({
    provider,
    fiatCurrency: 'EUR',
    paymentMethodId: 'card',
    amount,
    backendError,
  });
  if (message) expect(told).toMatch(message);
  else expect(told).toBeNull();
});

it('sets the return address of a checkout to the one that its opener waits for', () => {
  const buyURL = 'https://a.example/buy?redirectUrl=https%3A%2F%2Fevil.example&amount=7';
  const quote = { provider: '/providers/a', quote: { paymentMethod: 'card', amountIn: 7, amountOut: 6, buyURL } };
  const inBrowser = { ...quote, quote: { ...quote.quote, buyWidget: { browser: 'IN_APP_OS_BROWSER' } } };
  const { redirectUrl } = getWidgetRedirectConfig(inBrowser, 'a');
  expect(redirectUrl).toBe('nembra://on-ramp/providers/a');
  const url = new URL(buildQuoteWithRedirectUrl(quote, redirectUrl).quote.buyURL!);
  expect([...url.searchParams]).toEqual([
    ['redirectUrl', redirectUrl],
    ['amount', '7'],
  ]);
  expect(getWidgetRedirectConfig(quote, 'a').useExternalBrowser).toBe(false);
});

it('shows the readable parts of a quote in the playground', () => {
  expect([
    formatFees({ total: 5, network: 1, provider: 4 }, 'USD'),
    formatFees({ network: 2 }),
    formatFees({}),
    readQuoteProvider({ provider: { name: 7 } }),
    readQuoteReliability({ metadata: { reliability: Number.POSITIVE_INFINITY } }),
  ]).toEqual([
    '5 USD in all (network 1 USD, provider 4 USD)',
    '2 (network 2, provider 0)',
    '0',
    'Unknown provider',
    undefined,
  ]);
});

it.each([
  { currency: 'usd', amounts: [50, 100, 250, 500], decimals: 2 },
  { currency: 'jpy', usdRate: 150, amounts: [5_000, 10_000, 25_000, 50_000], decimals: 0 },
  { currency: 'krw', leastSold: 30_000, amounts: [50_000, 100_000, 250_000, 500_000], decimals: 0 },
])('offers the quick amounts $amounts for a purchase in $currency', ({ amounts, decimals, ...market }) => {
  expect(getQuickAmounts(market)).toEqual(amounts);
  expect(getFiatDecimals(market.currency)).toBe(decimals);
});

it('treats an error status at the return address as a return, not as a failed purchase', () => {
  const page = 'https://provider.example/pay';
  const urls = [`${getRampCallbackBaseUrl()}?orderId=7`, page, 'https://provider.example/logo.png'];
  expect(urls.map((url) => judgePageError(url, page))).toEqual(['returned', 'failed', 'harmless']);
});
