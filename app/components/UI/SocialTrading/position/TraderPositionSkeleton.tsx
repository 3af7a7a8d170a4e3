/*
 * Draws the loading state of a position as static placeholder blocks, stacked as token row, chart,
 * period buttons, card and trade rows. It takes no props and holds no state; TraderPositionView
 * shows it while the position query is pending.
 */
import { Skeleton, useTailwind } from '@nembra/design-system';
import { View } from 'react-native';
import { SkeletonShell } from '~/component-library/components/SkeletonShell';
import { TraderPositionViewSelectorsIDs as ids } from '../testIds';

/**
 * As many entries as TIME_PERIODS has, so the row keeps its spacing. The numbers serve only as
 * React keys.
 */
const PERIODS = [1, 2, 3, 4, 5];
const TRADES = [1, 2];

/**
 * Brings its own horizontal padding, because the surrounding Screen is rendered without a gutter.
 */
export function TraderPositionSkeleton() {
  const tw = useTailwind();
  return (
    <View style={tw('flex-1 px-2')} testID={ids.SKELETON}>
      <TokenInfoSkeleton />
      <SkeletonShell>
        <Skeleton height={160} width="100%" twClassName="rounded-xl" />
      </SkeletonShell>
      <SkeletonShell>
        <View style={tw('flex-row justify-between')}>
          {PERIODS.map((key) => (
            <Skeleton key={key} height={20} width={40} />
          ))}
        </View>
      </SkeletonShell>
      <PnLCardSkeleton />
      <SkeletonShell>
        {TRADES.map((key) => (
          <View key={key} style={tw('flex-row items-center gap-4 py-3')}>
            <Skeleton height={40} width={40} twClassName="rounded-full" />
            <View style={tw('flex-1 gap-1')}>
              <Skeleton height={20} width={112} />
              <Skeleton height={16} width={64} />
            </View>
            <View style={tw('items-end gap-1')}>
              <Skeleton height={20} width={72} />
              <Skeleton height={16} width={56} />
            </View>
          </View>
        ))}
      </SkeletonShell>
    </View>
  );
}

/**
 * Follows the layout of TraderTokenInfoRow, with a round avatar, two lines of text that take the
 * free width and a stat on the right. Change both together, or the content will jump once it
 * loads.
 */
function TokenInfoSkeleton() {
  const tw = useTailwind();
  return (
    <SkeletonShell>
      <View style={tw('flex-row items-center gap-3')}>
        <Skeleton height={40} width={40} twClassName="rounded-full" />
        <View style={tw('flex-1 gap-1')}>
          <Skeleton height={24} width={112} />
          <Skeleton height={16} width={72} />
        </View>
        <Skeleton height={40} width={72} />
      </View>
    </SkeletonShell>
  );
}

function PnLCardSkeleton() {
  return (
    <SkeletonShell>
      <Skeleton height={96} width="100%" twClassName="rounded-xl" />
    </SkeletonShell>
  );
}
