import { Button, ButtonIcon, ButtonSize, ListItem, useIsTextEnlarged, useTailwind } from '@nembra/design-system';
import { useState } from 'react';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { BuildConstants } from '~/constants/BuildConstants';
import { KestlyticsEvents } from '~/core/Analytics';
import { strings } from '~/locales/i18n';
import { RouteNames } from '~/navigation/routes';
import { selectEvmChainId, selectNetworkName } from '~/selectors/networkController';
import { useAnalytics } from '~/util/analytics';
import { formatPercent } from '~/util/earn';
import { AppLogger } from '~/util/logger';
import { getDecimalChainId } from '~/util/networks';
import { TraceName, trace } from '~/util/trace';
import { EVENT_LOCATIONS, MINIMUM_BALANCE_FOR_EARN_CTA } from '../constants';
import { EARN_EXPERIENCES, type EarnToken, type EarnTokenKey } from '../earnTokens/types';
import { useEarnToken } from '../earnTokens/useEarnTokens';
import { openLearnMore } from '../learnMore/openLearnMore';
import { openEarnScreen } from '../openEarnScreen';
import { EarnSelectorsIDs, TronStakingCtaTestIds } from '../testIds';
import { useStakingEligibility } from './vaultHooks';

/** Button to earn with a token that the account holds. */
export function StakeButton({ asset }: { asset: EarnTokenKey }) {
  const { isEligible } = useStakingEligibility();
  const { earnToken } = useEarnToken(asset);
  if (!isEligible || !earnToken || earnToken.isReceipt || earnToken.experience.isClosed) return null;
  if (earnToken.balanceFiatNumber < MINIMUM_BALANCE_FOR_EARN_CTA) return null;
  return <StakeButtonContent earnToken={earnToken} />;
}

function StakeButtonContent({ earnToken }: { earnToken: EarnToken }) {
  const { symbol, experience } = earnToken;
  const isLending = experience.type === EARN_EXPERIENCES.STABLECOIN_LENDING;
  const isTrx = experience.type === EARN_EXPERIENCES.TRX_STAKING;
  const { press, isOpening } = useStakePress(earnToken);
  const rate = experience.apr === undefined ? undefined : formatPercent(experience.apr);
  const tw = useTailwind();
  // Beside the button, enlarged words would break between letters.
  const isStacked = useIsTextEnlarged();
  const button = (
    <Button
      size={ButtonSize.Sm}
      isLoading={isOpening}
      onPress={press}
      testID={isTrx ? TronStakingCtaTestIds.EARN_BUTTON : EarnSelectorsIDs.STAKE_BUTTON}
    >
      {strings(isLending ? 'stake.lend' : 'stake.stake')}
    </Button>
  );
  return (
    <View testID={isTrx ? TronStakingCtaTestIds.CONTAINER : undefined}>
      <ListItem
        isInteractive={false}
        title={strings(isLending ? 'stake.lend_title' : 'stake.button_title', { symbol })}
        description={rate && strings('stake.earns', { rate })}
        descriptionEndAccessory={
          rate && (
            <ButtonIcon
              iconName="Info"
              size="sm"
              accessibilityLabel={strings('stake.rate_info')}
              onPress={() => openLearnMore(earnToken)}
              testID={EarnSelectorsIDs.RATE_INFO}
            />
          )
        }
        endAccessory={isStacked ? undefined : button}
      />
      {isStacked ? <View style={tw('flex-row pb-4')}>{button}</View> : null}
    </View>
  );
}

/** Opens the amount screen and reports the press to analytics. */
export function useStakePress(earnToken: EarnToken) {
  const { trackEvent, createEventBuilder } = useAnalytics();
  const selectedChainId = useSelector(selectEvmChainId);
  const network = useSelector(selectNetworkName);
  const [isOpening, setIsOpening] = useState(false);
  const press = async () => {
    const { chainId, experience, symbol } = earnToken;
    const isTrx = experience.type === EARN_EXPERIENCES.TRX_STAKING;
    setIsOpening(true);
    try {
      await openEarnScreen(RouteNames.STAKING.STAKE, earnToken);
      const properties = {
        chain_id: getDecimalChainId(isTrx ? chainId : selectedChainId),
        location: EVENT_LOCATIONS.HOME_SCREEN,
        action_type: 'deposit',
        text: 'Stake',
        token: symbol,
        network,
        ...(!isTrx && { url: BuildConstants.STAKE.URL }),
        experience: experience.type,
      };
      trackEvent(createEventBuilder(KestlyticsEvents.STAKE_BUTTON_CLICKED).addProperties(properties).build());
      void trace({ name: TraceName.EarnDepositScreen });
    } catch (error) {
      AppLogger.error(error, 'The network of the stake could not be selected');
    } finally {
      setIsOpening(false);
    }
  };
  return { press, isOpening };
}
