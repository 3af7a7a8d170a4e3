import { getHexEvmChainId, getNativeTokenAddress, keysOf, parseCaipAssetType } from '@nembra/primitives';
import { useCallback, useMemo } from 'react';
import { useSelector } from 'react-redux';
import { createSelector } from 'reselect';
import { NATIVE_DECIMALS } from '~/constants/tokens';
import { selectAssetsInfo } from '~/selectors/assets/assetsState';
import { selectVouchedAssetIds } from '~/selectors/assets/vouchedAssets';
import { selectEvmNetworkConfigurationsByChainId } from '~/selectors/networkController';
import type { PayToken } from '~/selectors/payTokens';
import { isTestNet } from '~/util/networks';
import { isMatchingPayToken, isTokenBlocked, type PayTokenReference } from '~/util/pay';
import { useTransactionPayRequiredTokens } from '../state/payData';
import { useTransactionPayBlockedTokens } from '../state/payState';
import { useTransactionPayAvailableTokens } from './useTransactionPayAvailableTokens';

const NOT_HELD = { balance: '0' };

/** The native coins of all networks, and the verified tokens on them. */
const selectKnownTokens = createSelector(
  [selectEvmNetworkConfigurationsByChainId, selectAssetsInfo, selectVouchedAssetIds],
  (networks, assetsInfo, vouchedAssetIds): PayToken[] => {
    const coins = Object.values(networks).map(({ chainId, nativeCurrency: symbol }) => ({
      ...NOT_HELD,
      address: getNativeTokenAddress(chainId),
      chainId,
      symbol,
      name: symbol,
      decimals: NATIVE_DECIMALS,
      isNative: true,
    }));
    const tokens = keysOf(assetsInfo).flatMap((id): PayToken[] => {
      const { assetNamespace, assetReference, chainId } = parseCaipAssetType(id);
      const hexChainId = getHexEvmChainId(chainId);
      const info = assetsInfo[id];
      if (assetNamespace !== 'erc20' || !hexChainId || !networks[hexChainId] || !info || !vouchedAssetIds.has(id))
        return [];
      const { decimals, image, name, symbol } = info;
      const address = assetReference as PayToken['address'];
      return [{ ...NOT_HELD, address, chainId: hexChainId, symbol, name, decimals, image, isNative: false }];
    });
    return [...coins, ...tokens].filter(({ chainId }) => !isTestNet(chainId));
  },
);

/** Returns a function that tells whether a withdrawal can be received in a token. Unverified tokens are excluded. */
export function useWithdrawTokenFilter(): (token: PayTokenReference) => boolean {
  const known = useSelector(selectKnownTokens);
  const blocked = useTransactionPayBlockedTokens();
  const delivered = useTransactionPayRequiredTokens();
  return useCallback(
    (token) =>
      (delivered?.some((own) => isMatchingPayToken(own, token)) ?? false) ||
      (!isTokenBlocked(token, blocked) && known.some((other) => isMatchingPayToken(other, token))),
    [known, blocked, delivered],
  );
}

/** The tokens in which a withdrawal can be received. Those that the user already holds come first. */
export function useWithdrawTokens(): PayToken[] {
  const known = useSelector(selectKnownTokens);
  const { availableTokens } = useTransactionPayAvailableTokens();
  const mayArrive = useWithdrawTokenFilter();
  return useMemo(() => {
    const others = known.filter((token) => !availableTokens.some((held) => isMatchingPayToken(held, token)));
    return [...availableTokens, ...others].filter(mayArrive);
  }, [known, availableTokens, mayArrive]);
}
