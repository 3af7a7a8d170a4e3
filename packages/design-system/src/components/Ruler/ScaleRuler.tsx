import { memo, useMemo, useState } from 'react';
import { View } from 'react-native';
import { useTailwind } from '../../classes/useTailwind';
import { useThemeColors } from '../../theme/useThemeColors';
import { useTextScale } from '../../useTextScale';
import { Text } from '../Text/Text';
import { TextColor, TextVariant } from '../Text/types';
import { Graduations, type Tick } from './Graduations';

const TICKS = 49;
/** Half of the width that a short label needs. */
const LEAST_ROOM = 20;
/** The average width of a letter, and the least space between two labels. */
const LETTER = 6;
const GAP = 4;
/** Labels with a larger scale would overlap. */
const LARGEST_SCALE = 1.4;
const LENGTH = { labelled: 18, third: 10, other: 6 };

export type ScaleLabel = {
  /** The position, from 0 at the start to 1 at the end. */
  at: number;
  text: string;
};

/** The scale below a chart, with a long tick at each label. */
export const ScaleRuler = memo(function ScaleRuler({
  labels,
  testID,
}: {
  labels: readonly ScaleLabel[];
  testID?: string;
}) {
  const tw = useTailwind();
  const color = useThemeColors()['tick-default'] ?? '';
  const scale = Math.min(useTextScale(), LARGEST_SCALE);
  const leastRoom = LEAST_ROOM * scale;
  const [width, setWidth] = useState(0);
  const shown = useMemo(() => leaveOutCrowded(labels, width / (LETTER * scale)), [labels, width, scale]);

  const ticks = useMemo<Tick[]>(() => {
    const labelled = new Set(shown.map(({ at }) => Math.round(at * (TICKS - 1))));
    return Array.from({ length: TICKS }, (_, index) => ({
      color,
      length: labelled.has(index) ? LENGTH.labelled : index % 3 === 0 ? LENGTH.third : LENGTH.other,
    }));
  }, [shown, color]);

  return (
    <View testID={testID} onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width)} style={tw('gap-1')}>
      <Graduations ticks={ticks} height={LENGTH.labelled} />
      <View style={tw('flex-row')}>
        {/* The labels are positioned absolutely, so this empty text keeps the height of a line. */}
        <Text variant={TextVariant.BodyXs} maxFontSizeMultiplier={LARGEST_SCALE} style={{ opacity: 0 }} aria-hidden>
          {' '}
        </Text>
        {width > 0 &&
          shown.map(({ at, text }) => {
            // Each label is centred on its tick in a box that reaches to the nearer edge, so that it is never cut.
            const center = (Math.round(at * (TICKS - 1)) / (TICKS - 1)) * width;
            const room = Math.min(center, width - center);
            const isAtEnd = room < leastRoom;
            const half = isAtEnd ? leastRoom : room;
            const left = Math.min(Math.max(0, center - half), width - 2 * half);
            const textAlign = isAtEnd ? (at < 0.5 ? 'left' : 'right') : 'center';
            return (
              <Text
                key={`${at}${text}`}
                variant={TextVariant.BodyXs}
                color={TextColor.TextAlternative}
                numberOfLines={1}
                maxFontSizeMultiplier={LARGEST_SCALE}
                style={{ position: 'absolute', left, width: 2 * half, textAlign }}
              >
                {text}
              </Text>
            );
          })}
      </View>
    </View>
  );
});

/** The labels that do not run into the one before them. `width` is the ruler's width in letters. */
function leaveOutCrowded(labels: readonly ScaleLabel[], width: number): readonly ScaleLabel[] {
  if (width === 0) return labels;
  let taken = Number.NEGATIVE_INFINITY;
  return labels.filter(({ at, text }) => {
    const start = Math.min(Math.max(0, at * width - text.length / 2), width - text.length);
    if (start < taken) return false;
    taken = start + text.length + GAP / LETTER;
    return true;
  });
}
