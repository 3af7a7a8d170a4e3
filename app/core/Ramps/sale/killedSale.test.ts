/*
 * Sells tokens through a local provider and chain, and takes a snapshot of the phone after each
 * file write while the payment is being sent. It then starts the wallet from the snapshots around
 * and after the payment and tries to send again. Each attempt must be refused, and the chain must
 * show one payment of the exact amount. The chain's own count decides whether the crypto has left,
 * not the app's records.
 */
import type { Quote } from '@nembra/on-ramp-sdk';
import type { Hex } from '@nembra/primitives';
import { type connectToChain, type LocalWorld, testWallets, tokens } from 'local-world';
import { erc20Abi, parseUnits } from 'viem';
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { addFiatOrder } from '~/actions/fiatOrders';
import { ReduxService } from '~/core/redux/ReduxService';
import { pressProviderButton } from '~/test/pressProviderButton';
import { startAppWorld } from '~/test/startAppWorld';

const LUSD = `/currencies/crypto/1/${tokens.dollar.address.toLowerCase()}`;
const from = testWallets.funded.addresses[0].toLowerCase() as Hex;
const { password } = testWallets.funded;

let world: LocalWorld;
let chain: ReturnType<typeof connectToChain>;
// These modules read the build settings, so they are loaded after the local back ends have their address.
let ramps: typeof import('..');
let app: typeof import('~/test/startWallet') & typeof import('~/test/phoneSnapshot') & typeof import('~/core/Engine');
let auth: typeof import('~/core/Authentication');
let disk: typeof import('~/platform/file-storage');

beforeAll(async () => {
  ({
    world,
    chains: [chain],
  } = await startAppWorld(1));
  for (const method of ['log', 'error'] as const) vi.spyOn(console, method).mockReturnValue();
  ramps = await import('..');
  auth = await import('~/core/Authentication');
  disk = await import('~/platform/file-storage');
  app = {
    ...(await import('~/test/startWallet')),
    ...(await import('~/test/phoneSnapshot')),
    ...(await import('~/core/Engine')),
  };
});
afterAll(() => world.stop());

/**
 * Counts the account's transactions on the chain, so a rise means that a payment has left,
 * whatever the app has stored.
 */
const countSent = () => chain.getTransactionCount({ address: from });
const transactions = () => app.Engine.context.TransactionController.state.transactions;

/**
 * Goes through the sale up to the point where the provider waits for the crypto, and stores the
 * order as the app would.
 */
async function agreeOnSale() {
  const regions = await ramps.SDK.regions();
  const selection = ['/regions/us-ny', ['/payments/bank-transfer'], LUSD, '/currencies/fiat/usd', 12.5, from] as const;
  const { quotes } = await regions.getSellQuotes(...selection);
  const quote = quotes.find((one): one is Quote => !one.error && one.provider.id === '/providers/cashout');
  const widget = await (await quote!.sell!()).createWidget('https://wallet.example/callback');
  const callback = await pressProviderButton('pay', widget!.url);
  const order = await (await ramps.SDK.orders()).getSellOrderFromCallback(quote!.provider.id, callback, from);
  // `account` must be the wallet's address, because `sendSaleTransaction` refuses an order whose
  // account differs from the sender.
  ReduxService.store.dispatch(addFiatOrder({ ...ramps.aggregatorOrderToFiatOrder(order!), account: from }));
  return { id: order!.id, depositWallet: order!.depositWallet as Hex };
}

/** Presses Send, and then Confirm as soon as it appears. */
async function send(id: string): Promise<string | undefined> {
  // `add` returns once the transaction is recorded, so the unapproved record can be looked up
  // right after it.
  const sending = ramps.sendSaleTransaction(id, async (add) => {
    await add();
    const { id: transactionId } = transactions().find(({ status }) => status === 'unapproved')!;
    // Not awaited, because the outcome arrives through `sending`. The empty catch keeps a
    // rejection from going unhandled.
    void app.Engine.acceptPendingApproval(transactionId).catch(() => undefined);
  });
  return sending;
}

it('killed at any moment after Confirm, the crypto of a sale is sent once', async () => {
  const first = await app.startSignedInWallet();
  const { id, depositWallet } = await agreeOnSale();
  const sentBefore = await countSent();
  // Taken before sending starts, so the list holds at least one snapshot from before the payment.
  const killed = [{ ...(await app.takeSnapshot()), hasLeft: false }];
  const { write } = disk.fileStorage;
  // The real write finishes first, so each snapshot contains it.
  const writing = vi.spyOn(disk.fileStorage, 'write').mockImplementation(async (...given) => {
    await write(...given);
    // Read before the snapshot is taken, so `hasLeft` means that the payment was already on the
    // chain at that time.
    const hasLeft = (await countSent()) > sentBefore;
    killed.push({ ...(await app.takeSnapshot()), hasLeft });
  });
  await send(id);
  await first.stop();
  writing.mockRestore();
  await vi.waitFor(async () => expect(await countSent()).toBe(sentBefore + 1));

  // The last snapshot before the payment is the state of a phone that dies right after it.
  const last = killed.findLastIndex(({ hasLeft }) => !hasLeft);
  // With the flags false, false, true, true, `last` is 1 and the snapshots 1 to 3 are tried.
  for (const snapshot of killed.slice(last)) {
    await app.restoreSnapshot(snapshot);
    const next = await app.startWallet();
    await auth.Authentication.unlockWallet({ password });
    // The refusal may come from the stored transaction or from the later look at the order and the
    // chain; both give this obstacle.
    await expect(send(id)).rejects.toMatchObject({ obstacle: 'already_sent' });
    await next.stop();
  }
  // The attempts after each restart must not have added a transaction.
  expect(await countSent()).toBe(sentBefore + 1);
  const arrived = await chain.readContract({
    address: tokens.dollar.address,
    abi: erc20Abi,
    functionName: 'balanceOf',
    args: [depositWallet],
  });
  // 12.5 tokens with 6 decimals are 12,500,000 units; a second payment would have doubled that.
  expect(arrived).toBe(parseUnits('12.5', 6));
}, 180_000);
