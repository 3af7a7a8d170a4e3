import {
  FontWeight,
  Icon,
  maskOf,
  SensitiveTextLength,
  Text,
  TextColor,
  TextVariant,
  Touchable,
  useTailwind,
} from '@nembra/design-system';
import type { PerpsOrder } from '@nembra/perps-controller';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { selectPrivacyMode } from '~/selectors/preferencesController';
import { getOrderListDisplay } from '../orders/orderDisplay';

/** An open order on its market's screen. */
export function PerpsCompactOrderRow({ order, onPress }: { order: PerpsOrder; onPress: () => void }) {
  const tw = useTailwind();
  const isHidden = useSelector(selectPrivacyMode);
  const { title, description, valueText, subvalueText } = getOrderListDisplay(order);
  return (
    <Touchable
      onPress={onPress}
      style={tw('mb-2 flex-row items-center gap-4 rounded-lg bg-section px-4 py-3')}
      pressedStyle={tw('bg-muted-pressed')}
      testID={`perps-order-row-${order.orderId}`}
    >
      <View style={tw('min-w-0 flex-1 flex-row items-center gap-3')}>
        <Icon name={order.side === 'buy' ? 'TrendUp' : 'TrendDown'} color="icon-alternative" />
        <View style={tw('min-w-0 shrink gap-1')}>
          <Text variant={TextVariant.BodySm} fontWeight={FontWeight.Medium}>
            {title}
          </Text>
          <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
            {isHidden ? maskOf(SensitiveTextLength.Short) : description}
          </Text>
        </View>
      </View>
      <View style={tw('items-end gap-1')}>
        <Text variant={TextVariant.BodySm} fontWeight={FontWeight.Medium}>
          {valueText}
        </Text>
        <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
          {subvalueText}
        </Text>
      </View>
    </Touchable>
  );
}
