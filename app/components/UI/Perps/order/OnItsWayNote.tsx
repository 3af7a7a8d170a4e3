import { Text, TextColor, TextVariant, useTailwind } from '@nembra/design-system';
import { View } from 'react-native';
import { useMask } from '~/hooks/useMask';
import { strings } from '~/locales/i18n';
import { formatPerpsFiat } from '~/util/perps';
import { describeCoins } from '../orders/describeCoins';
import { PerpsOrderSelectorsIDs as ids } from '../testIds';
import { useOrdersOnTheirWay } from './useOrdersOnTheirWay';

/** Says which orders and deposits are on their way, above the button for another order. */
export function OnItsWayNote({ symbol }: { symbol: string }) {
  const tw = useTailwind();
  const mask = useMask();
  const sentences = useOrdersOnTheirWay(symbol).map(({ order, dollars, hasLostOrder }) => {
    const size = order ? mask(describeCoins(order.size, order.symbol)) : '';
    if (!dollars) return strings('perps.order.on_its_way', { size });
    const amount = mask(formatPerpsFiat(dollars));
    if (size) return strings('perps.deposit.on_its_way_for_order', { amount, size });
    return strings(hasLostOrder ? 'perps.deposit.on_its_way_without_order' : 'perps.deposit.on_its_way', { amount });
  });
  if (sentences.length === 0) return null;
  return (
    <View style={tw('gap-1')} aria-live="polite" testID={ids.ON_ITS_WAY}>
      {sentences.map((sentence, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: two orders can have the same sentence.
        <Text key={index} variant={TextVariant.BodySm} color={TextColor.TextAlternative} style={tw('text-center')}>
          {sentence}
        </Text>
      ))}
    </View>
  );
}
