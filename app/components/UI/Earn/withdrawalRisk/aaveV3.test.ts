import {
  BANK,
  type connectToChain,
  type controlWorld,
  LENDING_CONFIGURATOR,
  LENDING_POOL,
  type LocalWorld,
  lentTokens,
  testWallets,
} from 'local-world';
import { formatUnits, type Hex, parseAbi, parseUnits } from 'viem';
import { afterAll, afterEach, beforeAll, beforeEach, expect, it } from 'vitest';
import { startAppWorld } from '~/test/startAppWorld';
import type { EarnToken } from '../earnTokens/types';

type Risk = typeof import('./aaveV3');

const [account] = testWallets.manyAccounts.addresses;
const [{ token: dollar, receipt }, { token: usdt }] = lentTokens[1] as [LentToken, LentToken];
type LentToken = (typeof lentTokens)[number][number];

const poolAbi = parseAbi([
  'function supply(address asset, uint256 amount, address onBehalfOf, uint16 referralCode)',
  'function withdraw(address asset, uint256 amount, address to)',
  'function borrow(address asset, uint256 amount, uint256 rateMode, uint16 referralCode, address onBehalfOf)',
  'function repay(address asset, uint256 amount, uint256 rateMode, address onBehalfOf)',
  'function getUserAccountData(address user) view returns (uint256, uint256, uint256, uint256, uint256, uint256)',
]);
const configuratorAbi = parseAbi([
  'function configureReserveAsCollateral(address asset, uint256 ltv, uint256 threshold, uint256 bonus)',
]);
const tokenAbi = parseAbi(['function approve(address spender, uint256 amount)']);

let world: LocalWorld;
let chain: ReturnType<typeof connectToChain>;
let control: ReturnType<typeof controlWorld>;
let risk: Risk;

beforeAll(async () => {
  ({
    world,
    control,
    chains: [chain],
  } = await startAppWorld(1));
  risk = await import('./aaveV3');
});
let start: Hex;
beforeEach(async () => {
  start = await chain.snapshot();
});
afterEach(async () => {
  await control.setChainScenario({ scenario: 'normal' });
  await chain.revert({ id: start });
});
afterAll(() => world.stop());

const call = { address: LENDING_POOL, abi: poolAbi, account } as const;
/** Fixed gas limit: interest grows every second, so an estimate from a second ago could be too low. */
const SURELY = { gas: 2_000_000n, throwOnReceiptRevert: true } as const;

/** Lends a thousand dollars, and borrows the given amount. */
async function borrow(amount: string): Promise<void> {
  const lent = parseUnits('1000', dollar.decimals);
  for (const { address } of [dollar, usdt]) {
    await chain.mint({ token: address, to: account, amount: lent });
    const approval = { address, abi: tokenAbi, account, functionName: 'approve', ...SURELY } as const;
    await chain.writeContractSync({ ...approval, args: [LENDING_POOL, lent] });
  }
  await chain.writeContractSync({
    ...call,
    ...SURELY,
    functionName: 'supply',
    args: [dollar.address, lent, account, 0],
  });
  if (amount === '0') return;
  const loan = [usdt.address, parseUnits(amount, usdt.decimals), 2n, 0, account] as const;
  await chain.writeContractSync({ ...call, ...SURELY, functionName: 'borrow', args: loan });
}

const readHealthFactor = async () =>
  formatUnits((await chain.readContract({ ...call, functionName: 'getUserAccountData', args: [account] }))[5], 18);

const lentDollars = (changes: Partial<EarnToken> = {}) =>
  ({
    chainId: '0x1',
    address: receipt.address,
    decimals: receipt.decimals,
    balanceMinimalUnit: parseUnits('1000', receipt.decimals).toString(),
    tokenUsdExchangeRate: 1,
    experience: { type: 'STABLECOIN_LENDING', market: { underlying: { address: dollar.address } } },
    ...changes,
  }) as EarnToken;

/** Lends another token, which has a lower liquidation threshold. */
async function lendWeakerToken(amount: string): Promise<void> {
  await chain.writeContractSync({
    ...SURELY,
    address: LENDING_CONFIGURATOR,
    abi: configuratorAbi,
    account: BANK,
    functionName: 'configureReserveAsCollateral',
    args: [usdt.address, 5500n, 6000n, 10_500n],
  });
  const lent = [usdt.address, parseUnits(amount, usdt.decimals), account, 0] as const;
  await chain.writeContractSync({ ...call, ...SURELY, functionName: 'supply', args: lent });
}

it.each([
  { lent: 'one token', weaker: undefined, before: 3.4 },
  { lent: 'tokens that cover differently', weaker: '500', before: 4.6 },
])(
  "with $lent, predicts the pool's health factor after a withdrawal, and keeps it at 2 for the safe maximum",
  async (test) => {
    await borrow('250');
    if (test.weaker) await lendWeakerToken(test.weaker);
    // The pool uses its own price, not the wallet's.
    const token = lentDollars({ tokenUsdExchangeRate: 0.9 });
    const most = await risk.getAaveV3MaxRiskAwareWithdrawalAmount(account, token);
    const simulation = await risk.calculateAaveV3HealthFactorAfterWithdrawal(account, most!, token);
    expect(simulation.risk).toBe('LOW');
    expect(Number(simulation.before)).toBeCloseTo(test.before, 3);

    await chain.increaseTime({ seconds: 300 });
    await chain.mine({ blocks: 1 });
    await chain.writeContractSync({
      ...call,
      ...SURELY,
      functionName: 'withdraw',
      args: [dollar.address, BigInt(most!), account],
    });
    const after = Number(await readHealthFactor());
    expect(after).toBeGreaterThanOrEqual(2);
    expect(after).toBeCloseTo(2, 2);
    expect(Number(simulation.after)).toBeCloseTo(after, 3);
  },
);

it('sets no limit without a debt, and says so when the pool cannot be read', async () => {
  await borrow('0');
  const token = lentDollars();
  expect(await risk.getAaveV3MaxRiskAwareWithdrawalAmount(account, token)).toBe(token.balanceMinimalUnit);
  const withdrawal = [account, token.balanceMinimalUnit, token] as const;
  const healthy = { before: 'INFINITE', after: 'INFINITE', risk: 'LOW' };
  expect(await risk.calculateAaveV3HealthFactorAfterWithdrawal(...withdrawal)).toEqual(healthy);

  await control.setChainScenario({ scenario: 'failing' });
  expect(await risk.getAaveV3MaxRiskAwareWithdrawalAmount(account, token)).toBeUndefined();
  const unknown = { before: '0', after: '0', risk: 'UNKNOWN' };
  expect(await risk.calculateAaveV3HealthFactorAfterWithdrawal(...withdrawal)).toEqual(unknown);
});

it.each([
  { of: 'no debt', debt: 0n, most: undefined },
  { of: 'a health factor below the target', debt: 500n, most: '0' },
  { of: 'a health factor above it', debt: 200n, most: '529411764' },
  { of: 'no price', debt: 200n, price: 0, most: '0' },
])('allows a withdrawal of $most with $of', ({ debt, price = 1, most }) => {
  const raw = {
    totalCollateralBase: 1000n * 10n ** 8n,
    totalDebtBase: debt * 10n ** 8n,
    currentLiquidationThreshold: 8500n,
  };
  const token = lentDollars({ tokenUsdExchangeRate: price });
  expect(risk.getAaveV3MaxSafeWithdrawal({ raw }, token)).toBe(most);
});

it('shows when a withdrawal would leave the debt uncovered', async () => {
  await borrow('400');
  const amount = parseUnits('1200', dollar.decimals).toString();
  const { after, risk: level } = await risk.calculateAaveV3HealthFactorAfterWithdrawal(account, amount, lentDollars());
  expect(Number(after)).toBeCloseTo(-0.425, 3);
  expect(level).toBe('VERY_HIGH');
});
