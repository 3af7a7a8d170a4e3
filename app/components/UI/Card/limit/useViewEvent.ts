import type { BridgeToken } from '@nembra/bridge-controller';
import { type CardFundingToken, caipChainIdToNetwork, TIVRA_CAIP_CHAIN_ID } from '@nembra/card-controller';
import { getHexEvmChainId } from '@nembra/primitives';
import { useEffect, useRef } from 'react';
import { useSelector } from 'react-redux';
import { useTokensWithBalance } from '~/hooks/useTokensWithBalance';
import { selectCardActiveProviderId } from '~/selectors/cardController';
import { selectEvmNetworkConfigurationsByChainId } from '~/selectors/networkController';
import { CardScreens } from '~/util/card';
import { trackCardEvent } from '../util/trackCardButton';

const CARD_CHAINS = Object.keys(caipChainIdToNetwork);
const toKey = (chainId: string, address: string) => `${getHexEvmChainId(chainId) ?? chainId}:${address.toLowerCase()}`;

/** Reports once which funds the viewer of the limit screen has. */
export function useViewEvent({
  flow,
  tokens,
}: {
  flow: string | undefined;
  tokens: readonly CardFundingToken[];
}): void {
  const providerId = useSelector(selectCardActiveProviderId);
  const networks = useSelector(selectEvmNetworkConfigurationsByChainId);
  const onCardChains = useTokensWithBalance({ chainIds: CARD_CHAINS });
  const inWallet = useTokensWithBalance({ chainIds: Object.keys(networks) });
  const isSent = useRef(false);

  useEffect(() => {
    if (isSent.current || tokens.length === 0) return;
    isSent.current = true;
    const fundingKeys = new Set(tokens.map(({ caipChainId, address }) => toKey(caipChainId, address)));
    const tivra = getHexEvmChainId(TIVRA_CAIP_CHAIN_ID);
    const kusd = onCardChains.find(({ symbol, chainId }) => symbol.toUpperCase() === 'KUSD' && chainId === tivra);
    const top = findDearest(inWallet);
    trackCardEvent('CARD_VIEWED', providerId, {
      screen: flow === 'enable' ? CardScreens.ENABLE_TOKEN : CardScreens.SPENDING_LIMIT,
      flow,
      kusd_tivra_balance: kusd?.tokenFiatAmount ?? 0,
      top_card_chain_asset:
        findDearest(onCardChains.filter(({ chainId, address }) => fundingKeys.has(toKey(chainId, address))))?.assetId ??
        null,
      top_wallet_chain_asset: top?.assetId ?? null,
      top_wallet_asset_balance: top?.tokenFiatAmount ?? 0,
    });
  }, [flow, tokens, providerId, onCardChains, inWallet]);
}

/** The lists are sorted by value, the highest first. */
const findDearest = (tokens: readonly BridgeToken[]) =>
  tokens.find(({ address, tokenFiatAmount }) => address && (tokenFiatAmount ?? 0) > 0);
