import { Skeleton, useTailwind } from '@nembra/design-system';
import type { ReactNode } from 'react';
import { View } from 'react-native';

type PreviousSeasonSummaryTileProps = {
  twClassName?: string;
  children?: ReactNode;
  isLoading?: boolean;
  /** Defaults to the height of the whole tile. */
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
