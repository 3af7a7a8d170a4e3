import { CHAIN_IDS } from '@nembra/primitives';
import { describe, expect, it } from 'vitest';
import { KUSD_TOKEN_ADDRESS } from '~/constants/kusd';
import { resolveRedirectTargetType } from './analytics/redirects';
import { deriveMoneyNembraCardMode, type MoneyNembraCardState } from './card/deriveMoneyNembraCardMode';
import { filterMoneyDepositEligibleAssets, isMoneyDepositFeeSubsidized } from './deposit/eligibleAssets';
import { apyDigitCount } from './onboarding/apyDigitCount';
import { calculateProjectedEarnings } from './onboarding/calculateProjectedEarnings';
import { findKusdSource } from './sheets/findKusdSource';
import { resolveMoneySheetEntrancePhase } from './sheets/resolveMoneySheetEntrancePhase';

describe('the card on the money home', () => {
  const nobody: MoneyNembraCardState = {
    isCardStateResolved: true,
    isCardLinkedToMoneyAccount: false,
    isCardholder: false,
    isCardAuthenticated: false,
    isCardVerified: false,
    isResidencyBlocked: false,
    isMoneyAccountVisible: true,
    hasMoneyAccountBaseRequirements: true,
    hasMoneyAccountRequirements: true,
  };
  const hidden = { isMoneyAccountVisible: false };
  const signedIn = { isCardAuthenticated: true };
  const blocked = { isResidencyBlocked: true };

  it.each<[mode: string | undefined, state: Partial<MoneyNembraCardState>]>([
    ['loading', { isCardStateResolved: false }],
    [undefined, { isCardStateResolved: false, ...hidden }],
    ['manage', { isCardLinkedToMoneyAccount: true, ...blocked, ...hidden }],
    // Where somebody lives is known only once they have signed in.
    ['link', { isCardholder: true, ...blocked, hasMoneyAccountRequirements: false }],
    [undefined, { isCardholder: true, hasMoneyAccountBaseRequirements: false }],
    [undefined, { ...signedIn, isCardVerified: true, ...blocked }],
    ['link', { ...signedIn, isCardVerified: true }],
    [undefined, { ...signedIn, isCardVerified: true, hasMoneyAccountRequirements: false }],
    ['verifying', signedIn],
    [undefined, { ...signedIn, ...hidden }],
    ['upsell', {}],
    [undefined, hidden],
    [undefined, blocked],
  ])('is %s for %j', (mode, state) => {
    expect(deriveMoneyNembraCardMode({ ...nobody, ...state })).toBe(mode);
  });
});

describe('what can be put into the account', () => {
  const token = (name: string, balance: number | undefined, fields = {}) => ({
    name,
    address: `0x${'c'.repeat(40)}`,
    chainId: '0x1' as const,
    accountType: 'eip155:eoa' as const,
    rawBalance: '0x1' as const,
    fiat: balance === undefined ? undefined : { balance, currency: 'usd', conversionRate: 1 },
    ...fields,
  });
  const blocked = `0x${'d'.repeat(40)}`;

  it('leaves out what is blocked, foreign, worthless or of unknown worth, and begins with the most', () => {
    const assets = [
      token('little', 5),
      token('most', 500),
      token('blocked', 100, { address: blocked }),
      token('foreign', 100, { accountType: 'solana:data-account' }),
      token('unpriced', undefined),
      token('empty', 0, { rawBalance: '0x0' }),
      token('dust', 0),
    ];
    const namesFrom = (minimum: number) =>
      filterMoneyDepositEligibleAssets(assets, { '0x1': [blocked] }, minimum).map(({ name }) => name);
    expect(namesFrom(0)).toEqual(['most', 'little', 'dust']);
    expect(namesFrom(10)).toEqual(['most']);
  });

  it('takes kUSD of the same chain without a fee, however the chain is written', () => {
    const feeOf = (chainId: string) => isMoneyDepositFeeSubsidized([], { address: KUSD_TOKEN_ADDRESS, chainId });
    expect([CHAIN_IDS.MONAD, '143', 'eip155:143', '0x1'].map(feeOf)).toEqual([true, true, true, false]);
  });

  it.each([
    { balances: { '0x1': '5', '0xe708': '5' }, chainId: '0x1' },
    { balances: { '0x1': '5', '0xe708': '5.000001' }, chainId: '0xe708' },
    { balances: { '0xe708': '0' }, chainId: '0x1' },
    { balances: undefined, chainId: '0x1' },
  ])('takes kUSD from $chainId of $balances', ({ balances, chainId }) => {
    expect(findKusdSource<string>(balances, '0x1')).toBe(chainId);
  });
});

it.each([
  ['4.5%', 2],
  ['12.75', 3],
  ['1234', 3],
  ['n/a', 1],
])('makes room for the digits of %s', (text, count) => {
  expect(apyDigitCount(text)).toBe(count);
});

it('lets earnings earn too', () => {
  expect(calculateProjectedEarnings(1000, 0.05)).toBeCloseTo(50);
  expect(calculateProjectedEarnings(1000, 0.05, 2)).toBeCloseTo(102.5);
});

it('moves nothing before the phone has said whether it may', () => {
  const phaseOf = (reduceMotionState: boolean | null, isActive: boolean) =>
    resolveMoneySheetEntrancePhase({ reduceMotionState, isActive });
  expect([phaseOf(null, true), phaseOf(true, false), phaseOf(false, true), phaseOf(false, false)]).toEqual([
    'hold',
    'settle',
    'play',
    'hold',
  ]);
});

it('knows to what kind of place a press leads', () => {
  expect(['money_home', 'add_money_sheet', 'nowhere'].map(resolveRedirectTargetType)).toEqual([
    'screen',
    'bottom_sheet',
    undefined,
  ]);
});
