import { SectionDivider, Skeleton, useTailwind } from '@nembra/design-system';
import { View } from 'react-native';
import { SkeletonShell } from '~/component-library/components/SkeletonShell';
import { NotificationPreferencesSelectorsIDs as ids } from './testIds';

const THRESHOLDS = ['a', 'b', 'c', 'd'];

/** Placeholder for the switch and the thresholds while they load. */
export function PreferencesSkeleton() {
  const tw = useTailwind();
  return (
    <View testID={ids.PREFERENCES_LOADING}>
      <SkeletonShell>
        <View style={tw('flex-row items-center justify-between')}>
          <Skeleton width={160} height={20} />
          <Skeleton width={48} height={28} />
        </View>
      </SkeletonShell>
      <SectionDivider />
      {THRESHOLDS.map((key) => (
        <SkeletonShell key={key}>
          <View style={tw('flex-row items-center justify-between')}>
            <Skeleton width={64} height={20} />
            <Skeleton width={20} height={20} />
          </View>
        </SkeletonShell>
      ))}
    </View>
  );
}

const TRADERS = ['a', 'b', 'c'];

/** Placeholder for the followed traders while their names load. */
export function TradersFollowedSkeleton() {
  const tw = useTailwind();
  return (
    <View testID={ids.TRADERS_LOADING}>
      {TRADERS.map((key) => (
        <SkeletonShell key={key}>
          <View style={tw('flex-row items-center gap-4')}>
            <Skeleton width={40} height={40} twClassName="rounded-full" />
            <View style={tw('flex-1')}>
              <Skeleton width={144} height={20} />
            </View>
            <Skeleton width={48} height={28} />
          </View>
        </SkeletonShell>
      ))}
    </View>
  );
}
