import type { TransactionPayData, TransactionPayQuote, TransactionPayTotals } from '@nembra/transaction-pay-controller';
import { expect, it } from 'vitest';
import type { PayToken } from '~/selectors/payTokens';
import { getPayObstacle } from './alerts/getPayObstacle';
import { fromDollarUnits } from './amount/amounts';
import { getErrorCode, getErrorMessage } from './errors';
import { isWorsePrice } from './state/isWorsePrice';
import { getBestToken } from './tokens/getBestToken';

const token = (symbol: string, balanceUsd: number, chainId: PayToken['chainId'] = '0x1'): PayToken => ({
  address: `0x${symbol}`,
  chainId,
  symbol,
  name: symbol,
  decimals: 18,
  balance: '1',
  isNative: false,
  balanceUsd,
});

const [ether, dollar, other] = [token('e1', 900), token('d1', 60), token('01', 70)];
it.each<{ amountUsd: number; needed?: PayToken; lastUsed?: PayToken; unpayable?: PayToken[]; best: PayToken }>([
  { amountUsd: 10, needed: dollar, lastUsed: other, best: dollar },
  // The required token's balance is too low.
  { amountUsd: 65, needed: dollar, lastUsed: other, best: other },
  { amountUsd: 10, needed: undefined, lastUsed: undefined, best: dollar },
  { amountUsd: 500, needed: dollar, lastUsed: other, best: ether },
  { amountUsd: 5000, needed: dollar, lastUsed: other, best: ether },
  // The account has no coins for the fee of the required token.
  { amountUsd: 10, needed: dollar, unpayable: [dollar], best: ether },
  { amountUsd: 10, needed: dollar, unpayable: [ether, other, dollar], best: dollar },
])('selects $best.symbol to pay $amountUsd dollars', ({ amountUsd, best, lastUsed, needed, unpayable = [] }) => {
  const tokens = [ether, other, dollar];
  const stablecoins = { '0x1': ['0xd1'] };
  const canPayFee = (candidate: PayToken) => !unpayable.includes(candidate);
  const choice = { tokens, amountUsd, requiredToken: needed, lastUsedToken: lastUsed, stablecoins, canPayFee };
  expect(getBestToken(choice)).toBe(best);
});

const quote = (spent: string, fee: string, isSourceGasFeeToken = false) =>
  ({
    sourceAmount: { raw: spent },
    fees: { sourceNetwork: { max: { raw: fee } }, isSourceGasFeeToken },
  }) as TransactionPayQuote;

const data = (changes: Partial<TransactionPayData>): TransactionPayData => ({
  fiatPayment: {},
  isLoading: false,
  tokens: [{ address: '0xa', chainId: '0xa4b1', amountRaw: '50', skipIfBalance: false }] as never,
  paymentToken: { address: '0xd1', chainId: '0x1', balanceRaw: '100' } as never,
  sourceAmounts: [{ targetTokenAddress: '0xa', sourceAmountRaw: '50' }],
  ...changes,
});
const coin = { address: '0x0000000000000000000000000000000000000000', chainId: '0x1', balanceRaw: '100' } as never;

it.each([
  { name: 'fits', changes: { quotes: [quote('60', '9')] }, coins: 9n, obstacle: undefined },
  { name: 'has no quote', changes: { quotes: [] }, coins: 9n, obstacle: 'no_quote' },
  { name: 'has no quote yet', changes: { isLoading: true }, coins: 9n, obstacle: undefined },
  {
    name: 'costs more than was asked for',
    changes: { quotes: [quote('101', '9')] },
    coins: 9n,
    obstacle: 'too_little',
  },
  {
    name: 'lacks the coin for the fee',
    changes: { quotes: [quote('60', '9')] },
    coins: 8n,
    obstacle: 'too_little_for_fee',
  },
  {
    name: 'pays the fee in the token',
    changes: { quotes: [quote('92', '9', true)] },
    coins: 0n,
    obstacle: 'too_little',
  },
  {
    name: 'is in the coin itself',
    changes: { paymentToken: coin, quotes: [quote('92', '9')] },
    coins: 100n,
    obstacle: 'too_little_for_fee',
  },
  // An unread balance is not treated as zero.
  {
    name: 'has an unknown coin balance',
    changes: { quotes: [quote('60', '9')] },
    coins: undefined,
    obstacle: undefined,
  },
  {
    name: 'is in a token whose price is missing',
    changes: { isUnpriced: true, sourceAmounts: [], quotes: [] },
    coins: 9n,
    obstacle: 'no_price',
  },
  { name: 'needs no exchange', changes: { sourceAmounts: [], quotes: [] }, coins: 0n, obstacle: undefined },
])('a payment that $name', ({ changes, coins, obstacle }) => {
  expect(getPayObstacle(data(changes), coins)).toBe(obstacle);
});

it('rounds a balance like the page of the money account, where the vault has lost a few units', () => {
  const balances = [75_249_998n, 75_249_900n, 300_000_000n].map((units) => fromDollarUnits(units, 6));
  expect(balances).toEqual(['75.25', '75.24', '300']);
});

it('reads error codes and messages from any value', () => {
  expect([{ code: '4001' }, { code: 7 }, { code: 'x' }, 'text', null].map(getErrorCode)).toEqual([
    4001,
    7,
    undefined,
    undefined,
    undefined,
  ]);
  expect([{ message: '' }, 'thrown'].map((value) => getErrorMessage(value, 'else'))).toEqual(['', 'else']);
});

it.each([
  { name: 'costs a cent more', total: '52.01', arrives: '50', isWorse: true },
  { name: 'costs less', total: '51', arrives: '50', isWorse: false },
  { name: 'costs less than a cent more', total: '52.004', arrives: '50', isWorse: false },
  { name: 'brings less', total: '52', arrives: '49.9', isWorse: true },
  { name: 'has no value for what arrives', total: '52', arrives: '0', isWorse: false },
])('a renewed price that $name is worse: $isWorse', ({ arrives, isWorse, total }) => {
  const totals = (paid: string, received: string) =>
    ({ total: { usd: paid }, targetAmount: { usd: received } }) as TransactionPayTotals;
  expect(isWorsePrice(totals(total, arrives), totals('52', '50'))).toBe(isWorse);
});
