import {
  CardApiError,
  CardProviderError,
  type CardRegion,
  CardProviderErrorCode as Code,
  mapApiError,
} from '@nembra/card-controller';
import type { TransactionMeta } from '@nembra/transaction-controller';
import { describe, expect, it } from 'vitest';
import { strings } from '~/locales/i18n';
import { sanitizeCustomLimit } from './limit/sanitizeCustomLimit';
import { findOrderPayment } from './order/findOrderPayment';
import { classifySetCardPinError, validateCardPin } from './pin/pinRules';
import { cardQueries } from './queries/cardQueries';
import { getCardProviderErrorMessage } from './signIn/getCardProviderErrorMessage';
import { getHighestFiatToken } from './util/fundingTokens';
import { getCardSupportEmail, getCardUsDisclosureUrls, toOpenableUrl } from './util/issuerLinks';
import { getOnboardingLegalDocuments, getPermanentLegalDocuments, getRegionByCode } from './util/legalDocuments';
import { parseLocaleFiatString } from './util/parseLocaleFiatString';
import { buildTokenIconUrl, mapCaipChainIdToChainName, truncateAddress } from './util/tokenDisplay';

it.each([
  ['$1,234.56', 1234.56],
  ['1.234,56 EUR', 1234.56],
  ['12,5', 12.5],
  ['1,234', 1234],
  ['1,234,56', 1.234],
  ['1.000', 1],
  ['-3.5', -3.5],
  ['none', Number.NaN],
])('reads %s as %d', (text, value) => expect(parseLocaleFiatString(text)).toBe(value));

it.each([
  ['1,5', '1.5'],
  ['12.3.4', '12.34'],
  ['1.234,50', '1234.50'],
  ['$1,234,567.8', '1234567.8'],
  ['1,234.', '1.234'],
  [' 7 USDC', '7'],
  ['', ''],
])('reads "%s" as the limit "%s"', (typed, limit) => expect(sanitizeCustomLimit(typed)).toBe(limit));

it.each([
  [' https://a.example/b ', 'https://a.example/b'],
  ['card.example/terms', 'https://card.example/terms'],
  ['javascript:alert(1)', null],
  ['terms', null],
  ['me@card.example', null],
])('opens %s only as a web page', (text, url) => expect(toOpenableUrl(text)).toBe(url));

it('names the pages and the support of an issuer, and uses its own where the issuer has none', () => {
  const record = { config: { us: { supportEmail: ' us@card.example ' }, intl: { supportEmail: '  ' } } };
  expect(getCardSupportEmail(record, 'us')).toBe('us@card.example');
  expect(getCardSupportEmail(record, 'international')).toBe(getCardSupportEmail(null, 'us'));
  expect(getCardUsDisclosureUrls({ links: { us: { termsAndConditions: 'a.example' } } })).toMatchObject({
    eSignConsentDisclosureUSUrl: '',
    crbTermsUrl: 'https://a.example',
  });
});

it('lists the complete documents of a region, under ids with their original positions', () => {
  const document = (title: string) => ({ title, url: `https://card.example/${title}` });
  const region = {
    code: 'US',
    generalTermsOfUse: document('terms'),
    privacyPolicy: { url: 'https://card.example/privacy' },
    disclosures: [document('fees'), { title: 'lost' }, document('rates')],
    marketCompliance: [document('complaints')],
  } as unknown as CardRegion;
  expect(getRegionByCode({ regions: [region] }, 'us')).toBe(region);
  const ids = (documents: { id: string }[]) => documents.map(({ id }) => id);
  expect(ids(getOnboardingLegalDocuments(region))).toEqual(['generalTermsOfUse', 'disclosure-0', 'disclosure-2']);
  expect(ids(getPermanentLegalDocuments(region)).at(-1)).toBe('marketCompliance-0');
});

it('formats tokens, chains and wallets', () => {
  const solana = 'solana:5eykt4UsFv8P8NJdTREpY1vzqKqZKvdp';
  expect(buildTokenIconUrl('eip155:8453', '0xABcd')).toMatch(/\/eip155\/8453\/erc20\/0xabcd\.png$/);
  expect(buildTokenIconUrl(solana, 'EPjFW')).toMatch(/\/solana\/5eykt4UsFv8P8NJdTREpY1vzqKqZKvdp\/token\/EPjFW\.png$/);
  expect(['eip155:8453', 'eip155:1'].map(mapCaipChainIdToChainName)).toEqual(['Base', 'Tivra']);
  expect(truncateAddress('0xd8da6bf26964af9d7eed9e03e53415d37aa96045')).toBe('0xd8...6045');
  expect(truncateAddress('my wallet')).toBe('my wallet');
});

it('finds the token with the highest value, if any has one', () => {
  const token = (end: string, tokenFiatAmount?: number) => ({ address: `0x${end.padStart(40, '0')}`, tokenFiatAmount });
  expect(getHighestFiatToken([token('a'), token('b', 0)], '')).toBeUndefined();
  const tokens = [token('A', 9), token('b', 5), token('c', 5)];
  expect(getHighestFiatToken(tokens, token('a').address)).toBe(tokens[1]);
});

it.each([
  ['', 'length'],
  ['12345', 'length'],
  ['123a', 'digits'],
  ['١٢٣٤', 'digits'],
  ['7777', 'repeating'],
  ['1234', undefined],
  ['0001', undefined],
])('checks the PIN "%s": %s', (pin, reason) =>
  expect(validateCardPin(pin)).toEqual(reason ? { valid: false, reason } : { valid: true }),
);

it.each([
  [new Error('odd'), 'unknown'],
  [new CardProviderError(Code.InvalidCredentials, ''), 'auth'],
  [new CardProviderError(Code.Forbidden, '', 403, 'LIVENESS_MISMATCH'), 'auth'],
  [new CardProviderError(Code.Forbidden, '', 403, 'CARD_SET_PIN_FORBIDDEN'), 'forbidden'],
  [new CardProviderError(Code.Forbidden, '', 403, 'INVALID_PIN_FORMAT'), 'invalid_pin'],
  [new CardProviderError(Code.Forbidden, '', 403, 'constructor'), 'retryable'],
  [new CardProviderError(Code.ServerError, '', 400), 'invalid_pin'],
  [mapApiError(new CardApiError(400, '/api/cards/1/pin'), 'setCardPin'), 'invalid_pin'],
  [new CardProviderError(Code.Network, ''), 'retryable'],
])('knows what the user can do about a refused PIN: %o, %s', (error, kind) =>
  expect(classifySetCardPinError(error)).toBe(kind),
);

it("explains a failure, with the issuer's code where only its support knows more", () => {
  const tell = (code: Code, errorCode?: string) =>
    getCardProviderErrorMessage(new CardProviderError(code, 'their words', 400, errorCode));
  const unknown = strings('card.card_authentication.errors.unknown_error');
  expect(tell(Code.AccountDisabled)).toBe('their words');
  expect(tell(Code.Forbidden, 'X1')).toBe(`${strings('card.card_authentication.errors.forbidden_error')} (X1)`);
  expect(tell(Code.InvalidOtp, 'X1')).toBe(strings('card.card_authentication.errors.invalid_otp_code'));
  expect(tell(Code.Conflict, 'X1')).toBe(`${unknown} (X1)`);
  expect(getCardProviderErrorMessage(new Error('a secret'))).toBe(unknown);
});

it('keeps the length of a query key when a part is missing', () => {
  expect(cardQueries.transactions.keys.list()).toHaveLength(6);
  expect(cardQueries.dashboard.keys.priorityTokenOnChain('0x1').slice(0, 2)).toEqual(cardQueries.dashboard.keys.all());
});

describe("the wallet's own payment of a metal card", () => {
  const receiver = `0x${'ab'.repeat(20)}`;
  const asked = { address: receiver.toUpperCase().replace('0X', '0x'), askedAt: 1000 };
  const order = { orderId: 'order', status: 'PENDING', receivers: [asked] };
  const transfer = {
    to: `0x${'cd'.repeat(20)}`,
    data: `0xa9059cbb${'ab'.repeat(20).padStart(64, '0')}${'1'.repeat(64)}`,
  };
  it.each([
    ['a token transfer that waits for its block', { status: 'submitted', txParams: transfer }, true],
    ['coins that have arrived', { status: 'confirmed', txParams: { to: receiver } }, true],
    ['a transfer within a batch', { status: 'submitted', txParams: {}, nestedTransactions: [transfer] }, true],
    ['a payment that is still asked about', { status: 'unapproved', txParams: transfer }, false],
    ['a payment that was replaced or cancelled', { status: 'dropped', txParams: transfer }, false],
    ['a payment that failed', { status: 'failed', txParams: transfer }, false],
    [
      'a payment to the same address for an earlier order',
      { status: 'confirmed', txParams: transfer, time: 999 },
      false,
    ],
    [
      'a permission to spend a token whose address was copied too',
      {
        status: 'submitted',
        txParams: { ...transfer, to: receiver, data: transfer.data.replace('a9059cbb', '095ea7b3') },
      },
      false,
    ],
    ['a payment to another address', { status: 'submitted', txParams: { to: transfer.to } }, false],
  ])('%s', (_name, transaction, counts) => {
    expect(findOrderPayment(order, [{ time: 1000, ...transaction } as unknown as TransactionMeta]) !== undefined).toBe(
      counts,
    );
  });

  it('is the one that was sent, if the user has paid again instead of signing the first', () => {
    const unsigned = { time: 1000, txParams: transfer, status: 'approved', isAwaitingSigner: true };
    const sent = { time: 2000, txParams: transfer, status: 'submitted' };
    const payments = [unsigned, sent] as unknown as TransactionMeta[];
    expect(findOrderPayment(order, payments)).toBe(sent);
    expect(findOrderPayment(order, payments.slice(0, 1))).toBe(unsigned);
  });
});
