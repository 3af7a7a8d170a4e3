import { layout, Skeleton, useTailwind } from '@nembra/design-system';
import { View } from 'react-native';
import { WalletViewSelectorsIDs } from '../testIds';

const NAME_WIDTHS = [80, 58, 66, 86, 72];

/** Placeholders for the first rows, at their exact height. */
export function TokenListSkeleton() {
  const tw = useTailwind();
  return (
    <View testID={WalletViewSelectorsIDs.TOKENS_SKELETON}>
      {NAME_WIDTHS.map((width) => (
        <View key={width} style={[tw('flex-row items-center gap-4'), { height: layout.row }]}>
          <Skeleton height={layout.avatar} width={layout.avatar} twClassName="rounded-full" />
          <View style={tw('flex-1')}>
            <Skeleton height={24} width={width} />
            <Skeleton height={20} width={width - 14} />
          </View>
          <View style={tw('items-end')}>
            <Skeleton height={24} width={66} />
            <Skeleton height={20} width={44} />
          </View>
        </View>
      ))}
    </View>
  );
}
