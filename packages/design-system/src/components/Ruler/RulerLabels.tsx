import { View } from 'react-native';
import { FontWeight } from '../../fonts/fontFace';
import { Text } from '../Text/Text';
import { TextColor, TextVariant } from '../Text/types';

export type RulerLabel = {
  /** The position, from 0 at the start to 1 at the end. */
  at: number;
  text: string;
  isPresent?: boolean;
};

/**
 * Labels below the long ticks of a ruler, in order. Each label wraps before it reaches its neighbours. Screen readers
 * skip them, since the ruler has its own label.
 */
export function RulerLabels({
  labels,
  presentColor,
  endShare = 1 / 2,
}: {
  labels: readonly RulerLabel[];
  presentColor: TextColor;
  /** The part of the distance to its neighbour that the first and the last label may take. */
  endShare?: number;
}) {
  const getBorder = (left: RulerLabel, right: RulerLabel) => {
    const isStart = left.at === 0;
    const isEnd = right.at === 1;
    const share = isStart === isEnd ? 1 / 2 : isStart ? endShare : 1 - endShare;
    return left.at + (right.at - left.at) * share;
  };
  let taken = 0;
  return (
    <View aria-hidden importantForAccessibility="no-hide-descendants" style={{ flexDirection: 'row' }}>
      {labels.map((label, index) => {
        const { at, text, isPresent } = label;
        const [before, after] = [labels[index - 1], labels[index + 1]];
        const toLeft = before ? at - getBorder(before, label) : at;
        const toRight = after ? getBorder(label, after) - at : 1 - at;
        const half = Math.min(toLeft, toRight);
        const textAlign = at === 0 ? 'left' : at === 1 ? 'right' : 'center';
        const [from, to] = textAlign === 'center' ? [at - half, at + half] : [at - toLeft, at + toRight];
        const gap = from - taken;
        taken = to;
        return (
          <Text
            key={at}
            variant={TextVariant.BodySm}
            fontWeight={isPresent ? FontWeight.Medium : FontWeight.Regular}
            color={isPresent ? presentColor : TextColor.TextAlternative}
            maxFontSizeMultiplier={1.4}
            style={{ marginLeft: `${gap * 100}%`, width: `${(to - from) * 100}%`, textAlign }}
          >
            {text}
          </Text>
        );
      })}
    </View>
  );
}
