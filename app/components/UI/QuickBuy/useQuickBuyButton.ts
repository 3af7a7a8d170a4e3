import { formatChainIdToCaip } from '@nembra/primitives';
import { useNavigation } from '@react-navigation/native';
import { useSelector } from 'react-redux';
import type { TokenButton, TokenPage } from '~/components/UI/TokenDetails';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { selectAllowedChainRanking } from '~/selectors/bridge';
import { selectIsOffline } from '~/selectors/connectivityController';
import { selectBasicFunctionalityEnabled } from '~/selectors/settings';
import { createQuickBuyNavDetails } from './createQuickBuyNavDetails';
import { isVorn } from './tokens/useTradeTokens';

/** Buys or sells the token of a page. VORN has a page of its own for that. */
export function useQuickBuyButton({ token, network, market }: TokenPage): TokenButton | undefined {
  const { navigate } = useNavigation<NavigationReference>();
  const chainId = formatChainIdToCaip(token.chainId);
  const isServed = useSelector(selectAllowedChainRanking).some((chain) => chain.chainId === chainId);
  const isAllowed = useSelector(selectBasicFunctionalityEnabled);
  const isOffline = useSelector(selectIsOffline);
  const { address, name, symbol, isStaked } = token;
  if (!isServed || !network.isInWallet || !symbol || isStaked) return undefined;

  const open = () => {
    if (isVorn({ symbol })) return navigate(RouteNames.VORN_SWAP, { direction: 'exchange' });
    navigate(
      ...createQuickBuyNavDetails({
        target: { tokenAddress: address, tokenSymbol: symbol, tokenName: name, chain: chainId },
        analyticsContext: { source: 'asset_details', marketCap: market.figures?.marketCap },
      }),
    );
  };
  return {
    label: strings('quick_buy.buy'),
    iconName: 'SwapVertical',
    isTrade: true,
    onPress: isAllowed && !isOffline ? open : undefined,
  };
}
