import type { Hex } from '@nembra/primitives';
import type { AddTransactionOptions, TransactionMeta, TransactionParams } from '@nembra/transaction-controller';
import { testWallets, tokens } from 'local-world';
import { expect, vi } from 'vitest';
import { tokenPayment } from './startEngine';

const from = testWallets.funded.addresses[0].toLowerCase() as Hex;

/**
 * Starts the wallet on Node with prices and balances for the pay features. With `isNew` false, it continues with the
 * previous wallet's data.
 */
export async function startPayer({ isNew = true } = {}) {
  const { startSignedInWallet, startWallet } = await import('./startWallet');
  const { Authentication } = await import('~/core/Authentication');
  const { Engine } = await import('~/core/Engine');
  const { addTransaction } = await import('~/util/transaction-controller');
  const { stop } = await (isNew ? startSignedInWallet() : startWallet());
  if (!isNew) await Authentication.unlockWallet({ password: testWallets.funded.password });
  const { context } = Engine;
  context.NetworkEnablementController.enableNetwork('0x1');
  await context.RemoteFeatureFlagController.updateRemoteFeatureFlags();
  const isKnown = () => {
    const { currencyRates, tokenBalances } = context.AssetsController.getStateForTransactionPay();
    return Boolean(currencyRates.ETH?.usdConversionRate && tokenBalances[from]?.['0x1']?.[tokens.coin.address]);
  };
  // After a failed request, which a busy machine can cause, the wallet waits for a minute before it asks for prices again.
  await vi.waitFor(() => expect(isKnown()).toBe(true), 90_000);

  const read = (id: string) => context.TransactionController.state.transactions.find((one) => one.id === id);
  const pay = context.TransactionPayController;
  const add = async (params: TransactionParams, options: Partial<AddTransactionOptions> = {}): Promise<string> => {
    const added = await addTransaction(params, { networkClientId: 'mainnet', origin: 'nembra', ...options });
    return added.transactionMeta.id;
  };
  return {
    ...context,
    pay,
    stop,
    read,
    add,
    /** Adds a payment of US dollars on Arbitrum, where the account has none. */
    addDeposit: ({ to, token, units }: { to: Hex; token: Hex; units: bigint }): Promise<string> =>
      add(tokenPayment({ from, token, to, units }), { networkClientId: 'arbitrum-mainnet', type: 'predictDeposit' }),
    /** Selects the payment token, and returns the payment data with its quotes. */
    async payWith(transactionId: string, tokenAddress: Hex, strategy = 'relay') {
      pay.updatePaymentToken({ transactionId, tokenAddress, chainId: '0x1' });
      const quoted = { isLoading: false, quotes: [{ strategy }] };
      await vi.waitFor(() => expect(pay.state.transactionData[transactionId]).toMatchObject(quoted), 30_000);
      return pay.state.transactionData[transactionId]!;
    },
    /** Approves the transaction, and resolves when the confirmation screen could close. */
    approve: (id: string) =>
      Engine.acceptPendingApproval(id, undefined, { waitForResult: true, handleErrors: false }) as Promise<unknown>,
    settle: (id: string, end: object) =>
      vi.waitFor(() => expect(read(id)).toMatchObject(end), { timeout: 30_000, interval: 50 }),
    subscribe: (onAdded: (transaction: TransactionMeta) => void) =>
      Engine.controllerMessenger.subscribe('TransactionController:unapprovedTransactionAdded', onAdded),
  };
}

export type Payer = Awaited<ReturnType<typeof startPayer>>;
