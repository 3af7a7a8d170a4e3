/*
 * Checks the commerce parsers and comparisons with small hand-made answers. The shared fixtures
 * describe one payment of 100 USDT split over two assets, and helpers such as quoteOf and orderOf
 * spread changes over a valid answer, so a case shows just what differs from it. The later tests
 * cover positions, typed data, sessions, announcements and final statuses with records of their
 * own.
 */
import { describe, expect, it } from 'vitest';
import {
  assertOrderMatchesQuote,
  assertOrderQuoteMatchesPaymentConfig,
  assertSessionContext,
  getVornPaymentLegs,
  getVornPositionAvailable,
  isFinalVornStatus,
  parseClaimQuote,
  parseOrder,
  parseOrderQuote,
  parsePosition,
  parsePositionReleaseNonce,
  parseVornAnnouncements,
  VORN_TYPED_DATA_SCHEMAS,
  type VornPublicConfig,
  type VornWalletSession,
} from '..';

/**
 * One hex digit repeated 40 times gives a well-formed 20-byte address that is easy to tell from
 * the others.
 */
const address = (digit: string) => `0x${digit.repeat(40)}` as const;
const WALLET = address('a');
const TIME = '2026-12-26T12:00:00.000Z';

const asset = (assetId: string, digit: string, priceUsdtRaw: string) => ({
  assetId,
  symbol: assetId,
  tokenAddress: address(digit),
  decimals: 18,
  priceUsdtRaw,
  collectionAddress: address('c'),
});
/**
 * The two prices use different notations: "2500000" is 2.50 in units of 6 decimals, and "0.5" is a
 * decimal number. Both have to lead to the amounts in the legs below. The split of 6000 basis
 * points gives WLD 60%.
 */
const config = {
  chainId: 10,
  chainHex: '0xa',
  network: 'optimism',
  networkProfile: 'optimism-main',
  environment: 'production',
  vornToken: address('1'),
  vornDecimals: 18,
  usdtToken: address('2'),
  usdtDecimals: 6,
  usdtCollectionAddress: address('c'),
  paymentMode: 'WLD_VORN',
  paymentAssets: [asset('WLD', '3', '2500000'), asset('VORN', '1', '0.5')],
  paymentSplitBps: 6000,
  paymentQuoteVersion: 'v1',
} as unknown as VornPublicConfig;

/**
 * The changes are spread last, so they can replace a default as well as add the amounts, for which
 * there is no default.
 */
const leg = (assetId: string, digit: string, changes: object = {}) => ({
  assetId,
  symbol: assetId,
  tokenAddress: address(digit),
  decimals: 18,
  collectionAddress: address('c'),
  ...changes,
});
/** 100 USDT: 60 in WLD at 2.50 and 40 in VORN at 0.50. */
const legs = [
  leg('WLD', '3', { amountRaw: `24${'0'.repeat(18)}`, valueUsdtRaw: '60000000', priceUsdtRaw: '2500000' }),
  leg('VORN', '1', { amountRaw: `80${'0'.repeat(18)}`, valueUsdtRaw: '40000000', priceUsdtRaw: '500000' }),
];
/**
 * The wallet is in upper case except for its prefix, so each test that parses this answer also
 * shows that the case of an address does not matter. There is no amountUsdt, which makes the
 * parser sum the legs.
 */
const answer = {
  quoteId: 'q1',
  wallet: WALLET.toUpperCase().replace('0X', '0x'),
  vornAmount: '5',
  rateVersion: 'r1',
  chainId: 10,
  expiresAt: TIME,
  paymentLegs: legs,
};
/**
 * An undefined list counts as absent, so the payment is read from the fields of the record itself.
 * The amount is 7 smallest units, not 7 USDT.
 */
const alone = {
  ...answer,
  paymentLegs: undefined,
  amountUsdt: '7',
  usdtToken: address('2'),
  receivingAddress: address('c'),
};
const quoteOf = (changes: object = {}) => parseOrderQuote({ ...answer, ...changes }, config, WALLET);
/**
 * Changes the VORN leg and leaves the WLD leg valid.
 */
const changeSecond = (changes: object) => ({ paymentLegs: [legs[0], { ...legs[1], ...changes }] });

describe('an order quote', () => {
  it('sums its legs, and is paid to the address of the first one', () => {
    // 60000000 + 40000000 gives 100000000. With two legs, usdtToken holds the token of the first
    // leg, here WLD, despite its name.
    expect(quoteOf()).toMatchObject({
      amountUsdt: '100000000',
      usdtToken: address('3'),
      receivingAddress: address('c'),
    });
  });

  it('without legs it is one payment in USDT', () => {
    const quote = parseOrderQuote(alone, config, WALLET);
    expect(quote.paymentLegs).toMatchObject([{ assetId: 'USDT', symbol: 'USDT', decimals: 6, amountRaw: '7' }]);
    // Taking the route fields out leaves a configuration for which one USDT leg is expected.
    const { paymentRoutes, paymentMode, paymentAssets, paymentSplitBps, paymentQuoteVersion, ...usdtAlone } = config;
    expect(() => assertOrderQuoteMatchesPaymentConfig(quote, usdtAlone)).not.toThrow();
    const elsewhere = { ...usdtAlone, usdtCollectionAddress: address('d') };
    expect(() => assertOrderQuoteMatchesPaymentConfig(quote, elsewhere)).toThrow('does not match');
    // The full configuration expects two legs, so a quote with one is refused by the length alone.
    expect(() => assertOrderQuoteMatchesPaymentConfig(quote, config)).toThrow('does not match');
  });

  // The id "wld" repeats "WLD" because duplicates are found regardless of case, and 10,001 is one
  // more than the whole in basis points.
  it.each<[object, string]>([
    [{ paymentLegs: [] }, 'Invalid VORN order paymentLegs'],
    [{ paymentLegs: [legs[0], { ...legs[1], assetId: 'wld' }] }, 'Duplicate VORN order payment leg'],
    [changeSecond({ amountRaw: '0' }), 'Invalid VORN order payment leg 1 amountRaw'],
    [{ chainId: 1 }, 'VORN order quote chain is invalid'],
    [{ wallet: address('b') }, 'VORN order quote wallet does not match'],
    [{ splitBps: 10_001 }, 'Invalid VORN order quote splitBps'],
  ])('is refused when it is wrong, case %#', (changes, message) => expect(() => quoteOf(changes)).toThrow(message));

  it('matches the payment that follows from the configuration', () => {
    // A share of 6000 of 10,000 from 100000000 is 60000000, the value of the WLD leg; the other
    // 40000000 is the VORN leg.
    expect(() => assertOrderQuoteMatchesPaymentConfig(quoteOf({ splitBps: 6000 }), config)).not.toThrow();
    // Each entry breaks one term. The long amount is 80 VORN plus a single smallest unit, so the
    // comparison allows no tolerance. With the WLD leg alone the quote totals 60 USDT and lacks
    // the second leg.
    for (const changes of [
      changeSecond({ collectionAddress: address('d') }),
      changeSecond({ tokenAddress: address('4') }),
      changeSecond({ decimals: 17 }),
      changeSecond({ amountRaw: `80${'0'.repeat(17)}1` }),
      { paymentLegs: [legs[0]] },
      { splitBps: 7000 },
      { quoteVersion: 'v2' },
    ]) {
      expect(() => assertOrderQuoteMatchesPaymentConfig(quoteOf(changes), config)).toThrow('does not match');
    }
  });
});

describe('an order', () => {
  // An order answer is a quote answer with the order's own fields added, because parseOrder reads
  // both from the same record.
  const orderOf = (changes: object = {}) =>
    parseOrder(
      { ...answer, id: 'o1', status: 'WAITING_PAYMENT', createdAt: TIME, updatedAt: TIME, ...changes },
      config,
      WALLET,
    );

  it('has the terms of its quote, regardless of the case of addresses', () => {
    const spelt = changeSecond({ collectionAddress: `0x${'C'.repeat(40)}` });
    expect(() => assertOrderMatchesQuote(orderOf(spelt), quoteOf(), 6)).not.toThrow();
    // The quote has no priceSource, so adding one to the order is a difference. Swapped legs are
    // refused too, since this comparison goes by index.
    for (const changes of [
      { vornAmount: '6' },
      changeSecond({ priceSource: 'x' }),
      { paymentLegs: [legs[1], legs[0]] },
    ]) {
      expect(() => assertOrderMatchesQuote(orderOf(changes), quoteOf(), 6)).toThrow('VORN order does not match quote');
    }
  });

  it('that was paid in USDT has its payment as its only leg', () => {
    const paymentTxHash = `0x${'7'.repeat(64)}` as const;
    // Parsing has already filled in the leg. Emptying the list again makes getVornPaymentLegs
    // build it from the order's own hash and log index.
    const order = { ...orderOf({ ...alone, paymentTxHash, paymentLogIndex: 2 }), paymentLegs: [] };
    expect(getVornPaymentLegs(order)).toMatchObject([{ assetId: 'USDT', txHash: paymentTxHash, logIndex: 2 }]);
  });
});

it('an available position amount is neither released nor reserved', () => {
  const amounts = { initialPrincipalUsdt: '9', activePrincipalUsdt: '9', reservedPrincipalUsdt: '0' };
  const vorn = { releasedPrincipalUsdt: '0', initialVorn: '10', releasedVorn: '3', reservedVorn: '2' };
  const times = { fundedAt: TIME, createdAt: TIME };
  // 10 initial less 3 released and 2 reserved leaves the 5 expected below.
  const record = { id: 'p', owner: WALLET, orderId: 'o', status: 'ACTIVE', ...amounts, ...vorn, ...times };
  const parse = (changes: object) => parsePosition({ ...record, ...changes }, WALLET, 0);
  expect(getVornPositionAvailable(parse({}))).toBe(5n);
  // The amounts still leave 5, but only an active position has anything available.
  expect(getVornPositionAvailable(parse({ status: 'RELEASED' }))).toBe(0n);
  expect(parse({})).toMatchObject({ kind: 'LEGACY' });
  // Without its own powerUsdtRaw, a POWER position takes the initial principal of 9.
  expect(parse({ kind: 'POWER' })).toMatchObject({ powerUsdtRaw: '9' });
  expect(() => parse({ kind: 'power' })).toThrow('Invalid VORN position 0 kind');
});

describe('typed data', () => {
  const domain = { name: 'VORN Platform', version: '1', chainId: 10, salt: `0x${'0'.repeat(64)}` };

  it('for a claim contain the quote’s terms, whatever message the back end sends', () => {
    const terms = { quoteId: 'q', requestId: 'claim-1', nonce: 'n', deadline: 7, vornRecipient: WALLET };
    const amounts = { pointsAmount: '4', vornAmount: '2', rateVersion: 'r' };
    // The message from the back end has another amount, recipient and owner, none of which may
    // reach the result.
    const message = { ...terms, ...amounts, vornAmount: '1', vornRecipient: address('e'), owner: address('e') };
    const typedData = { domain, primaryType: 'Claim', types: { Claim: VORN_TYPED_DATA_SCHEMAS.Claim }, message };
    const request = { wallet: WALLET, vornRecipient: WALLET, pointsAmount: '4', requestId: 'claim-1' };
    const parse = (changes: object) =>
      parseClaimQuote({ ...terms, ...amounts, expiresAt: TIME, typedData, ...changes }, config, request);
    // The values come from the quote, except for the chain of the configuration and the wallet of
    // the request. The deadline 7 has become a string.
    expect(parse({}).typedData.message).toEqual({ ...terms, ...amounts, chainId: 10, owner: WALLET, deadline: '7' });
    expect(() => parse({ pointsAmount: '5' })).toThrow('amount changed');
    expect(() => parse({ typedData: { ...typedData, primaryType: 'Permit' } })).toThrow('context is invalid');
  });

  it('for a release need a nonce for releases', () => {
    const primaryType = 'PositionRelease';
    const types = { PositionRelease: VORN_TYPED_DATA_SCHEMAS.PositionRelease };
    const nonce = { nonce: 'n', deadline: 7, expiresAt: TIME, expiresIn: 60, primaryType, domain, types };
    const parse = (changes: object) =>
      parsePositionReleaseNonce({ ...nonce, purpose: 'POSITION_RELEASE', ...changes }, config);
    expect(parse({})).toMatchObject({ nonce: 'n', deadline: 7 });
    // The purpose is compared exactly, so even another case is refused.
    expect(() => parse({ purpose: 'position_release' })).toThrow('Invalid VORN position release purpose');
    expect(() => parse({ primaryType: 'Claim' })).toThrow('VORN PositionRelease typed data context is invalid');
  });
});

it('a session must belong to one of the configured networks', () => {
  // The network matches the configured environment, not the network name, after spaces and case
  // are ignored.
  const session = { wallet: WALLET, chainId: 10, network: ' Production ', tokenType: 'Bearer', accessToken: 'a' };
  // Returns a function because toThrow has to make the call itself.
  const check = (changes: object) => () =>
    assertSessionContext(config, { ...session, ...changes } as unknown as VornWalletSession);
  expect(check({})).not.toThrow();
  for (const changes of [{ network: 'sepolia' }, { chainId: 1 }, { accessToken: ' ' }]) {
    expect(check(changes)).toThrow('VORN session does not match public config');
  }
});

it('skips only the invalid announcement', () => {
  // U+202E reverses the text direction and is removed from the title. U+200B, a zero-width space,
  // leaves nothing of a title that consists of it, so that entry is invalid.
  const one = { version: '1', title: 'Old\u202e', body: 'a\nb', publishedAt: TIME };
  // It comes last in the answer and has no milliseconds, yet must be sorted first.
  const later = { ...one, version: '2', publishedAt: '2026-12-27T12:00:00Z' };
  const read = parseVornAnnouncements([one, { ...one, title: '\u200b' }, null, later]);
  expect(read.map(({ version, title, body }) => [version, title, body])).toEqual([
    ['2', 'Old', 'a\nb'],
    ['1', 'Old', 'a\nb'],
  ]);
});

it('a paid redemption is not final yet', () => {
  expect(['U_CONFIRMED', 'COMPLETED', 'REFUNDED'].map(isFinalVornStatus)).toEqual([false, true, true]);
});
