import { memo, useEffect, useMemo, useState } from 'react';
import { type AccessibilityActionEvent, Platform, View } from 'react-native';
import { Gesture, GestureDetector } from 'react-native-gesture-handler';
import Animated, { useAnimatedStyle, useSharedValue } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { useTailwind } from '../../classes/useTailwind';
import { useThemeColors } from '../../theme/useThemeColors';
import { layout } from '../../tokens/layout';
import { ProgressRuler } from '../Ruler/ProgressRuler';
import { Text } from '../Text/Text';
import { TextColor, TextVariant } from '../Text/types';
import { useSpan } from '../useSpan';
import { markAt, stepTo } from './stepTo';

export const SliderMarkColor = { Default: 'tick-default', Primary: 'primary-default', Muted: 'border-muted' } as const;
export type SliderMarkColor = (typeof SliderMarkColor)[keyof typeof SliderMarkColor];

export type SliderMark = { value: number; label?: string; color?: SliderMarkColor };

/** The quarters of a range from 0 to 100. */
export const DEFAULT_MARKS: readonly SliderMark[] = [0, 25, 50, 75, 100].map((value) => ({ value }));

export type SliderProps = {
  value: number;
  minimumValue?: number;
  maximumValue?: number;
  step?: number;
  /** While dragging. */
  onValueChange?: (value: number) => void;
  /** At release. */
  onDragEnd?: (value: number) => void;
  marks?: readonly SliderMark[];
  showRangeLabels?: boolean;
  showRangeDots?: boolean;
  onGrip?: () => void;
  /** The value has met a mark. */
  onMark?: (value: number) => void;
  formatValue?: (value: number) => string;
  isDisabled?: boolean;
  accessibilityLabel?: string;
  testID?: string;
};

const THUMB = 4;

/** A ruler with a hand on it. The hand follows the finger without waiting for the rest of the app. */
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
  const [draggedPart, setDraggedPart] = useState<number>();

  useEffect(() => {
    // The owner's echo of a value must not pull the hand back from under the finger.
    if (isHeld.value) return;
    position.value = part;
    current.value = value;
  }, [part, value, position, current, isHeld]);

  const change = (next: number, previous: number) => {
    setDraggedPart(partOf(next, minimumValue, maximumValue));
    onValueChange?.(next);
    const mark = markAt({ marks, from: previous, to: next });
    if (mark !== undefined) onMark?.(mark);
  };
  const grip = () => onGrip?.();
  const release = (last: number) => {
    setDraggedPart(undefined);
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
    .minDistance(0)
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
  const tap = Gesture.Tap()
    .enabled(!isDisabled)
    .onEnd(({ x }) => {
      moveTo(x);
      scheduleOnRN(release, current.value);
    });

  const hand = useAnimatedStyle(() => ({ transform: [{ translateX: position.value * (span - THUMB) }] }), [span]);

  const nudge = (steps: number) => {
    const next = stepTo({ part: partOf(value + steps * step, minimumValue, maximumValue), ...range });
    if (isDisabled || next === value) return;
    onValueChange?.(next);
    onDragEnd?.(next);
  };

  return (
    <View testID={testID} style={tw('gap-1', isDisabled && 'opacity-50')}>
      <GestureDetector gesture={Gesture.Race(pan, tap)}>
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
          style={[tw('justify-center'), { minHeight: layout.touch }]}
        >
          <ProgressRuler progress={draggedPart ?? part} fields={4} ticksPerField={10} isDecoration />
          <Animated.View
            style={[
              tw('absolute left-0 rounded-full'),
              { width: THUMB, height: 32, top: 6, backgroundColor: colors['icon-default'] },
              hand,
            ]}
          />
        </View>
      </GestureDetector>
      {showRangeDots ? (
        <View style={[tw('flex-row justify-between'), { height: 4 }]}>
          {marks.map((mark) => (
            <View
              key={mark.value}
              style={[tw('h-1 w-1 rounded-full'), { backgroundColor: colors[mark.color ?? SliderMarkColor.Default] }]}
            />
          ))}
        </View>
      ) : null}
      {showRangeLabels ? (
        <View style={tw('flex-row justify-between')}>
          {[minimumValue, maximumValue].map((end) => (
            <Text key={end} variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
              {marks.find((mark) => mark.value === end)?.label ?? formatValue(end)}
            </Text>
          ))}
        </View>
      ) : null}
    </View>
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

// Android takes whole numbers only; what it reads out is the text.
function announced(value: number): number {
  return Platform.OS === 'web' ? value : Math.round(value);
}
