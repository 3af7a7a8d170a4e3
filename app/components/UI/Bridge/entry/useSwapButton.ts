import type { BridgeToken } from '@nembra/bridge-controller';
import { isNativeAddress, isNonEvmChainId, ZERO_ADDRESS } from '@nembra/primitives';
import { useSelector, useStore } from 'react-redux';
import type { TokenButton, TokenPage } from '~/components/UI/TokenDetails';
import type { ActiveABTestAssignment } from '~/core/ABTests';
import { strings } from '~/locales/i18n';
import { selectAssetsBySelectedAccountGroup } from '~/selectors/assets/assetList';
import { selectAllowedChainRanking } from '~/selectors/bridge';
import { selectIsOffline } from '~/selectors/connectivityController';
import type { RootState } from '~/store/types';
import {
  computeBuySourceToken,
  isExploreTokenDetailsSource,
  TokenDetailsSource,
  type TokenRecord,
} from '~/util/assets';
import { getSwapDestToken, normalizeTokenAddress, SwapBridgeNavigationLocation } from '~/util/swaps';
import { useSwapBridgeNavigation } from './useSwapBridgeNavigation';

type SwapAction = { token: TokenRecord; currentTokenBalance?: string; sourcePage?: string };

/** Opens a swap that sells the token if the user holds it, or buys it otherwise. */
export function useHandleOnSwap({ token, currentTokenBalance, sourcePage = 'MainView' }: SwapAction): () => void {
  const store = useStore<RootState>();
  const { goToSwaps } = useSwapBridgeNavigation({
    location: isExploreTokenDetailsSource(token.source)
      ? SwapBridgeNavigationLocation.TrendingExplore
      : SwapBridgeNavigationLocation.TokenView,
    sourcePage,
    transactionActiveAbTests: token.transactionActiveAbTests as ActiveABTestAssignment[] | undefined,
    skipLocationUpdate: token.source === TokenDetailsSource.Swap,
  });
  return () => {
    const current = toBridgeToken(token);
    const usualDest = getSwapDestToken(current.chainId, current.address);
    if (Number(currentTokenBalance ?? token.balance) > 0) return goToSwaps(current, usualDest);
    const assets = selectAssetsBySelectedAccountGroup(store.getState());
    const held = computeBuySourceToken(assets, current.chainId, token.address);
    if (held) goToSwaps(toBridgeToken(held), current);
    else goToSwaps(current, usualDest);
  };
}

export function useSwapButton({ token, network, balance }: TokenPage): TokenButton | undefined {
  const swap = useHandleOnSwap({ token, currentTokenBalance: balance.amount });
  const isOffline = useSelector(selectIsOffline);
  const isOffered = useSelector(
    (state: RootState) => selectAllowedChainRanking(state, [token.chainId]).length > 0 && network.isInWallet,
  );
  if (!isOffered || token.isStaked) return undefined;
  return {
    label: strings('asset_overview.swap_button'),
    iconName: 'Trade',
    onPress: isOffline ? undefined : swap,
    isTrade: true,
  };
}

/** The swap screens use one address for a native coin, whatever a list uses. */
function toBridgeToken({
  address,
  chainId,
  decimals = 18,
  symbol = '',
  name,
  image,
  ...rest
}: TokenRecord | BridgeToken): BridgeToken {
  const isCoin = ('isNative' in rest && rest.isNative) || isNativeAddress(address);
  return {
    address: isCoin && !isNonEvmChainId(chainId) ? ZERO_ADDRESS : normalizeTokenAddress(address, chainId),
    chainId,
    decimals: Number(decimals),
    symbol,
    name,
    image,
  };
}
