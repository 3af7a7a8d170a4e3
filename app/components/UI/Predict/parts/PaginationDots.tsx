import { useTailwind } from '@nembra/design-system';
import { View } from 'react-native';

/** Shows which of several cards is visible. */
export function PaginationDots({
  count,
  activeIndex,
  testID = 'featured-carousel-pagination-dots',
}: {
  count: number;
  activeIndex: number;
  testID?: string;
}) {
  const tw = useTailwind();
  if (count <= 1) return null;
  return (
    <View aria-hidden style={tw('mt-3 flex-row items-center justify-center gap-2')} testID={testID}>
      {Array.from({ length: count }, (_, index) => (
        <View
          // biome-ignore lint/suspicious/noArrayIndexKey: the dots have no identity other than their order.
          key={index}
          style={[
            tw('h-1.5 rounded-full', index === activeIndex ? 'bg-icon-alternative' : 'bg-icon-muted'),
            { width: index === activeIndex ? 35 : 6 },
          ]}
        />
      ))}
    </View>
  );
}
