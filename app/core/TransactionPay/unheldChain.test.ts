/*
 * Checks that a deposit on Polygon, where the wallet holds nothing, still gets a card quote. The
 * test adds the transaction, sets an amount and the card, and waits for the quote; it approves and
 * pays nothing.
 */
import type { Hex } from '@nembra/primitives';
import { POLYGON_USDCE } from '@nembra/transaction-pay-controller';
import { type LocalWorld, testWallets } from 'local-world';
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { startAppWorld } from '~/test/startAppWorld';
import { tokenPayment } from '~/test/startEngine';
import { type Payer, startPayer } from '~/test/startPayer';

const from = testWallets.funded.addresses[0].toLowerCase() as Hex;

let world: LocalWorld;
let wallet: Payer;
beforeAll(async () => {
  const started = await startAppWorld(1, 137);
  ({ world } = started);
  // Leaves a provider whose checkout is a page.
  await started.control.run('flags', 'override', { flag: 'moneyHeadlessAllProviders', value: true });
  await started.control.run('on-ramp', 'failProvider', { provider: 'transak-native', isFailing: true });
  // Started after the flag and the provider are set, so that the wallet meets both from the
  // beginning.
  wallet = await startPayer();
  await wallet.RampsController.init();
});
afterAll(async () => {
  await wallet?.stop();
  await world.stop();
});

it('a card can pay on a chain where the wallet has nothing yet', async () => {
  const to: Hex = '0x00000000000000000000000000000000000b0016';
  const payment = tokenPayment({ from, token: POLYGON_USDCE.address, to, units: 50_000_000n });
  // 0x89 is 137, the second chain that startAppWorld was given.
  const networkClientId = wallet.NetworkController.findNetworkClientIdByChainId('0x89');
  const id = await wallet.add(payment, { networkClientId, type: 'predictDeposit' });
  wallet.pay.updateFiatPayment({
    transactionId: id,
    callback: (purchase) =>
      Object.assign(purchase, { amountFiat: '50', selectedPaymentMethodId: '/payments/debit-credit-card' }),
  });
  // The lengths must match too, so the card quote has to be the only one.
  await vi.waitFor(
    () =>
      expect(wallet.pay.state.transactionData[id]).toMatchObject({ isLoading: false, quotes: [{ strategy: 'fiat' }] }),
    30_000,
  );
});
