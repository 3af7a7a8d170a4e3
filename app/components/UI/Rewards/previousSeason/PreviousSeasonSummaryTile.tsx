import { Skeleton, useTailwind } from '@nembra/design-system';
import type { ReactNode } from 'react';
import { View } from 'react-native';

type PreviousSeasonSummaryTileProps = {
  twClassName?: string;
  children?: ReactNode;
  isLoading?: boolean;
  /** The whole tile's height when absent. */
  loadingHeight?: number;
  testID?: string;
};

export function PreviousSeasonSummaryTile({
  twClassName,
  children,
  isLoading,
  loadingHeight,
  testID,
}: PreviousSeasonSummaryTileProps) {
  const tw = useTailwind();
  return (
    <View testID={testID} style={tw(twClassName)}>
      {isLoading ? <Skeleton width="100%" height={loadingHeight ?? '100%'} /> : children}
    </View>
  );
}
