import { Skeleton, useTailwind } from '@nembra/design-system';
import { View } from 'react-native';

export const PREDICT_DETAILS_CONTENT_SKELETON = 'predict-details-content-skeleton';
export const PREDICT_DETAILS_CONTENT_SKELETON_TEST_IDS = {
  LINE_1: '-line-1',
  BLOCK_1: '-block-1',
  LINE_2: '-line-2',
  BLOCK_2: '-block-2',
} as const;
const base = PREDICT_DETAILS_CONTENT_SKELETON;
const ids = PREDICT_DETAILS_CONTENT_SKELETON_TEST_IDS;

/** The placeholder of a market's chart and outcomes. */
export function DetailsContentPlaceholder() {
  const tw = useTailwind();
  return (
    <View style={tw('gap-4 pt-4')} testID={base}>
      <Skeleton width="50%" height={20} testID={base + ids.LINE_1} />
      <Skeleton height={180} testID={base + ids.BLOCK_1} />
      <Skeleton width="35%" height={20} testID={base + ids.LINE_2} />
      <Skeleton height={140} testID={base + ids.BLOCK_2} />
    </View>
  );
}
