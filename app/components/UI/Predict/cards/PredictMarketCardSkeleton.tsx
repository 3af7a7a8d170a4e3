import { Skeleton, useTailwind } from '@nembra/design-system';
import { View } from 'react-native';

export const PREDICT_MARKET_SKELETON = 'predict-market-skeleton';
export const PREDICT_MARKET_SKELETON_TEST_IDS = {
  AVATAR: '-avatar',
  TITLE: '-title',
  CHART: '-chart',
  FOOTER: '-footer',
} as const;

const { AVATAR, TITLE, CHART, FOOTER } = PREDICT_MARKET_SKELETON_TEST_IDS;

/** The placeholder of a card while it loads. */
export function PredictMarketCardSkeleton({
  isCarousel,
  testID = PREDICT_MARKET_SKELETON,
}: {
  isCarousel?: boolean;
  testID?: string;
}) {
  const tw = useTailwind();
  return (
    <View
      testID={testID}
      style={tw('gap-3 rounded-2xl border border-muted p-4', isCarousel ? 'h-full justify-between' : 'mb-3')}
    >
      <View style={tw('flex-row items-center gap-3')}>
        <Skeleton width={40} height={40} twClassName="rounded-full" testID={testID + AVATAR} />
        <Skeleton width="60%" height={24} testID={testID + TITLE} />
      </View>
      <Skeleton height={68} testID={testID + CHART} />
      <Skeleton width="35%" height={20} testID={testID + FOOTER} />
    </View>
  );
}
