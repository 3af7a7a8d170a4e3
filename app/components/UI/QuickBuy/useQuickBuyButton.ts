import { formatChainIdToCaip } from '@nembra/primitives';
import { useNavigation } from '@react-navigation/native';
import { useSelector } from 'react-redux';
import { useSwapBridgeNavigation } from '~/components/UI/Bridge';
import type { TokenButton, TokenPage } from '~/components/UI/TokenDetails';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { selectAllowedChainRanking } from '~/selectors/bridge';
import { selectIsOffline } from '~/selectors/connectivityController';
import { selectBasicFunctionalityEnabled } from '~/selectors/settings';
import { SwapBridgeNavigationLocation } from '~/util/swaps';
import { createQuickBuyNavDetails } from './createQuickBuyNavDetails';
import { isVorn } from './tokens/useTradeTokens';

/** The button that buys or sells the token of a page. VORN has its own screen for that. */
export function useQuickBuyButton({ token, network, market }: TokenPage): TokenButton | undefined {
  const { navigate } = useNavigation<NavigationReference>();
  const { goToSwaps } = useSwapBridgeNavigation({
    location: SwapBridgeNavigationLocation.TokenView,
    sourcePage: 'QuickBuy',
    destToken: {
      address: token.address,
      chainId: token.chainId,
      symbol: token.symbol ?? '',
      decimals: token.decimals ?? 0,
    },
  });
  const chainId = formatChainIdToCaip(token.chainId);
  const isServed = useSelector(selectAllowedChainRanking).some((chain) => chain.chainId === chainId);
  const isAllowed = useSelector(selectBasicFunctionalityEnabled);
  const isOffline = useSelector(selectIsOffline);
  const { address, name, symbol, isStaked } = token;
  if (!isServed || !network.isInWallet || !symbol || isStaked) return undefined;

  const open = () => {
    if (isVorn({ symbol })) return goToSwaps();
    navigate(
      ...createQuickBuyNavDetails({
        target: {
          tokenAddress: address,
          tokenSymbol: symbol,
          tokenName: name,
          tokenDecimals: token.decimals,
          chain: chainId,
        },
        analyticsContext: { source: 'asset_details', marketCap: market.figures?.marketCap },
      }),
    );
  };
  return {
    label: strings('quick_buy.buy'),
    iconName: 'Add',
    isTrade: true,
    onPress: isAllowed && !isOffline ? open : undefined,
  };
}
