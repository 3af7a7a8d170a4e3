import {
  HeaderStandard,
  LARGEST_SCALE_IN_BAR,
  Screen,
  SectionDivider,
  TabEmptyState,
  Text,
  TextButton,
  TextColor,
  TextVariant,
  useTailwind,
} from '@nembra/design-system';
import { getPerpsDisplaySymbol, PERPS_EVENT_VALUE } from '@nembra/perps-controller';
import { useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';
import { usePerpsLivePositions } from '../hooks/usePerpsLiveAccount';
import { PerpsPositionCard } from '../market/PerpsPositionCard';
import { usePositionActions } from '../market/usePositionActions';
import { getPositionDirection } from '../orders/orderRules';
import { PerpsPositionsViewSelectorsIDs as ids } from '../testIds';
import { usePerpsTradeEntry } from '../trading/usePerpsTrading';
import { PerpsCloseAllPositionsSheet } from './BatchSheets';

/** All open positions with their actions. */
export function PerpsPositionsView() {
  const tw = useTailwind();
  const { goBack } = useNavigation();
  const { positions, isInitialLoading } = usePerpsLivePositions({ throttleMs: 500 });
  const enter = usePerpsTradeEntry();
  const { getActions, sheets } = usePositionActions();
  const [isClosingAll, setClosingAll] = useState(false);
  const hasPositions = !isInitialLoading && positions.length > 0;
  return (
    <View style={tw('flex-1')}>
      <Screen
        testID={ids.CONTAINER}
        header={
          <HeaderStandard
            title={strings('perps.position.list.title')}
            onBack={goBack}
            endAccessory={
              hasPositions ? (
                <TextButton
                  textProps={{ maxFontSizeMultiplier: LARGEST_SCALE_IN_BAR }}
                  onPress={() => void enter(PERPS_EVENT_VALUE.SOURCE.TRADE_ACTION, () => setClosingAll(true))}
                  testID={ids.CLOSE_ALL_BUTTON}
                >
                  {strings('perps.position.list.close_all')}
                </TextButton>
              ) : null
            }
          />
        }
      >
        {isInitialLoading ? (
          <View style={tw('flex-1 items-center justify-center')}>
            <Text color={TextColor.TextMuted}>{strings('perps.position.list.loading')}</Text>
          </View>
        ) : null}
        {!isInitialLoading && positions.length === 0 ? (
          <View style={tw('flex-1 items-center justify-center')}>
            <Text variant={TextVariant.HeadingSm}>{strings('perps.position.list.empty_title')}</Text>
            <TabEmptyState description={strings('perps.position.list.empty_description')} />
          </View>
        ) : null}
        {hasPositions ? (
          <View testID={ids.POSITIONS_SECTION}>
            <View style={tw('min-h-11 flex-row items-center justify-between')}>
              <Text variant={TextVariant.HeadingSm}>{strings('perps.position.list.open_positions')}</Text>
              <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
                {strings('perps.position.list.count', { count: positions.length })}
              </Text>
            </View>
            {positions.map((position, index) => {
              const { symbol, leverage, size } = position;
              return (
                <View
                  key={symbol}
                  testID={`${ids.POSITION_ITEM}-${symbol}-${leverage.value}x-${getPositionDirection(size)}-${index}`}
                >
                  <SectionDivider />
                  <PerpsPositionCard
                    position={position}
                    title={getPerpsDisplaySymbol(symbol)}
                    {...getActions(position)}
                  />
                </View>
              );
            })}
          </View>
        ) : null}
      </Screen>
      {sheets}
      {isClosingAll ? <PerpsCloseAllPositionsSheet onClose={() => setClosingAll(false)} /> : null}
    </View>
  );
}
