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
}, 120_000);
afterAll(() => trader?.stop());

it("takes coins from Solana to Ethereum, signed by the account's own Moxel", async () => {
  const { AccountsController, BridgeStatusController } = trader.Engine.context;
  const address = testWallets.funded.solana;
  expect(AccountsController.getAccountByAddress(address)).toBeTruthy();
  const before = await trader.balanceOf(ZERO_ADDRESS);
  const [quote] = await trader.quote({
    // As the swap screen writes it.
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
}, 120_000);
