import { memo, useEffect, useMemo, useReducer, useState } from 'react';
import { type AccessibilityActionEvent, Platform, View } from 'react-native';
import { Gesture, GestureDetector } from 'react-native-gesture-handler';
import Animated, { useAnimatedStyle, useSharedValue } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { useTailwind } from '../../classes/useTailwind';
import { useThemeColors } from '../../theme/useThemeColors';
import { layout } from '../../tokens/layout';
import { useIsTextEnlarged } from '../../useTextScale';
import { Graduations, TICK_WIDTH } from '../Ruler/Graduations';
import { RulerLabels } from '../Ruler/RulerLabels';
import { TextColor } from '../Text/types';
import { useSpan } from '../useSpan';
import { markAt, nearestOf, stepTo } from './stepTo';

export const SliderMarkColor = { Default: 'tick-default', Primary: 'primary-default', Muted: 'border-muted' } as const;
export type SliderMarkColor = (typeof SliderMarkColor)[keyof typeof SliderMarkColor];

/** Fractions of the ruler's length, for short texts at its ends and for longer ones such as "100 %". */
const NEAR_END = 0.12;
const NEAR_LONG_END = 0.26;
const LONG_END = 5;

/** A long tick with an optional label. */
export type SliderMark = { value: number; label?: string; color?: SliderMarkColor };

/** The quarters of a range from 0 to 100. */
export const DEFAULT_MARKS: readonly SliderMark[] = [0, 25, 50, 75, 100].map((value) => ({ value }));

export type SliderProps = {
  value: number;
  minimumValue?: number;
  maximumValue?: number;
  step?: number;
  /** Called while dragging. */
  onValueChange?: (value: number) => void;
  onDragEnd?: (value: number) => void;
  marks?: readonly SliderMark[];
  showRangeLabels?: boolean;
  showRangeDots?: boolean;
  onGrip?: () => void;
  onMark?: (value: number) => void;
  formatValue?: (value: number) => string;
  isDisabled?: boolean;
  accessibilityLabel?: string;
  testID?: string;
};

const LENGTH = { long: 22, short: 12 };
/** Up to this number of steps, each has a tick. A finer range is drawn with `TICKS` ticks. */
const MOST_STEPS_DRAWN = 50;
const TICKS = 40;
const DOT = 4;
const HAND = 36;
const RING_SIZE = 18;
const RING = { width: RING_SIZE, height: RING_SIZE, borderRadius: RING_SIZE / 2, borderWidth: 5 };
const NEEDLE = { width: 3, height: HAND - RING_SIZE + 2, marginBottom: -2, borderRadius: 1.5 };
const HAND_PLACE = {
  position: 'absolute',
  top: layout.touch - HAND,
  left: (TICK_WIDTH - RING_SIZE) / 2,
  alignItems: 'center',
  pointerEvents: 'none',
} as const;

/** A ruler with a handle that can be dragged. The handle follows the finger even while JavaScript is busy. */
export const Slider = memo(function Slider({
  value,
  minimumValue = 0,
  maximumValue = 100,
  step = 1,
  onValueChange,
  onDragEnd,
  marks = DEFAULT_MARKS,
  showRangeLabels = false,
  showRangeDots = false,
  onGrip,
  onMark,
  formatValue = String,
  isDisabled = false,
  accessibilityLabel = '',
  testID,
}: SliderProps) {
  const tw = useTailwind();
  const colors = useThemeColors();
  const [span, onLayout] = useSpan();
  const range = useMemo(
    () => ({ minimum: minimumValue, maximum: maximumValue, step }),
    [minimumValue, maximumValue, step],
  );
  const part = partOf(value, minimumValue, maximumValue);
  const position = useSharedValue(part);
  const current = useSharedValue(value);
  const isHeld = useSharedValue(false);
  const [dragged, setDragged] = useState<number>();

  const [releases, countRelease] = useReducer((count: number) => count + 1, 0);

  // biome-ignore lint/correctness/useExhaustiveDependencies: after a release the handle returns to the controlled value.
  useEffect(() => {
    // A value that the parent passes back must not move the handle while the finger holds it.
    if (isHeld.value) return;
    position.value = part;
    current.value = value;
  }, [part, value, releases, position, current, isHeld]);

  const change = (next: number, previous: number) => {
    setDragged(next);
    onValueChange?.(next);
    const mark = markAt({ marks, from: previous, to: next });
    if (mark !== undefined) onMark?.(mark);
  };
  const grip = () => onGrip?.();
  const release = (last: number) => {
    setDragged(undefined);
    countRelease();
    onDragEnd?.(last);
  };

  const moveTo = (x: number) => {
    'worklet';
    const next = stepTo({ part: x / span, ...range });
    position.value = (next - range.minimum) / (range.maximum - range.minimum || 1);
    if (next === current.value) return;
    scheduleOnRN(change, next, current.value);
    current.value = next;
  };
  const pan = Gesture.Pan()
    .enabled(!isDisabled)
    .activeOffsetX([-4, 4])
    .failOffsetY([-12, 12])
    .onStart(({ x }) => {
      isHeld.value = true;
      scheduleOnRN(grip);
      moveTo(x);
    })
    .onUpdate(({ x }) => moveTo(x))
    .onFinalize(() => {
      if (!isHeld.value) return;
      isHeld.value = false;
      scheduleOnRN(release, current.value);
    });
  const hand = useAnimatedStyle(() => ({ transform: [{ translateX: position.value * (span - TICK_WIDTH) }] }), [span]);

  const isEnlarged = useIsTextEnlarged();
  const shown = dragged ?? value;
  const shownMarks = marks
    .filter((mark) => mark.value >= minimumValue && mark.value <= maximumValue)
    .map((mark) => ({ ...mark, at: partOf(mark.value, minimumValue, maximumValue) }));
  const steps = Math.round((maximumValue - minimumValue) / step);
  const count = steps > 0 && steps <= MOST_STEPS_DRAWN ? steps : TICKS;
  const longTicks = new Set([0, count, ...shownMarks.map(({ at }) => Math.round(at * count))]);
  // The small tolerance offsets floating-point errors, so that the tick under the handle counts as reached.
  const reached = partOf(shown, minimumValue, maximumValue) * count + 1e-9;
  const ticks = Array.from({ length: count + 1 }, (_, index) => ({
    length: longTicks.has(index) ? LENGTH.long : LENGTH.short,
    color: colors[index <= reached ? 'primary-default' : 'tick-default'] ?? '',
  }));

  const textByValue = new Map(
    showRangeLabels ? [minimumValue, maximumValue].map((end) => [end, formatValue(end)]) : [],
  );
  for (const mark of shownMarks) if (mark.label) textByValue.set(mark.value, mark.label);
  const nearEnd = formatValue(maximumValue).length < LONG_END ? NEAR_END : NEAR_LONG_END;
  const labels = [...textByValue]
    .sort(([a], [b]) => a - b)
    .map(([at, text]) => ({ at: partOf(at, minimumValue, maximumValue), text, isPresent: at === shown }))
    // An enlarged label this near to that of an end would break between its letters.
    .filter(({ at }) => !isEnlarged || at === 0 || at === 1 || (at > nearEnd && at < 1 - nearEnd));

  const labelled = labels.map(({ at }) => at);
  const tap = Gesture.Tap()
    .enabled(!isDisabled)
    .onEnd(({ x, y }) => {
      // The middle of a label at an end is not where its tick is.
      moveTo(y > layout.touch ? nearestOf(labelled, x / span) * span : x);
      scheduleOnRN(release, current.value);
    });

  const nudge = (by: number) => {
    const next = stepTo({ part: partOf(value + by * step, minimumValue, maximumValue), ...range });
    if (isDisabled || next === value) return;
    onValueChange?.(next);
    onDragEnd?.(next);
  };

  return (
    <GestureDetector gesture={Gesture.Race(pan, tap)}>
      <View testID={testID} style={tw('gap-1', isDisabled && 'opacity-50')}>
        <View
          accessible
          accessibilityRole="adjustable"
          accessibilityLabel={accessibilityLabel}
          aria-disabled={isDisabled}
          aria-valuemin={announced(minimumValue)}
          aria-valuemax={announced(maximumValue)}
          aria-valuenow={announced(value)}
          aria-valuetext={formatValue(value)}
          accessibilityActions={[{ name: 'increment' }, { name: 'decrement' }]}
          onAccessibilityAction={({ nativeEvent }: AccessibilityActionEvent) =>
            nudge(nativeEvent.actionName === 'increment' ? 1 : -1)
          }
          {...(Platform.OS === 'web' && keyboard(nudge))}
          onLayout={onLayout}
          style={{ minHeight: layout.touch, paddingTop: layout.touch - HAND }}
        >
          <Graduations ticks={ticks} height={LENGTH.long} />
          <Animated.View testID={testID && `${testID}-needle`} style={[HAND_PLACE, hand]}>
            <View style={[NEEDLE, { backgroundColor: colors['primary-default'] }]} />
            <View style={[RING, tw('border-primary-default bg-default')]} />
          </Animated.View>
        </View>
        {showRangeDots ? (
          <View style={{ height: DOT, marginHorizontal: TICK_WIDTH / 2 }}>
            {shownMarks.map((mark) => (
              <View
                key={mark.value}
                style={[
                  tw('absolute rounded-full'),
                  { width: DOT, height: DOT, left: `${mark.at * 100}%`, marginLeft: -DOT / 2 },
                  { backgroundColor: colors[mark.color ?? SliderMarkColor.Default] },
                ]}
              />
            ))}
          </View>
        ) : null}
        {labels.length > 0 ? (
          // A label at an end lies on one side of its tick, while half of its neighbour's label extends towards it.
          <RulerLabels labels={labels} presentColor={TextColor.PrimaryDefault} endShare={2 / 3} />
        ) : null}
      </View>
    </GestureDetector>
  );
});

function partOf(value: number, minimum: number, maximum: number): number {
  return maximum > minimum ? Math.min(1, Math.max(0, (value - minimum) / (maximum - minimum))) : 0;
}

function keyboard(nudge: (steps: number) => void) {
  const steps: Record<string, number> = {
    ArrowRight: 1,
    ArrowUp: 1,
    ArrowLeft: -1,
    ArrowDown: -1,
    PageUp: 10,
    PageDown: -10,
  };
  return {
    tabIndex: 0,
    onKeyDown: (event: { key: string; preventDefault(): void }) => {
      const by = steps[event.key];
      if (by === undefined) return;
      event.preventDefault();
      nudge(by);
    },
  } as object;
}

// Android accepts only whole numbers here; screen readers read out the text.
function announced(value: number): number {
  return Platform.OS === 'web' ? value : Math.round(value);
}
