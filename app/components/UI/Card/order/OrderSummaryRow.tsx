import { Text, TextColor, Touchable, useTailwind } from '@nembra/design-system';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';
import { ReviewOrderSelectors as ids } from '../testIds';

export type OrderSummaryItem = { label: string; value: string; onPress?: () => void };

/**
 * One row of an order's costs. The renewal can be pressed for an explanation, the fees are green, and the total is
 * emphasised.
 */
export function OrderSummaryRow({ item: { label, value, onPress }, index }: { item: OrderSummaryItem; index: number }) {
  const tw = useTailwind();
  const isRenewal = label === strings('card.review_order.renews');
  const valueColor =
    label === strings('card.review_order.total')
      ? TextColor.TextDefault
      : label === strings('card.review_order.fees')
        ? TextColor.SuccessDefault
        : TextColor.TextAlternative;
  const row = (
    <View style={tw('min-h-12 flex-row items-center justify-between gap-4')} testID={`${ids.ORDER_ITEM}-${index}`}>
      <Text
        color={TextColor.TextAlternative}
        style={isRenewal ? { textDecorationLine: 'underline', textDecorationStyle: 'dotted' } : undefined}
      >
        {label}
      </Text>
      <Text color={valueColor}>{value}</Text>
    </View>
  );
  return onPress ? (
    <Touchable onPress={onPress} testID={`${ids.ORDER_ITEM_PRESSABLE}-${index}`}>
      {row}
    </Touchable>
  ) : (
    row
  );
}
