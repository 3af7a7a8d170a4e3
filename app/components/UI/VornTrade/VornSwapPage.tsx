/*
 * Hosts both directions of the VORN trade on one route. The direction parameter picks the panel
 * and the title, and the switch changes the direction by writing that parameter, so no separate
 * state can disagree with the route. VornPage supplies the context that both panels need, and a
 * link below them leads to the swaps of other tokens.
 */
import { Text, TextButton, TextVariant, useTailwind } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { View } from 'react-native';
import { useSwapBridgeNavigation } from '~/components/UI/Bridge';
import { DirectionSwitch, RedemptionSwap, type SwapDirection } from '~/components/UI/VornCommerce';
import { VornPage } from '~/components/UI/VornProgramme';
import { strings } from '~/locales/i18n';
import { useParams } from '~/util/navigation/navUtils';
import { SwapBridgeNavigationLocation } from '~/util/swaps';
import { ExchangePanel } from './ExchangePanel';
import { VornTradeSelectorsIDs } from './testIds';

/** Buys VORN, or redeems it. The direction is a route parameter. */
export function VornSwapPage() {
  const tw = useTailwind();
  const { setParams } = useNavigation<{ setParams(params: { direction: SwapDirection }): void }>();
  // Any other value, and a missing parameter, means buying.
  const isRedemption = useParams<{ direction?: SwapDirection }>().direction === 'redemption';
  const { goToSwaps } = useSwapBridgeNavigation({
    location: SwapBridgeNavigationLocation.MainView,
    sourcePage: 'VornSwapView',
  });
  // The switch is given the opposite of the current direction: 'exchange' during a redemption,
  // 'redemption' otherwise. It is built here and handed to the panels because each places it
  // between its own amounts.
  const directionSwitch = (
    <DirectionSwitch
      direction={isRedemption ? 'exchange' : 'redemption'}
      onSwitchDirection={(direction) => setParams({ direction })}
      testID={VornTradeSelectorsIDs.DIRECTION}
    />
  );
  // The context exists only inside this function, so the panels have to be rendered within it.
  return (
    <VornPage testID={VornTradeSelectorsIDs.SCREEN}>
      {(context) => (
        <View style={tw('gap-6')}>
          <Text variant={TextVariant.DisplayMd} accessibilityRole="header">
            {strings(isRedemption ? 'vorn_trade.title_redemption' : 'vorn_trade.title')}
          </Text>
          {isRedemption ? (
            <RedemptionSwap {...context} directionSwitch={directionSwitch} />
          ) : (
            <ExchangePanel {...context} directionSwitch={directionSwitch} />
          )}
          <TextButton
            endIconName="ArrowRight"
            twClassName="min-h-11 self-center"
            onPress={() => goToSwaps()}
            testID={VornTradeSelectorsIDs.OTHER_TOKENS}
          >
            {strings('vorn_trade.other_tokens')}
          </TextButton>
        </View>
      )}
    </VornPage>
  );
}
