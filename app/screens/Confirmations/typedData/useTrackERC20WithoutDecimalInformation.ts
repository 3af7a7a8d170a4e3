import { useEffect } from 'react';
import { TokenStandard } from '~/constants/tokens';
import { KestlyticsEvents } from '~/core/Analytics';
import { useAnalytics } from '~/util/analytics';
import { parseTokenDetailDecimals } from '../tokens/tokenDetails';

type Details = { standard?: string; decimals?: string | number };

/** Tracks an analytics event for a token whose amount cannot be shown, because its decimals are not known. */
export function useTrackERC20WithoutDecimalInformation(
  chainId: string | undefined,
  assetAddress: string,
  tokenDetails: Details | undefined,
  location = 'signature_confirmation',
): void {
  const { trackEvent, createEventBuilder } = useAnalytics();
  const { standard, decimals } = tokenDetails ?? {};
  const isIncomplete = standard === TokenStandard.ERC20 && parseTokenDetailDecimals(decimals) === undefined;
  useEffect(() => {
    if (!chainId || !isIncomplete) return;
    const event = createEventBuilder(KestlyticsEvents.INCOMPLETE_ASSET_DISPLAYED).addProperties({
      token_decimals_available: false,
      asset_address: assetAddress,
      asset_type: TokenStandard.ERC20,
      chain_id: chainId,
      location,
    });
    trackEvent(event.build());
  }, [chainId, assetAddress, isIncomplete, location, trackEvent, createEventBuilder]);
}
