/*
 * Lists the periods of a series as pills in a scroller, and marks the live one with a pulsing dot
 * and the time left. Each pill works out its own period and phase from its market, so a change of
 * phase is handled inside the pill and the list need not know of it. The countdown is split off
 * once more, and other screens can use it with their own wording and size.
 */
import { FontWeight, Text, TextColor, TextVariant, Touchable, useTailwind } from '@nembra/design-system';
import type { PredictMarketRecord } from '@nembra/predict-controller';
import { memo } from 'react';
import { strings } from '~/locales/i18n';
import { ChipScroller } from '../parts/ChipScroller';
import { formatTime } from './formatTime';
import { LivePulseDot } from './LivePulseDot';
import { getStretch } from './stretch';
import { useCountdown } from './useCountdown';
import { useStretchPhase } from './useStretchPhase';

type Props = {
  /** The markets of one series, the earliest first. */
  markets: readonly PredictMarketRecord[];
  selectedId: string;
  onSelect: (market: PredictMarketRecord) => void;
};

/** Selects a period of a series. Each period has its own market. */
export function TimeSlotPicker({ markets, selectedId, onSelect }: Props) {
  return (
    <ChipScroller
      items={markets}
      keyOf={({ id }) => id}
      selectedKey={selectedId}
      testID="predict-time-slots"
      renderItem={(market) => <SlotPill market={market} isSelected={market.id === selectedId} onSelect={onSelect} />}
    />
  );
}

/**
 * Because of memo, a new selection renders just the pill that loses it and the one that gains it.
 * This holds as long as the caller passes the same market objects and the same onSelect function.
 */
const SlotPill = memo(function SlotPill({
  market,
  isSelected,
  onSelect,
}: {
  market: PredictMarketRecord;
  isSelected: boolean;
  onSelect: (market: PredictMarketRecord) => void;
}) {
  const tw = useTailwind();
  // A market may have no stretch, so the start below is read optionally and the countdown needs a
  // stretch as well as the live phase.
  const stretch = getStretch(market);
  const isLive = useStretchPhase(stretch) === 'live';
  const time = formatTime(stretch?.startMs);
  // The pill is announced as a radio button. The dot has no text, so the live state is put into
  // the label for screen readers.
  return (
    <Touchable
      accessibilityRole="radio"
      accessibilityState={{ selected: isSelected }}
      accessibilityLabel={isLive ? strings('predict.up_down.live_slot', { time }) : time}
      onPress={() => onSelect(market)}
      style={tw('min-h-11 flex-row items-center gap-1.5 rounded-xl px-3', isSelected && 'bg-muted')}
      pressedStyle={{ opacity: 0.7 }}
      testID={`predict-time-slot-${market.id}`}
    >
      {isLive ? <LivePulseDot /> : null}
      <Text
        variant={TextVariant.BodySm}
        fontWeight={FontWeight.Medium}
        color={isSelected ? TextColor.TextDefault : TextColor.TextAlternative}
      >
        {time}
      </Text>
      {isLive && stretch ? <TimeLeft untilMs={stretch.endMs} /> : null}
    </Touchable>
  );
});

/** A component of its own, because it renders every second. */
export function TimeLeft({
  untilMs,
  isLarge,
  write = String,
  testID,
}: {
  untilMs: number;
  isLarge?: boolean;
  /** Builds the text that contains the time. */
  write?: (time: string) => string;
  testID?: string;
}) {
  // The countdown's state lives in this component, so its ticks do not render the pill or card
  // around it. By default, write leaves the time as it is.
  const left = write(useCountdown(untilMs));
  return (
    <Text
      variant={isLarge ? TextVariant.HeadingSm : TextVariant.BodySm}
      color={isLarge ? TextColor.TextDefault : TextColor.TextAlternative}
      testID={testID}
    >
      {left}
    </Text>
  );
}
