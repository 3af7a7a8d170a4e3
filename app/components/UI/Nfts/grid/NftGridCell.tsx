import { Skeleton, useTailwind } from '@nembra/design-system';
import type { Nft } from '@nembra/nft-controller';
import { View } from 'react-native';
import { NftGridItem } from './NftGridItem';

export const COLUMNS = 3;
const PADDINGS = ['pr-2', 'px-1', 'pl-2'];

export type NftGridCellItem = Nft | { skeleton: string };
type NftGridCellProps = { item: NftGridCellItem; index: number; onLongPress?: (nft: Nft) => void };

/**
 * One cell of the grid. The padding depends on the column, so that all columns are equally wide without outer margins.
 */
export function NftGridCell({ item, index, onLongPress }: NftGridCellProps) {
  const tw = useTailwind();
  return (
    <View style={tw('flex-1', PADDINGS[index % COLUMNS])}>
      {'skeleton' in item ? <NftSkeletonCell /> : <NftGridItem item={item} onLongPress={onLongPress} />}
    </View>
  );
}

function NftSkeletonCell() {
  const tw = useTailwind();
  return (
    <View style={tw('gap-2 pb-4')}>
      <Skeleton width="100%" style={{ aspectRatio: 1 }} />
      <Skeleton width="70%" height={16} />
      <Skeleton width="45%" height={14} />
    </View>
  );
}

/** Placeholder for the grid during the first search. */
export function NftGridSkeleton({ isFullView }: { isFullView: boolean }) {
  const tw = useTailwind();
  const cells = ['a', 'b', 'c', 'd', 'e', 'f', 'g', 'h', 'i'].slice(0, isFullView ? undefined : COLUMNS);
  return (
    <View style={tw('flex-row flex-wrap')} aria-busy>
      {cells.map((skeleton, index) => (
        <View key={skeleton} style={{ width: `${100 / COLUMNS}%` }}>
          <NftGridCell item={{ skeleton }} index={index} />
        </View>
      ))}
    </View>
  );
}
