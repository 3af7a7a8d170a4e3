import { useIsTextEnlarged, useTailwind } from '@nembra/design-system';
import type { ReactNode } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import { NetworkFilter } from './NetworkFilter';
import { SortButton } from './SortButton';

export type BaseControlBarProps = {
  networkFilterTestId: string;
  additionalButtons?: ReactNode;
  /** outer: fills the parent's width, with a group at each end. none: only as wide as its controls. */
  customWrapper?: 'outer' | 'none';
  style?: StyleProp<ViewStyle>;
  hideSort?: boolean;
  isDisabled?: boolean;
};

/** Controls above a list of assets: the network filter and the sort order. */
export function BaseControlBar({
  networkFilterTestId,
  additionalButtons,
  customWrapper = 'outer',
  style,
  hideSort,
  isDisabled,
}: BaseControlBarProps) {
  const tw = useTailwind();
  const isEnlarged = useIsTextEnlarged();
  const row = 'flex-row items-center gap-3';
  return (
    <View
      style={[
        tw(row, 'min-h-11 justify-between', customWrapper === 'outer' && 'w-full', isEnlarged && 'flex-wrap gap-y-1'),
        style,
      ]}
    >
      <View style={tw(row, 'shrink')}>
        <NetworkFilter testID={networkFilterTestId} isDisabled={isDisabled} />
      </View>
      <View style={tw(row)}>
        {hideSort ? null : <SortButton isDisabled={isDisabled} />}
        {additionalButtons}
      </View>
    </View>
  );
}
