import { type Hex, toHex } from '@nembra/primitives';
import type { AddTransactionOptions, TransactionMeta, TransactionParams } from '@nembra/transaction-controller';
import { testWallets } from 'local-world';
import { encodeFunctionData, erc20Abi } from 'viem';
import { vi } from 'vitest';

/** Starts the Engine on Node with the funded test wallet. Set `EXPO_PUBLIC_LOCAL_WORLD` first. */
export async function startEngine({ isNew = true } = {}) {
  const { EngineService } = await import('~/core/EngineService');
  const { Engine } = await import('~/core/Engine');
  const { addTransaction } = await import('~/util/transaction-controller');
  const { mnemonicPhraseToBytes } = await import('@nembra/keyring-controller');
  const { createStore } = await import('~/store/createStore');
  const { createWorkerSandboxes } = await import('@nembra/test-kit');
  const { sandboxHost } = await import('~/core/Moxels');
  const { ReduxService } = await import('~/core/redux/ReduxService');
  if (!ReduxService.hasStore) ReduxService.store = createStore();
  for (const method of ['log', 'error'] as const) vi.spyOn(console, method).mockReturnValue();
  // Without screens there are no web views, so the sandboxes run in workers.
  Object.assign(sandboxHost, createWorkerSandboxes());
  if (!(await EngineService.start())) throw new Error('The Engine did not start');
  const { recoveryPhrase, password } = testWallets.funded;
  const { KeyringController, RemoteFeatureFlagController } = Engine.context;
  if (isNew) await KeyringController.createNewVaultAndRestore(password, mnemonicPhraseToBytes(recoveryPhrase));
  else await KeyringController.submitPassword(password);
  await RemoteFeatureFlagController.updateRemoteFeatureFlags();

  const read = (id: string): TransactionMeta | undefined =>
    Engine.context.TransactionController.state.transactions.find((transaction) => transaction.id === id);
  return {
    Engine,
    read,
    add: (params: TransactionParams, options: Partial<AddTransactionOptions> = {}) =>
      addTransaction(params, { networkClientId: 'mainnet', origin: 'nembra', ...options }),
    /** Approves a request, and resolves when it has ended. */
    async approve(id: string): Promise<void> {
      await Engine.acceptPendingApproval(id, undefined, { waitForResult: true, handleErrors: false });
    },
  };
}

export type RunningWallet = Awaited<ReturnType<typeof startEngine>>;

export const tokenPayment = ({ from, token, to, units }: { from: Hex; token: Hex; to: Hex; units: bigint }) => ({
  from,
  to: token,
  value: toHex(0),
  data: encodeFunctionData({ abi: erc20Abi, functionName: 'transfer', args: [to, units] }),
});
