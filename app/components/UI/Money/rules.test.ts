/*
 * Pins down the rules that decide what the money account shows and offers: the card section, the
 * tokens to deposit, the source of kUSD, the projected earnings and the start of sheet animations.
 * The rules are called directly with plain values, without rendering or a store. Most cases are
 * tables in which a row differs from a neutral starting point only in what matters to it.
 */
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

describe('the card section of the money home', () => {
  // Somebody without a card for whom nothing is blocked or still loading. Rows override single
  // fields of this state, and with no override the mode is 'upsell'.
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

  // An undefined mode means that no section is shown. The rows also fix which condition wins: a
  // linked card can be managed even when the residency is blocked and the account hidden, and a
  // hidden account shows nothing even while the card state is loading.
  it.each<[mode: string | undefined, state: Partial<MoneyNembraCardState>]>([
    ['loading', { isCardStateResolved: false }],
    [undefined, { isCardStateResolved: false, ...hidden }],
    ['manage', { isCardLinkedToMoneyAccount: true, ...blocked, ...hidden }],
    // The country of residence is known only after the sign-in.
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

describe('tokens that can be deposited', () => {
  // `fields` is spread last, so a case can replace any default. An undefined balance leaves out
  // the whole `fiat` value, which is how an unpriced token looks, unlike a token worth 0.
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

  it('leaves out blocked, foreign, worthless and unpriced tokens, and sorts by value', () => {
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
    // 'dust' stays because its raw balance is 0x1, though its value is 0; 'empty' has a raw
    // balance of 0x0 and goes.
    expect(namesFrom(0)).toEqual(['most', 'little', 'dust']);
    // A minimum of 10 removes 'little' at 5 and 'dust' at 0, and keeps 'most' at 500.
    expect(namesFrom(10)).toEqual(['most']);
  });

  it('accepts kUSD of the same chain without a fee, for hex and CAIP chain ids', () => {
    // The first argument is empty, so the three accepted ids owe nothing to it.
    const feeOf = (chainId: string) => isMoneyDepositFeeSubsidized([], { address: KUSD_TOKEN_ADDRESS, chainId });
    expect([CHAIN_IDS.MONAD, '143', 'eip155:143', '0x1'].map(feeOf)).toEqual([true, true, true, false]);
  });

  // Another chain wins only with a strictly larger balance: 5 against 5 stays on 0x1, while
  // 5.000001 moves to 0xe708. With nothing held or no balances at all, the preferred chain is
  // returned.
  it.each([
    { balances: { '0x1': '5', '0xe708': '5' }, chainId: '0x1' },
    { balances: { '0x1': '5', '0xe708': '5.000001' }, chainId: '0xe708' },
    { balances: { '0xe708': '0' }, chainId: '0x1' },
    { balances: undefined, chainId: '0x1' },
  ])('chooses kUSD on $chainId from $balances', ({ balances, chainId }) => {
    expect(findKusdSource<string>(balances, '0x1')).toBe(chainId);
  });
});

// Only digits count, so '4.5%' gives 2. The result stays between 1 and 3: four digits give 3, and
// a text without digits gives 1.
it.each([
  ['4.5%', 2],
  ['12.75', 3],
  ['1234', 3],
  ['n/a', 1],
])('reserves space for the digits of %s', (text, count) => {
  expect(apyDigitCount(text)).toBe(count);
});

it('compounds earnings', () => {
  expect(calculateProjectedEarnings(1000, 0.05)).toBeCloseTo(50);
  expect(calculateProjectedEarnings(1000, 0.05, 2)).toBeCloseTo(102.5);
});

// An unknown setting holds even an active sheet. Reduced motion goes straight to the end position,
// active or not.
it('does not animate before the reduced motion setting is known', () => {
  const phaseOf = (reduceMotionState: boolean | null, isActive: boolean) =>
    resolveMoneySheetEntrancePhase({ reduceMotionState, isActive });
  expect([phaseOf(null, true), phaseOf(true, false), phaseOf(false, true), phaseOf(false, false)]).toEqual([
    'hold',
    'settle',
    'play',
    'hold',
  ]);
});

it('recognises the kind of a redirect target', () => {
  expect(['money_home', 'add_money_sheet', 'nowhere'].map(resolveRedirectTargetType)).toEqual([
    'screen',
    'bottom_sheet',
    undefined,
  ]);
});
