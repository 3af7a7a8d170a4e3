import type { Hex } from '@nembra/primitives';

/** `BUY` purchases kUSD with fiat, `GET` converts tokens that the wallet holds. */
export const BUY_GET_KUSD_CTA_VARIANT = { BUY: 'buy', GET: 'get' } as const;
export type BuyGetKusdCtaVariant = (typeof BUY_GET_KUSD_CTA_VARIANT)[keyof typeof BUY_GET_KUSD_CTA_VARIANT];

export type CtaDecision = {
  shouldShowCta: boolean;
  showNetworkIcon: boolean;
  /** Null when the list shows several networks. */
  selectedChainId: Hex | null;
  isEmptyWallet: boolean;
  variant: BuyGetKusdCtaVariant | null;
};

export type CtaInputs = {
  isCtaEnabled: boolean;
  isGeoEligible: boolean;
  isEmptyWallet: boolean;
  isPopularNetworks: boolean;
  selectedChainId: Hex | null;
  /** Chains on which kUSD can be bought, is held, or can be converted to. */
  buyableChainIds: readonly string[];
  kusdChainIds: readonly string[];
  convertibleChainIds: readonly string[];
};

export function decideBuyCta(inputs: CtaInputs): CtaDecision {
  const { isCtaEnabled, isGeoEligible, isEmptyWallet, buyableChainIds } = inputs;
  if (!isCtaEnabled || !isGeoEligible || !isEmptyWallet) return hide(inputs);
  return offer(inputs, BUY_GET_KUSD_CTA_VARIANT.BUY, buyableChainIds);
}

export function decideGetCta(inputs: CtaInputs): CtaDecision {
  const { isCtaEnabled, isGeoEligible, isEmptyWallet, convertibleChainIds } = inputs;
  if (isEmptyWallet || !isCtaEnabled || !isGeoEligible || convertibleChainIds.length === 0) return hide(inputs);
  return offer(inputs, BUY_GET_KUSD_CTA_VARIANT.GET, convertibleChainIds);
}

/** Shows the offer where kUSD is available and the user has none yet. */
function offer(inputs: CtaInputs, variant: BuyGetKusdCtaVariant, chainIds: readonly string[]): CtaDecision {
  const { isEmptyWallet, isPopularNetworks, kusdChainIds, selectedChainId } = inputs;
  if (isPopularNetworks) {
    if (chainIds.length === 0 || kusdChainIds.length > 0) return hide(inputs);
    return { shouldShowCta: true, showNetworkIcon: false, selectedChainId: null, isEmptyWallet, variant };
  }
  if (!selectedChainId || !chainIds.includes(selectedChainId) || kusdChainIds.includes(selectedChainId))
    return hide(inputs);
  return { shouldShowCta: true, showNetworkIcon: true, selectedChainId, isEmptyWallet, variant };
}

const hide = ({ isEmptyWallet }: CtaInputs): CtaDecision => ({
  shouldShowCta: false,
  showNetworkIcon: false,
  selectedChainId: null,
  isEmptyWallet,
  variant: null,
});
