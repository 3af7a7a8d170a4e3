import type { Hex } from '@nembra/primitives';
import { PaymentOverride } from '@nembra/transaction-pay-controller';
import {
  accountOf,
  type connectToChain,
  type controlWorld,
  type LocalWorld,
  stablecoins,
  testWallets,
} from 'local-world';
import { kusd, MONEY_CHAIN_ID, moneyContracts } from 'local-world/addresses';
import { encodeFunctionData, erc20Abi, parseAbi } from 'viem';
import { afterAll, beforeAll, describe, expect, it, vi } from 'vitest';
import { startAppWorld } from '~/test/startAppWorld';
import { tokenPayment } from '~/test/startEngine';
import { type Payer, startPayer } from '~/test/startPayer';

const owner = testWallets.funded.addresses[0].toLowerCase() as Hex;
const PERPS_BRIDGE = '0x2df1c51e09aecf9cacb7bc98cb1742757f163df7';
const dollar = stablecoins.arbitrumUsdc.address;

let world: LocalWorld;
let control: ReturnType<typeof controlWorld>;
let monad: ReturnType<typeof connectToChain>;
let wallet: Payer;
let account: Hex;

beforeAll(async () => {
  ({
    world,
    control,
    chains: [, monad],
  } = await startAppWorld(1, MONEY_CHAIN_ID, 42161));
  wallet = await startPayer();
  const { selectPrimaryMoneyAccount } = await import('~/selectors/moneyAccountController');
  const { ReduxService } = await import('~/core/redux/ReduxService');
  account = selectPrimaryMoneyAccount(ReduxService.store.getState())!.address;
  await wallet.MoneyAccountUpgradeController.upgrade(account);
  await save(100_000_000n);
  // The paying account has no coins on the vault's chain.
  await monad.setBalance({ address: owner, value: 0n });
}, 180_000);
afterAll(async () => {
  await wallet?.stop();
  await world.stop();
});

/** Sends money to the account, which the service turns into shares. */
async function save(units: bigint): Promise<void> {
  await control.setScenario('kravo', 'sweeps');
  const data = encodeFunctionData({
    abi: parseAbi(['function mint(address to, uint256 value)']),
    args: [account, units],
  });
  await monad.impersonateAccount({ address: owner });
  await monad.sendTransaction({ account: owner, chain: null, to: kusd.address, data });
  await vi.waitFor(async () => expect(await balanceOf(kusd.address, account)).toBe(0n), 30_000);
  await control.setScenario('kravo', 'normal');
}

/** Only while it saves, the paying account has coins on the vault's chain. */
async function saveAgain(units: bigint): Promise<void> {
  await monad.setBalance({ address: owner, value: 10n ** 18n });
  await save(units);
  await monad.setBalance({ address: owner, value: 0n });
}

const balanceOf = (token: Hex, holder: Hex) =>
  monad.readContract({ address: token, abi: erc20Abi, functionName: 'balanceOf', args: [holder] });

async function readSavings(): Promise<number> {
  const { MoneyAccountBalanceServiceQueryKeys } = await import('~/util/money');
  const { reactQueryService } = await import('~/core/ReactQueryService');
  await wallet.MoneyAccountBalanceService.invalidateQueries();
  const balance = await wallet.MoneyAccountBalanceService.fetchBalanceWithFallback(account);
  // A screen that shows the balance fills this query.
  const queryKey = [MoneyAccountBalanceServiceQueryKeys.FETCH_BALANCE_WITH_FALLBACK, account];
  reactQueryService.queryClient.setQueryData(queryKey, balance);
  return Number(balance.totalBalance) / 1e6;
}

async function readExchange(): Promise<number> {
  const response = await fetch(`${world.url}/hyperliquid/mainnet/info`, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify({ type: 'clearinghouseState', user: owner }),
  });
  return Number((await response.json()).withdrawable);
}

async function useStrategy(strategy: string): Promise<void> {
  const value = {
    payStrategies: { relay: { enabled: true, executeEnabled: true } },
    strategyOrder: [strategy],
  };
  await control.run('flags', 'override', { flag: 'confirmations_pay', value });
  await wallet.RemoteFeatureFlagController.updateRemoteFeatureFlags();
}

/** The sheet with the payment options does this. */
function chooseMoneyAccount(transactionId: string): void {
  wallet.pay.updatePaymentToken({
    transactionId,
    tokenAddress: kusd.address,
    chainId: '0x8f',
    paymentOverride: PaymentOverride.MoneyAccount,
  });
}

function waitForQuote(id: string, strategy: string): Promise<void> {
  const quoted = { isLoading: false, quotes: [{ strategy }] };
  return vi.waitFor(() => expect(wallet.pay.state.transactionData[id]).toMatchObject(quoted), 30_000);
}

async function pay(id: string, strategy: string): Promise<void> {
  await waitForQuote(id, strategy);
  await wallet.approve(id);
  await wallet.settle(id, { status: 'confirmed' });
}

const add = (to: Hex, units: bigint, type: 'perpsDeposit' | 'perpsWithdraw' | 'predictDeposit') =>
  wallet.add(tokenPayment({ from: owner, token: dollar, to, units }), { networkClientId: 'arbitrum-mainnet', type });

it.each(['relay', 'server'] as const)(
  'pays for perps and predictions, and takes money back from perps, by %s',
  async (strategy) => {
    await useStrategy(strategy);
    const [saved, traded] = [await readSavings(), await readExchange()];

    const deposit = await add(PERPS_BRIDGE, 30_000_000n, 'perpsDeposit');
    chooseMoneyAccount(deposit);
    await pay(deposit, strategy);
    expect((await readExchange()) - traded).toBeCloseTo(30, 1);
    const left = await readSavings();
    expect(saved - left).toBeGreaterThan(30);
    expect(saved - left).toBeLessThan(30.2);

    const bet = await add('0x0000000000000000000000000000000000000b0e', 5_000_000n, 'predictDeposit');
    chooseMoneyAccount(bet);
    await pay(bet, strategy);
    expect(left - (await readSavings())).toBeCloseTo(5, 0);
    // Nothing is left over in the paying account.
    expect(await balanceOf(kusd.address, owner)).toBeLessThan(10_000n);

    const [before, shares] = [await readSavings(), await balanceOf(moneyContracts.vault, account)];
    const withdrawal = await add(owner, 20_000_000n, 'perpsWithdraw');
    wallet.pay.updateTransactionConfig({ transactionId: withdrawal, isPostQuote: true });
    chooseMoneyAccount(withdrawal);
    await pay(withdrawal, strategy);
    expect((await readSavings()) - before).toBeGreaterThan(19.8);
    // The money earns interest from then on.
    expect(Number((await balanceOf(moneyContracts.vault, account)) - shares) / 1e6).toBeGreaterThan(18);
  },
  120_000,
);

describe('by relay', () => {
  beforeAll(() => useStrategy('relay'));

  it('lets no other account move the savings with the signature for a quote', async () => {
    await readSavings();
    const id = await add(PERPS_BRIDGE, 10_000_000n, 'perpsDeposit');
    chooseMoneyAccount(id);
    await waitForQuote(id, 'relay');
    const transaction = wallet.read(id)!;
    const transactionData = wallet.pay.state.transactionData[id]!;
    const { calls } = await wallet.pay.getPaymentOverrideData({ amount: '10', transaction, transactionData });
    const attempt = (sender: Hex) =>
      monad.call({ account: sender, to: calls[0]!.to, data: calls[0]!.data }).then(
        () => 'runs',
        () => 'reverts',
      );
    expect(await attempt(owner)).toBe('runs');
    expect(await attempt(accountOf('thief').address)).toBe('reverts');
    wallet.ApprovalController.rejectRequest(id, new Error('Not now'));
  }, 60_000);

  it('returns the money of a failed delivery to the account that was to pay it', async () => {
    const [saved, held] = [await readSavings(), await balanceOf(kusd.address, owner)];
    await control.setScenario('relay', 'refunded');
    const id = await add(PERPS_BRIDGE, 10_000_000n, 'perpsDeposit');
    chooseMoneyAccount(id);
    await waitForQuote(id, 'relay');
    void wallet.approve(id).catch(() => {});
    await wallet.settle(id, { status: 'failed', error: { name: 'PaymentRefundedError' } });
    // The last balance was read before the money left.
    const { findMoneyAccountMaximum } = await import('~/core/MoneyAccount');
    expect(Number(findMoneyAccountMaximum()) / 1e6).toBeCloseTo(saved - 10, 0);
    await control.setScenario('relay', 'normal');
    const returned = Number((await balanceOf(kusd.address, owner)) - held) / 1e6;
    expect(returned).toBeGreaterThan(10);
    expect((await readSavings()) + returned).toBeCloseTo(saved, 4);
  }, 60_000);

  it('sends nothing when the savings were spent meanwhile, and reports that', async () => {
    const saved = await readSavings();
    const units = BigInt(Math.round(saved * 0.6 * 1e6));
    const [first, second] = [
      await add(PERPS_BRIDGE, units, 'perpsDeposit'),
      await add(PERPS_BRIDGE, units, 'perpsDeposit'),
    ];
    for (const id of [first, second]) {
      chooseMoneyAccount(id);
      await waitForQuote(id, 'relay');
    }
    await pay(first, 'relay');
    void wallet.approve(second).catch(() => {});
    await wallet.settle(second, { status: 'failed', error: { name: 'PayError', code: 'spent' } });
    expect(await readSavings()).toBeCloseTo(saved * 0.4, 0);
  }, 60_000);

  it('offers no money that is on its way, and takes it off only once', async () => {
    const { findMoneyAccountMaximum } = await import('~/core/MoneyAccount');
    const findMaximum = () => Number(findMoneyAccountMaximum()) / 1e6;
    const saved = await readSavings();
    expect(findMaximum()).toBe(saved);
    const id = await add(PERPS_BRIDGE, 10_000_000n, 'perpsDeposit');
    chooseMoneyAccount(id);
    await waitForQuote(id, 'relay');
    await control.setBlocks({ chainId: 42161, blocks: 'manual' });
    void wallet.approve(id);
    await vi.waitFor(() => expect(findMaximum()).toBeCloseTo(saved - 10, 0), 30_000);
    // The money has left, but has not arrived yet.
    await vi.waitFor(async () => expect(await readSavings()).toBeLessThan(saved - 9), 30_000);
    expect(findMaximum()).toBeCloseTo(saved - 10, 0);
    await wallet.settle(id, { nembraPay: { sourceHash: expect.any(String) } });
    await saveAgain(30_000_000n);
    expect(findMaximum()).toBeCloseTo(saved - 10, 0);
    // The phone's clock is set back before the next read.
    const { now } = Date;
    const clock = vi.spyOn(Date, 'now').mockImplementation(() => now() - 3_600_000);
    expect(await readSavings()).toBeCloseTo(saved + 20, 0);
    clock.mockRestore();
    expect(findMaximum()).toBeCloseTo(saved + 20, 0);
    await control.setBlocks({ chainId: 42161, blocks: 'instant' });
    await wallet.settle(id, { status: 'confirmed' });
    expect(findMaximum()).toBeCloseTo(saved + 20, 0);
  }, 90_000);

  it.each([
    { name: 'a payment that waits for its block', coins: 10n ** 18n, step: { status: 'submitted' } },
    { name: 'a payment that has left', coins: 10n ** 18n, step: { status: 'confirmed' } },
    { name: 'a payment that left meanwhile', coins: 10n ** 18n, step: { status: 'submitted' }, leavesMeanwhile: true },
    // Without coins for the fee, the service sends the payment.
    { name: 'a payment that a service has not sent yet', coins: 0n, step: undefined },
  ])(
    'after a restart takes off $name once',
    async ({ coins, leavesMeanwhile, step }) => {
      const { findMoneyAccountMaximum } = await import('~/core/MoneyAccount');
      const { reactQueryService } = await import('~/core/ReactQueryService');
      const saved = await readSavings();
      await monad.setBalance({ address: owner, value: coins });
      const id = await add(PERPS_BRIDGE, 10_000_000n, 'perpsDeposit');
      chooseMoneyAccount(id);
      await waitForQuote(id, 'relay');
      await control.setBlocks({ chainId: 42161, blocks: 'manual' });
      if (step?.status !== 'confirmed') await control.setBlocks({ chainId: MONEY_CHAIN_ID, blocks: 'manual' });
      // Nothing but the wallet's records may tell of the payment: a closed app remembers no balance.
      reactQueryService.queryClient.clear();
      void wallet.approve(id);
      const findStep = () => wallet.TransactionController.state.transactions.find(({ paysFor }) => paysFor === id);
      await vi.waitFor(async () => {
        if (step) expect(findStep()).toMatchObject(step);
        else expect(await monad.getTxpoolStatus()).toMatchObject({ pending: 1 });
      }, 30_000);
      await wallet.stop();
      if (leavesMeanwhile) await control.setBlocks({ chainId: MONEY_CHAIN_ID, blocks: 'instant' });
      wallet = await startPayer({ isNew: false });
      const expectOnce = async () => {
        await readSavings();
        expect(Number(findMoneyAccountMaximum()) / 1e6).toBeCloseTo(saved - 10, 0);
      };
      // What has left meanwhile is known once the wallet has found the block.
      await (leavesMeanwhile ? vi.waitFor(expectOnce, 30_000) : expectOnce());
      await control.setBlocks({ chainId: MONEY_CHAIN_ID, blocks: 'instant' });
      await control.setBlocks({ chainId: 42161, blocks: 'instant' });
      await wallet.settle(id, { status: 'confirmed' });
      await readSavings();
      expect(Number(findMoneyAccountMaximum()) / 1e6).toBeCloseTo(saved - 10, 0);
      await monad.setBalance({ address: owner, value: 0n });
    },
    120_000,
  );

  it('pays with all savings', async () => {
    const [saved, traded] = [await readSavings(), await readExchange()];
    const id = await add(PERPS_BRIDGE, 10_000_000n, 'perpsDeposit');
    chooseMoneyAccount(id);
    // The savings earn while the user chooses the amount.
    await control.run('money-account', 'changeRate', { percent: 1 });
    await readSavings();
    wallet.pay.updateTransactionConfig({ transactionId: id, isMaxAmount: true });
    const { paymentToken, sourceAmounts } = wallet.pay.state.transactionData[id]!;
    expect(sourceAmounts).toMatchObject([{ sourceAmountRaw: paymentToken?.balanceRaw }]);
    await pay(id, 'relay');
    expect(await readSavings()).toBeLessThan(0.01);
    expect((await readExchange()) - traded).toBeGreaterThan(saved - 0.2);
  }, 60_000);
});
