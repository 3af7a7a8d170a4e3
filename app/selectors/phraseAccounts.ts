import { toMultichainAccountWalletId } from '@nembra/account-tree-controller';
import { KeyringType, KeyringTypes } from '@nembra/keyring-controller';
import type { InternalAccount } from '@nembra/primitives';
import { useSelector } from 'react-redux';
import type { RootState } from '~/store/types';
import { selectInternalAccounts } from './accountsController';
import { selectAccountGroupWithInternalAccounts } from './accountTreeController';
import { createDeepEqualSelector } from './createDeepEqualSelector';
import { selectHDKeyrings } from './keyringController';

const MOXEL_TYPES: readonly string[] = [KeyringType.Moxel, KeyringTypes.moxel];

/** All accounts of a recovery phrase, on every kind of chain. */
export const getMoxelAccountsByKeyringId = createDeepEqualSelector(
  [selectInternalAccounts, (_state: RootState, keyringId: string) => keyringId],
  (accounts, keyringId): InternalAccount[] => accounts.filter(({ options }) => options.entropySource === keyringId),
);

/** The keyrings of recovery phrases. The addresses that Moxels have derived from a phrase are added after its own. */
export const selectHdKeyringsWithMoxelAccounts = createDeepEqualSelector(
  [selectHDKeyrings, selectInternalAccounts],
  (keyrings, accounts) =>
    keyrings.map((keyring) => {
      const made = accounts.filter(
        ({ options, metadata }) =>
          options.entropySource === keyring.metadata.id && MOXEL_TYPES.includes(metadata.keyring.type),
      );
      return { ...keyring, accounts: [...keyring.accounts, ...made.map(({ address }) => address)] };
    }),
);

export const useHdKeyringsWithMoxelAccounts = () => useSelector(selectHdKeyringsWithMoxelAccounts);

/** The keyring's index among those of recovery phrases; 0 for an unknown id. */
export const selectHdKeyringIndexByIdOrDefault = createDeepEqualSelector(
  [selectHDKeyrings, (_: RootState, keyringId: string | undefined) => keyringId],
  (keyrings, keyringId) =>
    Math.max(
      0,
      keyrings.findIndex(({ metadata }) => metadata.id === keyringId),
    ),
);

export const selectAccountGroupsByKeyringId = createDeepEqualSelector(
  [selectAccountGroupWithInternalAccounts, (_: RootState, keyringId: string) => keyringId],
  (groups, keyringId) => groups.filter(({ id }) => id.startsWith(`${toMultichainAccountWalletId(keyringId)}/`)),
);
