import { findKeyringOfAccount, type KeyringEntry } from '@nembra/keyring-controller';
import type { InternalAccount } from '@nembra/primitives';
import { useMemo } from 'react';
import { useSelector } from 'react-redux';
import { preinstalledMoxels } from '~/constants/preinstalledMoxels';
import { selectInternalAccountsById } from '~/selectors/accountsController';
import { selectKeyrings } from '~/selectors/keyringController';
import type { RootState } from '~/store/types';

/** The id of the keyring whose recovery phrase the account comes from. Throws when no keyring holds the account. */
export function useKeyringId(account: InternalAccount): string {
  const keyrings = useSelector(selectKeyrings);
  const keyringId = useMemo(() => findKeyringId(account, keyrings), [account, keyrings]);
  if (!keyringId) throw new Error('[useKeyringId] - Keyring not found');
  return keyringId;
}

/**
 * Undefined as soon as the account's keys are gone (after a removal or a lock), which is before its record is deleted.
 */
export function useHeldAccount(accountId: string | undefined): InternalAccount | undefined {
  return useSelector((state: RootState) => {
    const account = selectInternalAccountsById(state)[accountId ?? ''];
    return account && findKeyringId(account, selectKeyrings(state)) ? account : undefined;
  });
}

function findKeyringId({ address, metadata, options }: InternalAccount, keyrings: readonly KeyringEntry[]) {
  const isOfWalletMoxel = preinstalledMoxels.some(({ moxelId }) => moxelId === metadata.moxel?.id);
  if (isOfWalletMoxel && typeof options.entropySource === 'string') return options.entropySource;
  return findKeyringOfAccount(keyrings, address)?.metadata.id;
}
