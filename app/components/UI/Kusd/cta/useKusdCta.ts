/*
 * Handles a press on a kUSD button: it records the click, then opens either the purchase or the
 * conversion, and reports a busy state meanwhile. The presence of a purchase selects the path.
 * Conversion failures are logged here and not passed to the button.
 */
import { useState } from 'react';
import { useSelector } from 'react-redux';
import { goToBuy } from '~/components/UI/Ramp';
import { KUSD_TOKEN_ASSET_ID_BY_CHAIN } from '~/constants/kusd';
import { KestlyticsEvents } from '~/core/Analytics';
import type { PayToken } from '~/selectors/payTokens';
import { selectKusdConversionEducationSeen } from '~/selectors/user';
import { useAnalytics } from '~/util/analytics';
import { AppLogger } from '~/util/logger';
import type { RampsBuySurface } from '~/util/ramps';
import { KUSD_EVENTS_CONSTANTS } from '../constants';
import { initiateCustomConversion } from '../conversion/initiateConversion';

const { EVENT_LOCATIONS, KUSD_CTA_TYPES } = KUSD_EVENTS_CONSTANTS;

type Cta = {
  /** Prefix of the log messages. */
  area: string;
  failure: string;
  location: string;
  networkChainId: string | null;
  networkName?: string;
  /** Set for a button that buys kUSD on this chain instead of converting a token. */
  purchase?: { chainId: keyof typeof KUSD_TOKEN_ASSET_ID_BY_CHAIN; isOffered: boolean; surface: RampsBuySurface };
  /**
   * Called at the time of the press, not during rendering, and only on the conversion path.
   */
  getPaymentToken(): PayToken | undefined;
};

/** Press handler of a button that offers kUSD. */
export function useKusdCta({ area, failure, location, networkChainId, networkName, purchase, getPaymentToken }: Cta) {
  const { trackEvent, createEventBuilder } = useAnalytics();
  const hasSeenEducation = useSelector(selectKusdConversionEducationSeen);
  const [isOpening, setIsOpening] = useState(false);

  const track = (target: string, text: string) => {
    // Follows the same "education seen" selector as the start of the conversion, so the reported
    // destination agrees with whether the explanation opens first.
    const conversion = hasSeenEducation
      ? EVENT_LOCATIONS.CUSTOM_AMOUNT_SCREEN
      : EVENT_LOCATIONS.CONVERSION_EDUCATION_SCREEN;
    // The network name is left out of the event when it is missing or empty, while the chain is
    // sent even as null.
    const properties = {
      location,
      redirects_to: purchase ? EVENT_LOCATIONS.BUY_SCREEN : conversion,
      cta_type: KUSD_CTA_TYPES.PRIMARY,
      cta_text: text,
      cta_click_target: target,
      network_chain_id: networkChainId,
      ...(networkName && { network_name: networkName }),
    };
    trackEvent(createEventBuilder(KestlyticsEvents.KUSD_CONVERSION_CTA_CLICKED).addProperties(properties).build());
  };

  async function convert(): Promise<void> {
    const preferredPaymentToken = getPaymentToken();
    if (preferredPaymentToken) {
      // Catching the rejection here lets the press handler go on and clear its busy state. An
      // account without an address, for example, ends up in the log.
      await initiateCustomConversion({ preferredPaymentToken }).catch((error) =>
        AppLogger.error(error, `${area} ${failure}`),
      );
    } else {
      const error = new Error(`${area} payment token missing`);
      AppLogger.error(error, `${area} Failed to initiate conversion - no payment token`);
    }
  }

  async function press(target: 'cta_button' | 'cta_text', text: string): Promise<void> {
    // A press during an earlier one is dropped before tracking, so it adds no second click event.
    if (isOpening) return;
    setIsOpening(true);
    track(target, text);
    // A purchase that is not offered opens nothing, although its click has been tracked. It does
    // not fall back to a conversion.
    if (!purchase) await convert();
    else if (purchase.isOffered)
      await goToBuy({ assetId: KUSD_TOKEN_ASSET_ID_BY_CHAIN[purchase.chainId] }, { surface: purchase.surface });
    setIsOpening(false);
  }
  return { isOpening, press };
}
