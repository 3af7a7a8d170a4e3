import { formatChainIdToDec, SolScope, ZERO_ADDRESS } from '@nembra/primitives';
import { createWorkerSandboxes } from '@nembra/test-kit';
import { testWallets } from 'local-world';
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { setCompletedOnboarding } from '~/actions/onboarding';
import { ReduxService } from '~/core/redux/ReduxService';
import { startTrader, type Trader } from '~/test/startTrader';

let trader: Trader;
beforeAll(async () => {
  for (const method of ['log', 'error', 'warn'] as const) vi.spyOn(console, method).mockReturnValue();
  trader = await startTrader();
  const { sandboxHost } = await import('~/core/Moxels');
  Object.assign(sandboxHost, createWorkerSandboxes(), { isDrawn: () => true });
  await trader.begin();
  ReduxService.store.dispatch(setCompletedOnboarding(true));
  const { bringMoxelAccountsUpToDate } = await import('~/core/MoxelAccounts');
  await bringMoxelAccountsUpToDate();
});
afterAll(() => trader?.stop());

it("takes coins from Solana to Ethereum, signed by the account's own Moxel", async () => {
  const { AccountsController, BridgeStatusController } = trader.Engine.context;
  const address = testWallets.funded.solana;
  expect(AccountsController.getAccountByAddress(address)).toBeTruthy();
  const before = await trader.balanceOf(ZERO_ADDRESS);
  const [quote] = await trader.quote({
    // The swap screen uses this format.
    srcChainId: String(formatChainIdToDec(SolScope.Mainnet)),
    destChainId: '1',
    walletAddress: address,
    destWalletAddress: trader.wallet,
    srcTokenAddress: ZERO_ADDRESS,
    destTokenAddress: ZERO_ADDRESS,
    srcTokenAmount: '2000000000',
  });
  expect(quote).toMatchObject({ nonEvmFeesInNative: '0.000005' });
  await BridgeStatusController.submitTx(address, quote!, false);
  await expect
    .poll(() => trader.history().map(({ status }) => status.status), { timeout: 60_000 })
    .toEqual(['COMPLETE']);
  expect((await trader.balanceOf(ZERO_ADDRESS)) - before).toBe(BigInt(quote!.quote.destTokenAmount));
});

it('swaps SOL for dollars and back within Solana', async () => {
  const { BridgeStatusController, MultichainBalancesController } = trader.Engine.context;
  const address = testWallets.funded.solana;
  const chainId = String(formatChainIdToDec(SolScope.Mainnet));
  const dollar = 'EPjFWdd5AufqSSqeM2qN1xzybapC8G4wEGGkZwyTDt1v';
  const readDollars = () => {
    const balances = Object.values(MultichainBalancesController.state.balances);
    return Number(balances.map((held) => held[`${SolScope.Mainnet}/token:${dollar}`]?.amount).find(Boolean) ?? 0);
  };
  const swap = async (srcTokenAddress: string, destTokenAddress: string, srcTokenAmount: string) => {
    const [quote] = await trader.quote({
      ...{ srcChainId: chainId, destChainId: chainId, walletAddress: address, destWalletAddress: address },
      ...{ srcTokenAddress, destTokenAddress, srcTokenAmount },
    });
    await BridgeStatusController.submitTx(address, quote!, false);
    await expect.poll(() => trader.history().at(-1)?.status.status, { timeout: 60_000 }).toBe('COMPLETE');
    return Number(quote!.quote.destTokenAmount);
  };
  await expect.poll(readDollars).toBeGreaterThan(0);
  const before = readDollars();
  const bought = (await swap(ZERO_ADDRESS, dollar, '1000000000')) / 1e6;
  await expect.poll(readDollars).toBeCloseTo(before + bought, 6);
  await swap(dollar, ZERO_ADDRESS, '50000000');
  await expect.poll(readDollars).toBeCloseTo(before + bought - 50, 6);
});
