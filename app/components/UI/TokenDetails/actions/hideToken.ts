import { getHexEvmChainId } from '@nembra/primitives';
import { announceHiddenToken, ignoreEvmToken, removeNonEvmToken } from '~/components/UI/Tokens';
import { selectSelectedInternalAccountByScope } from '~/selectors/accountTreeController';
import type { RootState } from '~/store/types';
import type { TokenRecord } from '~/util/assets';
import { AppLogger } from '~/util/logger';

/** Removes the token from lists and totals, and confirms it only after success. Never throws. */
export async function hideToken({ address, chainId, symbol }: TokenRecord, state: RootState): Promise<void> {
  try {
    const hexChainId = getHexEvmChainId(chainId);
    if (hexChainId) await ignoreEvmToken(address, hexChainId);
    else {
      const selectInternalAccountByScope = selectSelectedInternalAccountByScope(state);
      const isHidden = await removeNonEvmToken({
        tokenAddress: address,
        tokenChainId: chainId,
        selectInternalAccountByScope,
      });
      if (!isHidden) return;
    }
    announceHiddenToken({ address, chainId, symbol: symbol || null, location: 'token_details' });
  } catch (error) {
    AppLogger.error(error, 'MoreTokenActionsMenu: Failed to hide token!');
  }
}
