/*
 * Draws placeholder blocks from three inputs: how many chains hold kUSD, whether the money hub is
 * on, and how many tokens can be converted. The screen gets either one row per chain or a single
 * empty-state row, and then the convert section if the hub is on. The three kinds of row share
 * RowSkeleton for their layout and differ in sizes and in the blocks at their right-hand end.
 */
import { Skeleton, useTailwind } from '@nembra/design-system';
import type { ReactNode } from 'react';
import { ScrollView, View } from 'react-native';
import { CashTokensFullViewSkeletonTestIds as ids } from '../testIds';

/**
 * Upper limit for placeholder conversion rows: a count of 5 draws 3 rows, 2 draws 2, and 0 draws
 * none.
 */
const MOST_CONVERSION_ROWS = 3;
/**
 * The widths double as React keys, so no two tags may share one. 38% and 30% fit on one line; a
 * further 42% would make 110%, so the tags wrap into two lines of two.
 */
const TAG_WIDTHS = ['38%', '30%', '42%', '32%'] as const;

type SkeletonProps = {
  numChainsWithKusdBalance: number;
  isMoneyHubEnabled: boolean;
  conversionTokenCount: number;
  listHeaderComponent?: ReactNode;
};

/** Placeholder of the cash screen while it loads, at its final height. */
export function CashTokensFullViewSkeleton({
  numChainsWithKusdBalance,
  isMoneyHubEnabled,
  conversionTokenCount,
  listHeaderComponent,
}: SkeletonProps) {
  const tw = useTailwind();
  return (
    <ScrollView
      testID={ids.CONTAINER}
      style={tw('flex-1')}
      contentContainerStyle={tw('px-6')}
      showsVerticalScrollIndicator={false}
    >
      {listHeaderComponent}
      {numChainsWithKusdBalance > 0 ? (
        places(numChainsWithKusdBalance).map((place) => <TokenRowSkeleton key={place} />)
      ) : (
        <EmptyStateRowSkeleton />
      )}
      {isMoneyHubEnabled ? <ConvertSectionSkeleton tokenCount={conversionTokenCount} /> : null}
    </ScrollView>
  );
}

/**
 * Yields 0 to count - 1, so places(3) is [0, 1, 2]. An index is good enough as a key because the
 * rows are identical and hold no state.
 */
const places = (count: number) => Array.from({ length: count }, (_, index) => index);

function TokenRowSkeleton() {
  return (
    <RowSkeleton testID={ids.TOKEN_ROW} circle={40} first={[120, 16]} second={[80, 12]}>
      <Skeleton width={60} height={16} />
      <Skeleton width={50} height={12} />
    </RowSkeleton>
  );
}

function EmptyStateRowSkeleton() {
  return (
    <RowSkeleton testID={ids.EMPTY_STATE_ROW} circle={40} first={[100, 16]} second={[80, 12]}>
      <Skeleton width={100} height={36} twClassName="rounded-lg" />
    </RowSkeleton>
  );
}

function KusdConversionAssetRowSkeleton() {
  const tw = useTailwind();
  // The two blocks need a row of their own because RowSkeleton stacks its children vertically.
  return (
    <RowSkeleton circle={32} first={[60, 16]} second={[80, 12]}>
      <View style={tw('flex-row gap-2')}>
        <Skeleton width={56} height={32} twClassName="rounded-lg" />
        <Skeleton width={32} height={32} twClassName="rounded-lg" />
      </View>
    </RowSkeleton>
  );
}

type Size = readonly [width: number, height: number];
type RowSkeletonProps = { testID?: string; circle: number; first: Size; second: Size; children: ReactNode };

/**
 * The circle size serves as both width and height, which with full rounding gives a disc. The
 * middle column takes the free width and so pushes the children to the right-hand edge.
 */
function RowSkeleton({ testID, circle, first, second, children }: RowSkeletonProps) {
  const tw = useTailwind();
  return (
    <View testID={testID} style={tw('min-h-18 flex-row items-center gap-4')}>
      <Skeleton width={circle} height={circle} twClassName="rounded-full" />
      <View style={tw('flex-1 gap-2')}>
        <Skeleton width={first[0]} height={first[1]} />
        <Skeleton width={second[0]} height={second[1]} />
      </View>
      <View style={tw('items-end gap-2')}>{children}</View>
    </View>
  );
}

function ConvertSectionSkeleton({ tokenCount }: { tokenCount: number }) {
  const tw = useTailwind();
  return (
    <View testID={ids.CONVERT_SECTION} style={tw('gap-3 py-6')}>
      <Skeleton width={160} height={20} />
      <Skeleton width="90%" height={14} />
      <Skeleton width="80%" height={14} />
      <View style={tw('flex-row flex-wrap gap-2')}>
        {TAG_WIDTHS.map((width) => (
          <Skeleton key={width} width={width} height={24} twClassName="rounded-lg" />
        ))}
      </View>
      {places(Math.min(tokenCount, MOST_CONVERSION_ROWS)).map((place) => (
        <KusdConversionAssetRowSkeleton key={place} />
      ))}
      <Skeleton width="100%" height={48} twClassName="rounded-full" />
    </View>
  );
}
