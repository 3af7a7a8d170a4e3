/*
 * Checks how the money account's activity is merged, classified, put into words and cached. Three
 * builders make complete sample objects, and each test overrides just the fields it depends on.
 * The functions are called directly with these samples, and nothing is rendered. The cache tests
 * depend on the time of writing and reading, so they alone run on fake timers.
 */
import { type CardTransaction, CardTransactionStatus, CardTransactionType } from '@nembra/card-controller';
import type { MoneyApiActivity } from '@nembra/money-account-controller';
import type { Hex } from '@nembra/primitives';
import { type TransactionMeta, TransactionStatus, TransactionType } from '@nembra/transaction-controller';
import { encodeFunctionData, erc20Abi } from 'viem';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { KUSD_TOKEN_ADDRESS } from '~/constants/kusd';
import { MONEY_ACCOUNT_CHAIN_ID } from '~/constants/money';
import { DAY } from '~/constants/time';
import { clearNamedFastStorages, openFastStorage } from '~/platform/fast-storage';
import { formatCardAmount, getCardDeclineReasonLabel, parseDeclineAttempt } from '~/util/card';
import { classifyCardTransactionsForIndex, isMoneyAccountCardTransaction } from './cardTransactions';
import { accountsApiActivityDisplayInfo, deriveSubtitle } from './describe';
import { buildMoneyActivityBuckets, joinHistoryPages } from './entries';
import { cacheKey, readCachedFirstPage, writeCachedFirstPage } from './firstPageCache';
import { findTransfer, readMoneyAmount } from './readAmount';
import { groupByDate } from './sections';

/**
 * Contains letters as well as digits, so writing it in upper case in the cache test really gives a
 * different spelling.
 */
const ME: Hex = `0x${'a1'.repeat(20)}`;
const SOMEBODY: Hex = `0x${'b2'.repeat(20)}`;

/**
 * Worth 1.00 kUSD by default: 1000000 units at 6 decimals. Entries made without a hash of their
 * own share the same one, which lets a test model several effects of one payment.
 */
const activity = (fields: Partial<MoneyApiActivity>): MoneyApiActivity => ({
  hash: `0x${'1'.repeat(64)}`,
  time: 1000,
  kind: 'card',
  amount: '1000000',
  token: { symbol: 'kUSD', decimals: 6 },
  chainId: MONEY_ACCOUNT_CHAIN_ID,
  ...fields,
});
/**
 * Without a hash from the test, a record cannot be matched to a back-end entry and is listed under
 * its own id.
 */
const record = (fields: Partial<TransactionMeta>): TransactionMeta => ({
  id: 'record',
  chainId: MONEY_ACCOUNT_CHAIN_ID,
  networkClientId: 'monad',
  status: TransactionStatus.confirmed,
  time: 1000,
  txParams: { from: ME },
  ...fields,
});
/**
 * By default it has neither a funding source nor a decline reason, so nothing ties it to the money
 * account.
 */
const purchase = (fields: Partial<CardTransaction>): CardTransaction => ({
  id: 'purchase',
  providerId: 'baanx',
  timestamp: 1000,
  status: CardTransactionStatus.Completed,
  type: CardTransactionType.Purchase,
  isDebit: true,
  billingAmount: { value: '1', currency: 'USD' },
  description: '',
  reference: 'R1',
  cardLastFour: '1234',
  fundingSources: [],
  ...fields,
});

describe('the activity lists of the money account', () => {
  const hash: Hex = `0x${'AB'.repeat(32)}`;
  const deposit = record({ id: 'deposit', hash, time: 3000 });
  const unsent = record({ id: 'unsent', time: 2000 });
  const declined = purchase({ id: 'declined', timestamp: 2000 });
  const onchain = { all: [deposit, unsent], deposits: [deposit], transfers: [unsent] };
  const idsOf = (entries: { id: string }[]) => entries.map(({ id }) => id);

  it('lists an entry from two sources once, and hides back-end entries under the on-chain filters', () => {
    // The same transaction as `deposit`, but with its hash in lower case. The two merge only if
    // hashes are compared without regard to case.
    const told = activity({ hash: hash.toLowerCase() as Hex, time: 3000 });
    // No floor is given here. `declined` and `unsent` both have the time 2000, and the declined
    // purchase is expected first.
    const lists = buildMoneyActivityBuckets(onchain, [told], undefined, [declined]);
    expect(idsOf(lists.all)).toEqual([told.hash, 'declined', 'unsent']);
    // The back-end entry has taken the place of `deposit`, so this filter shows neither of them.
    expect(idsOf(lists.deposits)).toEqual([]);
    expect(idsOf(lists.transfers)).toEqual(['unsent']);
    expect(idsOf(lists.purchases)).toEqual([told.hash, 'declined']);
  });

  it('lists everything that one payment did, and removes duplicates between pages', () => {
    // Both have the same hash and time and differ in kind and amount, so the hash alone must not
    // decide what a duplicate is.
    const [bought, earned] = [activity({ kind: 'card' }), activity({ kind: 'cashback', amount: '5' })];
    // The first page holds two equal cashbacks, and both stay, because repeats within a page count
    // as separate entries. The cashback on the second page repeats one from the first and is
    // dropped. That leaves 3 + 1 = 4 entries.
    const { all } = buildMoneyActivityBuckets(
      { all: [], deposits: [], transfers: [] },
      joinHistoryPages([{ items: [bought, earned, earned] }, { items: [earned, activity({ time: 5 })] }]),
    );
    expect(all.map(({ time }) => time)).toEqual([1000, 1000, 1000, 5]);
    // Ids must differ even where the hash, kind, amount and time are all equal.
    expect(new Set(idsOf(all)).size).toBe(4);
  });

  it('leaves out entries as old as the floor', () => {
    // The floor is exclusive: `unsent`, at exactly 2000, is dropped, while `deposit`, at 3000,
    // stays.
    expect(idsOf(buildMoneyActivityBuckets(onchain, [], 2000).all)).toEqual(['deposit']);
  });

  it('groups by UTC day', () => {
    const at = (text: string) => record({ id: text, time: Date.parse(text) });
    // Two minutes apart, on either side of midnight UTC. In a time zone an hour ahead or behind,
    // both would fall on one local day and form a single group.
    const all = [at('2026-03-02T00:01:00Z'), at('2026-03-01T23:59:00Z')];
    const { all: entries } = buildMoneyActivityBuckets({ ...onchain, all }, []);
    expect(groupByDate(entries).map(({ title }) => title)).toEqual(['March 2, 2026', 'March 1, 2026']);
  });
});

describe('card purchases', () => {
  const paid = { walletAddress: ME, network: 'monad', amount: '1', currency: 'vKUSD' } as const;
  // The hash is in upper case on purpose, since the index is looked up with the lower-case form.
  const settled = purchase({ id: 'settled', fundingSources: [{ ...paid, txHash: '0xAB', chainId: 'eip155:143' }] });
  // Has a doubled space, lower-case names and a thousands separator, all of which the parser has
  // to accept.
  const message = 'Sorry: You attempted this  monad transaction with a balance of 1,002.50 vkusd. Bye';

  it('indexes purchases by their settlement hash, and keeps those that failed', () => {
    const failed = purchase({ id: 'failed', status: CardTransactionStatus.Failed });
    const pending = purchase({ id: 'pending', status: CardTransactionStatus.Pending });
    // `pending` has no settlement hash and has not failed, so it belongs in neither result.
    const { bySettlementHash, declined } = classifyCardTransactionsForIndex([settled, failed, pending]);
    expect(bySettlementHash.get('0xab')).toBe(settled);
    expect(declined).toEqual([failed]);
  });

  it("reads from the issuer's message that the money account had too little money", () => {
    const poor = purchase({ declineReason: { message } });
    expect(parseDeclineAttempt(message)).toEqual({ network: 'MONAD', symbol: 'VKUSD' });
    // The first is recognised by its funding source and the second by the decline message. The
    // third offers neither and is rejected.
    expect([settled, poor, purchase({})].map(isMoneyAccountCardTransaction)).toEqual([true, true, false]);
    expect(getCardDeclineReasonLabel(poor)).toBe('There was not enough money for it');
    // A message that does not describe a failed payment attempt is passed on as the issuer wrote
    // it.
    expect(getCardDeclineReasonLabel(purchase({ declineReason: { message: 'Card expired' } }))).toBe('Card expired');
  });

  // The last row guards the rounding: 1005000 units are 1.005, which must become 1.01. As a binary
  // number 1.005 lies slightly below the half and would give 1.00.
  it.each([
    { kind: 'refund', amount: '1000000', primaryAmount: '+1.00 kUSD', fiatAmount: '+$1.00' },
    { kind: 'card', amount: '1234567890000', primaryAmount: '-1,234,567.89 kUSD', fiatAmount: '-$1,234,567.89' },
    { kind: 'card', amount: '1005000', primaryAmount: '-1.01 kUSD', fiatAmount: '-$1.01' },
  ])('formats a $kind of $amount units', ({ kind, amount, ...written }) => {
    expect(accountsApiActivityDisplayInfo(activity({ kind, amount }))).toMatchObject(written);
  });

  it("shows the merchant and the price in the merchant's currency", () => {
    const abroad = purchase({
      merchant: { name: 'Linden Books', city: 'Berlin' },
      originalAmount: { value: '17.20', currency: 'EUR' },
    });
    const at = accountsApiActivityDisplayInfo(activity({}), abroad);
    expect(at).toMatchObject({ description: 'Linden Books', fiatAmount: '-€17.20' });
    // The currency code is in lower case and still counts as dollars, so the text comes from the
    // 1.00 kUSD of the entry and not from the 9.
    const atHome = purchase({ originalAmount: { value: '9', currency: 'usd' } });
    expect(accountsApiActivityDisplayInfo(activity({}), atHome).fiatAmount).toBe('-$1.00');
  });

  // The sign comes from `isDebit` and not from the value, so -5 without a direction gives €5.00. A
  // value that is no number, or a code such as XX that is not three letters long, falls back to
  // the raw text, without doubling a minus that is already there.
  it.each([
    { value: '-5', currency: 'EUR', isDebit: undefined, text: '€5.00' },
    { value: '5', currency: 'EUR', isDebit: false, text: '+€5.00' },
    { value: 'five', currency: 'EUR', isDebit: true, text: '-five EUR' },
    { value: '-5', currency: 'XX', isDebit: true, text: '-5 XX' },
  ])('formats $value $currency as $text', ({ isDebit, text, ...amount }) => {
    expect(formatCardAmount(amount, isDebit)).toBe(text);
  });
});

describe('on-chain transactions', () => {
  // At 6 decimals, 2,500,000 units are 2.5 kUSD.
  const transfer = encodeFunctionData({ abi: erc20Abi, functionName: 'transfer', args: [SOMEBODY, 2_500_000n] });

  it('takes the amount of a withdrawal from what is paid out, not from the shares', () => {
    // Call data of a four-byte selector, a zero word and a last word of 99. Reading the amount
    // from this call would give 99 units instead of the 2.5 paid out by the transfer next to it.
    const redemption = `0x00000000${'0'.repeat(64)}${99n.toString(16).padStart(64, '0')}` as Hex;
    const withdrawal = record({
      nestedTransactions: [
        { type: TransactionType.moneyAccountWithdraw, data: redemption },
        { type: TransactionType.tokenMethodTransfer, to: KUSD_TOKEN_ADDRESS, data: transfer },
      ],
    });
    expect(readMoneyAmount(withdrawal)?.toFixed()).toBe('2.5');
    expect(findTransfer(withdrawal)?.to).toBe(SOMEBODY);
    // The selector of an ERC-20 transfer followed by one byte, where two 32-byte arguments belong.
    // Such data must give no amount and must not throw.
    expect(readMoneyAmount(record({ txParams: { from: ME, data: '0xa9059cbb00' } }))).toBeUndefined();
  });

  // A conversion without a known source token has no subtitle, and sending kUSD as kUSD shows the
  // symbol once instead of an arrow between equal names.
  it.each([
    { action: 'converted', symbol: 'USDC', subtitle: 'USDC → kUSD' },
    { action: 'converted', symbol: undefined, subtitle: undefined },
    { action: 'sent', symbol: 'kUSD', subtitle: 'kUSD' },
    { action: 'sent', symbol: 'ETH', subtitle: 'kUSD → ETH' },
    { action: 'deposited', symbol: 'ETH', subtitle: 'ETH' },
  ])('$action with $symbol is "$subtitle"', ({ action, symbol, subtitle }) => {
    expect(deriveSubtitle(action, record({}), symbol)).toBe(subtitle);
  });
});

describe('the cached first page', () => {
  const page = { items: [activity({})] };

  // Starting at day 10 leaves room to move the clock back as well as forward.
  beforeEach(() => void vi.useFakeTimers({ now: 10 * DAY }));
  afterEach(() => void vi.useRealTimers());

  it('is used for a day, in whatever case the address is written', () => {
    // Upper-casing also changes the prefix to 0X, so the prefix is put back and only the digits
    // differ.
    writeCachedFirstPage(ME.toUpperCase().replace('0X', '0x'), page);
    // Exactly one day after writing, the page is still valid, and one millisecond later it is not.
    // With the clock set back to before the time of writing, it is not used either.
    vi.setSystemTime(11 * DAY);
    expect(readCachedFirstPage(ME)?.page).toEqual(page);
    vi.setSystemTime(11 * DAY + 1);
    expect(readCachedFirstPage(ME)).toBeUndefined();
    vi.setSystemTime(9 * DAY);
    expect(readCachedFirstPage(ME)).toBeUndefined();
  });

  it('is deleted with the wallet', () => {
    writeCachedFirstPage(ME, page);
    clearNamedFastStorages();
    expect(readCachedFirstPage(ME)).toBeUndefined();
  });

  it('drops an invalid item, and keeps the rest', () => {
    // A number as hash breaks the expected shape. Writing the JSON straight to storage gets such
    // an item in without the typed writer.
    const items = [{ ...activity({}), hash: 7 }, activity({})];
    openFastStorage('money').set(cacheKey(ME), JSON.stringify({ page: { items }, cachedAt: Date.now() }));
    expect(readCachedFirstPage(ME)?.page.items).toEqual([activity({})]);
    // Text that is not valid JSON counts as no cached page and must not raise an error.
    openFastStorage('money').set(cacheKey(ME), '{');
    expect(readCachedFirstPage(ME)).toBeUndefined();
  });
});
