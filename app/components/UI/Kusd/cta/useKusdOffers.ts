/*
 * Combines the shown networks, the buyability of kUSD per chain and the user's convertible tokens
 * into the ways to get kUSD. The conversion flag empties the convertible tokens but leaves buying
 * untouched. Chain choice and payment token both derive from the selected chain, so they follow
 * the network filter.
 */
import { entriesOf, type Hex } from '@nembra/primitives';
import { useSelector } from 'react-redux';
import { getTokenBuyabilityKey, useTokensBuyability } from '~/components/UI/Ramp';
import { KUSD_CONVERSION_DEFAULT_CHAIN_ID, KUSD_TOKEN_ADDRESS_BY_CHAIN } from '~/constants/kusd';
import { useShownNetworks } from '~/hooks/useShownNetworks';
import { selectKusdConversionEnabledFlag } from '~/selectors/featureFlagController/kusd';
import { selectKusdConvertibleTokens } from '~/selectors/kusd';
import type { PayToken } from '~/selectors/payTokens';

/**
 * Built once for the module, so the buyability hook receives the same array on each render.
 */
const KUSD_TOKENS = entriesOf(KUSD_TOKEN_ADDRESS_BY_CHAIN).map(([chainId, address]) => ({ chainId, address }));
/**
 * One shared empty array keeps the reference stable while conversion is disabled.
 */
const NO_TOKENS: PayToken[] = [];

export type KusdOffers = ReturnType<typeof useKusdOffers>;

/** The ways to get kUSD that are available to the user. */
export function useKusdOffers() {
  const { onlyChainId, isAll } = useShownNetworks();
  const { buyabilityByTokenKey } = useTokensBuyability(KUSD_TOKENS);
  const isEnabled = useSelector(selectKusdConversionEnabledFlag);
  const held = useSelector(selectKusdConvertibleTokens);
  const convertibleTokens = isEnabled ? held : NO_TOKENS;
  const buyableChainIds = KUSD_TOKENS.flatMap((token) =>
    buyabilityByTokenKey[getTokenBuyabilityKey(token)] ? [token.chainId] : [],
  );
  // A single shown network whose id does not start with 0x gives null here, yet isPopularNetworks
  // stays false unless all are shown. The kUSD offer is then hidden instead of being treated as
  // one for several networks.
  const selectedChainId = onlyChainId?.startsWith('0x') ? (onlyChainId as Hex) : null;
  // Without a selected chain the first token is taken, so the result depends on the order in which
  // the selector lists them.
  const getPaymentTokenForSelectedNetwork = (): PayToken | undefined =>
    selectedChainId ? convertibleTokens.find(({ chainId }) => chainId === selectedChainId) : convertibleTokens[0];
  return {
    convertibleTokens,
    buyableChainIds,
    isKusdBuyableOnAnyChain: buyableChainIds.length > 0,
    /** The selected chain if kUSD can be bought there, else the default one, else any other. */
    buyChainId:
      [selectedChainId, KUSD_CONVERSION_DEFAULT_CHAIN_ID].find((id) => id && buyableChainIds.includes(id)) ??
      buyableChainIds[0] ??
      KUSD_CONVERSION_DEFAULT_CHAIN_ID,
    isPopularNetworks: isAll || !onlyChainId,
    selectedChainId,
    /** The most valuable convertible token on the networks that the list shows. */
    getPaymentTokenForSelectedNetwork,
  };
}
