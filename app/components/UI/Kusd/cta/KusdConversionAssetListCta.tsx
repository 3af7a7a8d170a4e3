/*
 * Asks the visibility hook for a decision and, if it is positive, draws a token row with a bonus
 * link and a button. The decision settles whether the row buys or converts, and the offers supply
 * the chain to buy on or the token to pay with. Link and button share one press handler and so one
 * busy state.
 */
import { Button, ButtonSize, ListItem, TextButton, TextVariant } from '@nembra/design-system';
import { KUSD_CONVERSION_APY, KUSD_CONVERSION_DEFAULT_CHAIN_ID, KUSD_TOKEN } from '~/constants/kusd';
import { strings } from '~/locales/i18n';
import { RAMPS_BUY_CUF_SURFACE } from '~/util/ramps';
import { getNetworkName } from '../cash/getNetworkName';
import { KusdAvatar } from '../cash/KusdAvatar';
import { KUSD_EVENTS_CONSTANTS } from '../constants';
import { EARN_TEST_IDS } from '../testIds';
import { BUY_GET_KUSD_CTA_VARIANT, type CtaDecision } from './decideCta';
import { useKusdConversionCtaVisibility } from './useKusdConversionCtaVisibility';
import { useKusdCta } from './useKusdCta';
import type { KusdOffers } from './useKusdOffers';

/** Offers kUSD in the token list to a user who has none. */
export function KusdConversionAssetListCta() {
  const { shown, offers } = useKusdConversionCtaVisibility();
  // The offers come from the same hook call as the decision, so the row acts on the data that made
  // it visible.
  return shown.shouldShowCta ? <CtaRow {...shown} offers={offers} /> : null;
}

/**
 * A separate component keeps the press handler and its busy state from existing while no row is
 * shown.
 */
function CtaRow({ offers, selectedChainId, showNetworkIcon, variant }: CtaDecision & { offers: KusdOffers }) {
  const isPurchase = variant === BUY_GET_KUSD_CTA_VARIANT.BUY;
  // Leaving out the purchase makes the handler convert a token instead. It can be marked as
  // offered without another check, since the buy variant is chosen only when kUSD is buyable on
  // the selected chain, or on some chain if the list shows several.
  const { isOpening, press } = useKusdCta({
    area: '[kUSD Conversion]',
    failure: 'Failed to initiate conversion from CTA',
    location: KUSD_EVENTS_CONSTANTS.EVENT_LOCATIONS.HOME_SCREEN,
    networkChainId: selectedChainId,
    networkName: selectedChainId ? getNetworkName(selectedChainId) : strings('wallet.popular_networks'),
    purchase: isPurchase
      ? { chainId: offers.buyChainId, isOffered: true, surface: RAMPS_BUY_CUF_SURFACE.EARN }
      : undefined,
    getPaymentToken: offers.getPaymentTokenForSelectedNetwork,
  });
  // The same string is shown on the button and sent with the click event, so both change together.
  const buttonText = strings(isPurchase ? 'earn.kusd_conversion.buy_kusd' : 'earn.kusd_conversion.get_kusd');
  const bonusText = strings('earn.earn_a_percentage_bonus', { percentage: KUSD_CONVERSION_APY });
  return (
    <ListItem
      isInteractive={false}
      testID={EARN_TEST_IDS.KUSD.ASSET_LIST_CONVERSION_CTA}
      avatar={<KusdAvatar chainId={selectedChainId ?? KUSD_CONVERSION_DEFAULT_CHAIN_ID} hasBadge={showNetworkIcon} />}
      title={KUSD_TOKEN.name}
      description={
        <TextButton
          twClassName="shrink"
          textProps={{ variant: TextVariant.BodySm, twClassName: 'shrink' }}
          onPress={() => void press('cta_text', bonusText)}
        >
          {bonusText}
        </TextButton>
      }
      endAccessory={
        <Button
          size={ButtonSize.Sm}
          variant="secondary"
          isLoading={isOpening}
          onPress={() => void press('cta_button', buttonText)}
        >
          {buttonText}
        </Button>
      }
    />
  );
}
