import { HandlerType } from '@nembra/moxel-utils';
import { type KeyringAccount, ORIGIN_NEMBRA } from '@nembra/primitives';
import { setCompletedOnboarding } from '~/actions/onboarding';
import { startAppWorld } from './startAppWorld';
import { startEngine } from './startEngine';

type Balances = Record<string, { amount: string }>;

/** Starts the wallet with the Moxels for non-EVM chains, and a simulated user who answers their dialogs. */
export async function startWalletMoxels() {
  const { world, control } = await startAppWorld();
  const wallet = await startEngine();
  const { ReduxService } = await import('~/core/redux/ReduxService');
  ReduxService.store.dispatch(setCompletedOnboarding(true));
  const { ApprovalController, KeyringController, MoxelController, MoxelInterfaceController } = wallet.Engine.context;
  const entropySource = KeyringController.state.keyrings[0]!.metadata.id;
  const user = {
    answer: true as boolean | 'leave',
    asked: [] as string[],
  };
  wallet.Engine.controllerMessenger.subscribe('ApprovalController:stateChange', () => {
    for (const { id, origin, type } of Object.values(ApprovalController.state.pendingApprovals)) {
      if (!type.startsWith('moxel_dialog') || user.answer === 'leave') continue;
      user.asked.push(JSON.stringify(MoxelInterfaceController.getInterface(origin, id).content));
      void MoxelInterfaceController.resolveInterface(origin, id, user.answer);
    }
  });

  /** Returns functions for the Moxel of one chain. */
  const open = (moxelId: string) => {
    const ask = <Result>(handler: HandlerType, method: string, params: object) =>
      MoxelController.handleRequest({
        moxelId,
        origin: ORIGIN_NEMBRA,
        handler,
        request: { method, params: params as never },
      }) as Promise<Result>;
    const keyring = <Result>(method: string, params: object) =>
      ask<Result>(HandlerType.OnKeyringRequest, `keyring_${method}`, params);
    return {
      ask,
      keyring,
      client: <Result>(method: string, params: object) => ask<Result>(HandlerType.OnClientRequest, method, params),
      createAccounts: (from: number, to: number) =>
        keyring<KeyringAccount[]>('createAccounts', {
          options: { type: 'bip44:derive-index-range', entropySource, range: { from, to } },
        }),
      balancesOf: ({ id }: KeyringAccount) => keyring<Balances>('getAccountBalances', { id }),
      historyOf: async ({ id }: KeyringAccount) =>
        (
          await keyring<{ data: Record<string, unknown>[] }>('listAccountTransactions', {
            id,
            pagination: { limit: 10 },
          })
        ).data,
    };
  };
  const stop = async () => {
    await wallet.Engine.destroyEngine();
    await world.stop();
  };
  return { wallet, user, open, control, stop };
}

export type WalletMoxel = ReturnType<Awaited<ReturnType<typeof startWalletMoxels>>['open']>;
