import { layout, Skeleton, useTailwind } from '@nembra/design-system';
import { View } from 'react-native';
import { PerpsMarketListViewSelectorsIDs as ids } from '../testIds';

/** Placeholders for loading rows, with the same height. */
export function PerpsRowPlaceholder({ count }: { count: number }) {
  const tw = useTailwind();
  return Array.from({ length: count }, (_, index) => (
    <View
      // biome-ignore lint/suspicious/noArrayIndexKey: the placeholders are all alike.
      key={index}
      testID={ids.PLACEHOLDER}
      style={[tw('flex-row items-center gap-4'), { height: layout.row }]}
    >
      <Skeleton height={layout.avatar} width={layout.avatar} twClassName="rounded-full" />
      <View style={tw('flex-1')}>
        <Skeleton height={24} width={92} />
        <Skeleton height={20} width={108} />
      </View>
      <View style={tw('items-end')}>
        <Skeleton height={24} width={72} />
        <Skeleton height={20} width={44} />
      </View>
    </View>
  ));
}
