import { KeyringType, KeyringTypes } from '@nembra/keyring-controller';
import { sampleAccount, sampleSolanaAccount } from '@nembra/test-kit';
import { expect, it } from 'vitest';
import type { RootState } from '~/store/types';
import { getMoxelAccountsByKeyringId, selectHdKeyringsWithMoxelAccounts } from './phraseAccounts';

const account = (id: string, type: string, entropySource?: string) => {
  const { metadata, ...sample } = type === KeyringTypes.hd ? sampleAccount : sampleSolanaAccount;
  const options = entropySource ? { entropySource } : {};
  return { ...sample, id, address: id, options, metadata: { ...metadata, keyring: { type } } };
};

it('finds the accounts of a recovery phrase', () => {
  const keyrings = ['one', 'two'].map((id) => ({
    type: KeyringTypes.hd,
    accounts: [`hd-${id}`],
    metadata: { id, name: '' },
  }));
  const accounts = [
    account('hd-one', KeyringTypes.hd, 'one'),
    account('sol-one', KeyringType.Moxel, 'one'),
    account('older-one', KeyringTypes.moxel, 'one'),
    account('keeper', KeyringType.Moxel),
  ];
  const state = {
    engine: {
      backgroundState: {
        KeyringController: { keyrings },
        AccountsController: {
          internalAccounts: { accounts: Object.fromEntries(accounts.map((one) => [one.id, one])) },
        },
      },
    },
  } as unknown as RootState;
  expect(getMoxelAccountsByKeyringId(state, 'one').map(({ id }) => id)).toEqual(['hd-one', 'sol-one', 'older-one']);
  expect(getMoxelAccountsByKeyringId(state, 'three')).toEqual([]);
  expect(selectHdKeyringsWithMoxelAccounts(state).map((keyring) => keyring.accounts)).toEqual([
    ['hd-one', 'sol-one', 'older-one'],
    ['hd-two'],
  ]);
});
