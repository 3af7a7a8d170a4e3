import { AccountCreationType } from '@nembra/keyring-controller';
import type { KeyringAccount } from '@nembra/primitives';
import { TRON_WALLET_MOXEL_ID as moxelId } from '~/constants/preinstalledMoxels';

/** Adds the first Tron account to a wallet without screens, with the preinstalled Moxel. */
export async function addTronAccount(): Promise<string> {
  const { Engine } = await import('~/core/Engine');
  const { ReduxService } = await import('~/core/redux/ReduxService');
  const { setCompletedOnboarding } = await import('~/actions/onboarding');
  const { sandboxHost } = await import('~/core/Moxels');
  const { createWorkerSandboxes } = await import('@nembra/test-kit');
  ReduxService.store.dispatch(setCompletedOnboarding(true));
  // Without screens there are no web views, so the sandboxes run in workers.
  Object.assign(sandboxHost, createWorkerSandboxes());
  await Engine.controllerMessenger.call('MoxelAccountService:ensureReady', moxelId);
  const { KeyringController } = Engine.context;
  const entropySource = KeyringController.state.keyrings[0]!.metadata.id;
  const [account] = (await KeyringController.withKeyringV2(
    { filter: (keyring: object) => (keyring as { moxelId?: string }).moxelId === moxelId },
    ({ keyring }) =>
      keyring.createAccounts({ type: AccountCreationType.Bip44DeriveIndex, entropySource, groupIndex: 0 }),
  )) as [KeyringAccount];
  return account.address;
}
