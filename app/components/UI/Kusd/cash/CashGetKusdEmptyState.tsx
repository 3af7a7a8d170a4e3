import { Button, ButtonSize, ListItem } from '@nembra/design-system';
import { View } from 'react-native';
import { KUSD_CONVERSION_APY, KUSD_CONVERSION_DEFAULT_CHAIN_ID, KUSD_TOKEN } from '~/constants/kusd';
import { strings } from '~/locales/i18n';
import { RAMPS_BUY_CUF_SURFACE } from '~/util/ramps';
import { KUSD_EVENTS_CONSTANTS } from '../constants';
import { useKusdCta } from '../cta/useKusdCta';
import { useKusdOffers } from '../cta/useKusdOffers';
import { CashGetKusdEmptyStateSelectors as ids } from '../testIds';
import { getNetworkName } from './getNetworkName';
import { KusdAvatar } from './KusdAvatar';

const { EVENT_LOCATIONS } = KUSD_EVENTS_CONSTANTS;

/** Offers a first purchase of or conversion to kUSD, on the home and on the cash screen. */
export function CashGetKusdEmptyState({ isInMoneyHub = false }: { isInMoneyHub?: boolean }) {
  const { convertibleTokens, getPaymentTokenForSelectedNetwork, isKusdBuyableOnAnyChain, selectedChainId } =
    useKusdOffers();
  const hasConvertibleTokens = convertibleTokens.length > 0;
  const { isOpening, press } = useKusdCta({
    area: '[Cash Get kUSD]',
    failure: 'Failed to initiate conversion',
    location: isInMoneyHub ? EVENT_LOCATIONS.MOBILE_TOKEN_LIST_PAGE : EVENT_LOCATIONS.HOME_CASH_SECTION,
    networkChainId: KUSD_CONVERSION_DEFAULT_CHAIN_ID,
    networkName: selectedChainId ? getNetworkName(selectedChainId) : undefined,
    purchase: hasConvertibleTokens
      ? undefined
      : {
          chainId: KUSD_CONVERSION_DEFAULT_CHAIN_ID,
          isOffered: isKusdBuyableOnAnyChain,
          surface: RAMPS_BUY_CUF_SURFACE.CASH,
        },
    getPaymentToken: getPaymentTokenForSelectedNetwork,
  });
  const label = strings('earn.kusd_conversion.get_kusd');
  return (
    <View testID={ids.CONTAINER}>
      <ListItem
        isInteractive={false}
        testID={ids.ROW}
        avatar={<KusdAvatar hasBadge={false} />}
        title={KUSD_TOKEN.name}
        description={strings('earn.earn_a_percentage_bonus', { percentage: KUSD_CONVERSION_APY })}
        descriptionProps={{ numberOfLines: 2 }}
        endAccessory={
          <Button
            size={ButtonSize.Sm}
            variant="secondary"
            isLoading={isOpening}
            // A button that opens nothing would look broken.
            isDisabled={!hasConvertibleTokens && !isKusdBuyableOnAnyChain}
            onPress={() => void press('cta_button', label)}
            testID={ids.BUTTON}
          >
            {label}
          </Button>
        }
      />
    </View>
  );
}
