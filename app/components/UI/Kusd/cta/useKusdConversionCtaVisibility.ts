/*
 * Gathers flags, eligibility, holdings and offers into one set of inputs, and lets the two
 * decision functions judge them.
 */
import { useSelector } from 'react-redux';
import { useHoldings } from '~/hooks/useHoldings';
import { selectKusdConversionCtaEnabledFlag } from '~/selectors/featureFlagController/kusd';
import { selectKusdHoldings } from '~/selectors/kusd';
import { decideBuyCta, decideGetCta } from './decideCta';
import { useKusdConversionEligibility } from './useKusdConversionEligibility';
import { useKusdOffers } from './useKusdOffers';

/** Whether the token list offers kUSD: a purchase to a user with an empty wallet, a conversion to others. */
export function useKusdConversionCtaVisibility() {
  const offers = useKusdOffers();
  // The spread supplies the buyable chains, the selected chain and whether several networks are
  // shown.
  const inputs = {
    ...offers,
    isCtaEnabled: useSelector(selectKusdConversionCtaEnabledFlag),
    isGeoEligible: useKusdConversionEligibility().isEligible,
    isEmptyWallet: useHoldings().isEmpty,
    kusdChainIds: useSelector(selectKusdHoldings).map(({ chainId }) => chainId),
    convertibleChainIds: offers.convertibleTokens.map(({ chainId }) => chainId),
  };
  const [buy, get] = [decideBuyCta(inputs), decideGetCta(inputs)];
  // When buying is not shown, the get decision is returned even if it is hidden too, so callers
  // must still check its shouldShowCta.
  return { buy, get, shown: buy.shouldShowCta ? buy : get, offers };
}
