/*
 * Finds the symbol of a payment's token: a constant for kUSD, otherwise a search by address among
 * the selected account group's assets on the payment's chain. The result is undefined when the
 * transaction names no chain or token, or when the assets do not include it.
 */
import { isSameHex } from '@nembra/primitives';
import type { TransactionMeta } from '@nembra/transaction-controller';
import { useSelector } from 'react-redux';
import { KUSD_TOKEN } from '~/constants/kusd';
import { selectAssetsBySelectedAccountGroup } from '~/selectors/assets/assetList';
import type { RootState } from '~/store/types';
import { isKusdToken } from '~/util/assets';

/** Symbol of the token that paid for a transaction, or that it delivered. */
export function usePaySymbol({ nembraPay }: TransactionMeta): string | undefined {
  const { chainId, tokenAddress } = nembraPay ?? {};
  return useSelector((state: RootState) => {
    if (!chainId || !tokenAddress) return undefined;
    // Checked before the search, so kUSD has its symbol even when the asset list lacks it.
    if (isKusdToken(tokenAddress)) return KUSD_TOKEN.symbol;
    return selectAssetsBySelectedAccountGroup(state)[chainId]?.find(({ address }) => isSameHex(address, tokenAddress))
      ?.symbol;
  });
}
