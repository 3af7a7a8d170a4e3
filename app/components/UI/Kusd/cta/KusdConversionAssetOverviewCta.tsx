/*
 * Shows a banner on a token's page if conversion is enabled and allowed for the user, the token is
 * among the held convertible ones and on the list for this banner, and the banner has not been
 * closed. Its button starts a conversion with exactly that held token. Closing it stores an
 * identifier among the dismissed banners, which hides it on the next render.
 */
import { BannerBase, ButtonIcon } from '@nembra/design-system';
import { isSameHex } from '@nembra/primitives';
import { useDispatch, useSelector } from 'react-redux';
import { dismissBanner } from '~/actions/banners';
import type { TokenPage } from '~/components/UI/TokenDetails';
import { KUSD_CONVERSION_APY } from '~/constants/kusd';
import { strings } from '~/locales/i18n';
import { selectDismissedBanners } from '~/selectors/banners';
import {
  selectKusdConversionCtaTokenList,
  selectKusdConversionEnabledFlag,
} from '~/selectors/featureFlagController/kusd';
import { selectIsKusdConversionGeoEligible, selectKusdConvertibleTokens } from '~/selectors/kusd';
import { isTokenInWildcardList } from '~/util/wildcardTokens';
import { getNetworkName } from '../cash/getNetworkName';
import { KUSD_EVENTS_CONSTANTS } from '../constants';
import { EARN_TEST_IDS } from '../testIds';
import { useKusdCta } from './useKusdCta';

/**
 * The identifier has no token or chain in it, so closing the banner on one token's page hides it
 * on the pages of other tokens too.
 */
const BANNER_ID = 'kusd-conversion-asset-overview';

/** Offers kUSD on the page of a stablecoin that the user holds, until the user closes it. */
export function KusdConversionAssetOverviewCta({ token: { address, chainId } }: TokenPage) {
  const dispatch = useDispatch();
  const isEnabled = useSelector(selectKusdConversionEnabledFlag);
  const isEligible = useSelector(selectIsKusdConversionGeoEligible);
  const ctaTokens = useSelector(selectKusdConversionCtaTokenList);
  const isDismissed = useSelector(selectDismissedBanners).includes(BANNER_ID);
  // Address and chain must both match, because the same address can occur on several chains. The
  // result also carries the symbol, which the page's address and chain do not provide here.
  const held = useSelector(selectKusdConvertibleTokens).find(
    (token) => isSameHex(token.address, address) && isSameHex(token.chainId, chainId),
  );
  // Hooks must run in the same order on each render, so this one is called before the early return
  // below, even when no banner appears.
  const { isOpening, press } = useKusdCta({
    area: '[kUSD Conversion]',
    failure: 'Failed to initiate conversion from CTA',
    location: KUSD_EVENTS_CONSTANTS.EVENT_LOCATIONS.ASSET_OVERVIEW,
    networkChainId: chainId,
    networkName: getNetworkName(chainId),
    // May give undefined while nothing is held, but the banner with its button is not rendered in
    // that case.
    getPaymentToken: () => held,
  });
  if (!isEnabled || !isEligible || isDismissed || !held || !isTokenInWildcardList(held.symbol, ctaTokens, chainId)) {
    return null;
  }
  // Used both as the button label and as the text reported with the click.
  const label = strings('earn.kusd_conversion.get_kusd');
  return (
    <BannerBase
      title={strings('earn.kusd_conversion.token_page', { symbol: held.symbol })}
      description={strings('earn.earn_a_percentage_bonus', { percentage: KUSD_CONVERSION_APY })}
      actionButtonLabel={label}
      actionButtonOnPress={() => void press('cta_button', label)}
      actionButtonProps={{ isLoading: isOpening }}
      endAccessory={
        <ButtonIcon
          iconName="Close"
          size="sm"
          accessibilityLabel={strings('earn.kusd_conversion.close')}
          onPress={() => dispatch(dismissBanner(BANNER_ID))}
          testID={EARN_TEST_IDS.KUSD.ASSET_OVERVIEW_CONVERSION_CTA_CLOSE_BUTTON}
        />
      }
      testID={EARN_TEST_IDS.KUSD.ASSET_OVERVIEW_CONVERSION_CTA}
    />
  );
}
