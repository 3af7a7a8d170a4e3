import type { InputAnswer } from '@nembra/keyring-records';
import type { CaipAssetType, InternalAccount } from '@nembra/primitives';
import { useCallback } from 'react';
import { useSendContext } from '../SendContext';
import { validateAmountMultichain } from './requests';

/** Returns the same function as long as the asset and the account do not change. */
export function useMoxelAmountOnInput(): { validateAmountWithMoxel(value: string): Promise<InputAnswer> } {
  const { asset, fromAccount } = useSendContext();
  const assetId = asset?.address as CaipAssetType | undefined;
  const validateAmountWithMoxel = useCallback(
    (value: string) =>
      validateAmountMultichain(fromAccount as InternalAccount, { value, accountId: fromAccount?.id, assetId }),
    [assetId, fromAccount],
  );
  return { validateAmountWithMoxel };
}
