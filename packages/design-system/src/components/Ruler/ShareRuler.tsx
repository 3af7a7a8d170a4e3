import { memo, useMemo } from 'react';
import { View } from 'react-native';
import { useTailwind } from '../../classes/useTailwind';
import { FontWeight } from '../../fonts/fontFace';
import { useThemeColors } from '../../theme/useThemeColors';
import { Text } from '../Text/Text';
import { TextColor, TextVariant } from '../Text/types';
import { Graduations, TICK_WIDTH, type Tick } from './Graduations';
import { spreadTicks } from './spreadTicks';

const TICKS = 50;
const LENGTH = { first: 28, fifth: 18, other: 12 };

export type Share = {
  label: string;
  /** The size of the share, in one unit for all shares. */
  part: number;
  /** The formatted size, such as "24%". */
  value: string;
  /** "rest" is for funds that are not invested. */
  color: 'money' | 'tokens' | 'perps' | 'predict' | 'defi' | 'rest';
  /** The test id of the legend's entry. */
  testID?: string;
};

export type ShareRulerProps = {
  shares: readonly Share[];
  /** Removes the colours when the amounts are outdated. */
  isStale?: boolean;
  /** False when rows below the ruler name the shares. */
  hasLegend?: boolean;
  testID?: string;
};

/** Shows the user's holdings as parts of a whole; each tick is a fiftieth. */
export const ShareRuler = memo(function ShareRuler({ shares, isStale, hasLegend = true, testID }: ShareRulerProps) {
  const tw = useTailwind();
  const colors = useThemeColors();
  const shown = useMemo(
    () =>
      shares
        .filter(({ part }) => part > 0)
        .map((share) => ({
          ...share,
          drawn: colors[isStale || share.color === 'rest' ? 'tick-default' : `slice-${share.color}`] ?? '',
        })),
    [shares, isStale, colors],
  );
  const ticks = useMemo(() => ticksOf(shown), [shown]);
  // Three entries have to fit on one line of a narrow phone.
  const isTight = shown.length > 2;

  return (
    <View testID={testID} style={tw('gap-3')}>
      <Graduations ticks={ticks} height={LENGTH.first} />
      {hasLegend ? (
        <View style={tw('flex-row flex-wrap gap-y-1', isTight ? 'gap-x-3' : 'gap-x-5')}>
          {shown.map((share) => (
            <View
              key={share.label}
              testID={share.testID}
              accessible
              style={tw('flex-row items-center', isTight ? 'gap-1.5' : 'gap-2')}
            >
              <View style={{ width: TICK_WIDTH, height: 12, borderRadius: 1, backgroundColor: share.drawn }} />
              <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
                {share.label}
              </Text>
              <Text variant={TextVariant.BodySm} fontWeight={FontWeight.Medium}>
                {share.value}
              </Text>
            </View>
          ))}
        </View>
      ) : null}
    </View>
  );
});

function ticksOf(shares: readonly { part: number; drawn: string }[]): Tick[] {
  const counts = spreadTicks(
    shares.map(({ part }) => part),
    TICKS,
  );
  const ticks: Tick[] = [];
  shares.forEach(({ drawn }, share) => {
    for (let at = 0; at < (counts[share] ?? 0); at++) {
      const length = at === 0 ? LENGTH.first : ticks.length % 5 === 0 ? LENGTH.fifth : LENGTH.other;
      ticks.push({ color: drawn, length });
    }
  });
  return ticks;
}
