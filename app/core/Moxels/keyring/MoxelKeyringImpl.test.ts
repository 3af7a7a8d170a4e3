import type { AccountsControllerActions } from '@nembra/accounts-controller';
import type { KeyringControllerActions } from '@nembra/keyring-controller';
import { sampleAccount, TestRootMessenger } from '@nembra/test-kit';
import { expect, it, vi } from 'vitest';
import { MoxelKeyringImpl } from './MoxelKeyringImpl';
import { getLegacyMoxelKeyringBuilderMessenger } from './messenger';

it('lets no Moxel claim an account of the user, nor have it removed', async () => {
  const root = new TestRootMessenger<AccountsControllerActions | KeyringControllerActions, never>();
  const remove = vi.fn();
  root.answer({
    'AccountsController:listMultichainAccounts': () => [sampleAccount],
    'KeyringController:removeAccount': remove,
  });
  const owner = new MoxelKeyringImpl(getLegacyMoxelKeyringBuilderMessenger(root as never));
  const address = sampleAccount.address.toLowerCase();
  const strange = { id: crypto.randomUUID(), address: '0x90F79bf6EB2c4f870365E785982E1f101E93b906' };
  await owner.assertAccountCanBeUsed({ ...sampleAccount, ...strange });
  for (const copied of [{ id: sampleAccount.id }, { address }]) {
    const offer = owner.assertAccountCanBeUsed({ ...sampleAccount, ...strange, ...copied });
    await expect(offer).rejects.toThrow('already exists');
  }
  const removal = owner.removeAccount({ address, moxelId: 'npm:thief', decide: async () => {} });
  await expect(removal).rejects.toThrow("not the Moxel's own");
  expect(remove).not.toHaveBeenCalled();
});
