/*
 * Shows the ruler components: a slider, stations, a countdown, shares, scales and progress. Three
 * separate states drive the live ones, namely the dragged leverage, the quote's deadline and the
 * backup step. The rest get fixed values that show their tones, their stale form and their ends at
 * 0 and 1.
 */
import {
  Button,
  ButtonVariant,
  FontWeight,
  ProgressRuler,
  QuoteCountdown,
  ScaleRuler,
  type Share,
  ShareRuler,
  Slider,
  StationRuler,
  Text,
} from '@nembra/design-system';
import { useState } from 'react';
import { Sample } from './Sample';

/**
 * The parts add up to 100, and the text beside each is written by hand, so change the two
 * together.
 */
const SHARES: Share[] = [
  { label: 'Money', part: 24, value: '24%', color: 'money' },
  { label: 'Tokens', part: 64, value: '64%', color: 'tokens' },
  { label: 'DeFi', part: 12, value: '12%', color: 'defi' },
];
/**
 * The first part, 0.1, is a sliver next to 50, and its text reads '<1%' because the label is not
 * worked out from the part.
 */
const ALL_SHARES: Share[] = [
  { label: 'Money', part: 0.1, value: '<1%', color: 'money' },
  { label: 'Tokens', part: 50, value: '50%', color: 'tokens' },
  { label: 'Perps', part: 20, value: '20%', color: 'perps' },
  { label: 'Predict', part: 15, value: '15%', color: 'predict' },
  { label: 'DeFi', part: 15, value: '15%', color: 'defi' },
];
/**
 * Positions are fractions of the width. Six hours take 0.25, as from 0.08 to 0.33, so the whole
 * width stands for 24 hours.
 */
const HOURS = [
  { at: 0.08, text: '12:00' },
  { at: 0.33, text: '18:00' },
  { at: 0.58, text: '0:00' },
  { at: 0.83, text: '6:00' },
];

/**
 * Marks at 1 and at multiples of 10 get a label: 1x, 10x, 20x, 30x and 40x. Those at 5, 15, 25 and
 * 35 have none. The first and last values equal the slider's minimum and maximum, so keep them in
 * step.
 */
const LEVERAGES = [1, 5, 10, 15, 20, 25, 30, 35, 40].map((value) => ({
  value,
  label: value === 1 || value % 10 === 0 ? `${value}x` : undefined,
}));
const ORDER = ['Ordered', 'Processing', 'Arrived'];
/**
 * Both the countdown's full length and the deadline set by the button use this, so a new quote
 * starts with its whole life left.
 */
const QUOTE_LIFE_MS = 30_000;

export function RulerSection() {
  // Runs 1, 2, 3, 4 and back to 1, since 4 % 4 + 1 is 1. Progress is thus 0.25 at the least and 1
  // at the most.
  const [step, setStep] = useState(1);
  const [leverage, setLeverage] = useState(10);
  // A moment in milliseconds, not a duration. It starts 22 of 30 seconds ahead, so the first quote
  // is already partly used up. State keeps it fixed while the slider or the step button renders
  // the section again.
  const [expiresAt, setExpiresAt] = useState(() => Date.now() + 22_000);
  return (
    <>
      <Sample name="To be dragged">
        <Slider
          value={leverage}
          onValueChange={setLeverage}
          minimumValue={1}
          maximumValue={40}
          marks={LEVERAGES}
          formatValue={(value) => `${value}x`}
          accessibilityLabel="Leverage"
        />
      </Sample>
      <Sample name="With stations">
        <StationRuler stations={ORDER} position={1} accessibilityLabel="Order" />
        <StationRuler stations={['$25K', '$50K', '$75K', '$100K']} position={1.55} accessibilityLabel="Prizes" />
        <StationRuler stations={ORDER} position={2} tone="success" accessibilityLabel="Order" />
      </Sample>
      <Sample name="A quote's time left">
        <QuoteCountdown
          expiresAt={expiresAt}
          lifeMs={QUOTE_LIFE_MS}
          describe={({ seconds, clock }) => (seconds > 0 ? `New quote in ${clock}` : 'Expired')}
        >
          <Text fontWeight={FontWeight.Medium}>1 ETH = 3,379.48 USDC</Text>
        </QuoteCountdown>
        <Button variant={ButtonVariant.Secondary} size="sm" onPress={() => setExpiresAt(Date.now() + QUOTE_LIFE_MS)}>
          New quote
        </Button>
      </Sample>
      <Sample name="Shares">
        <ShareRuler shares={SHARES} />
        <ShareRuler shares={ALL_SHARES} />
        <ShareRuler shares={SHARES} isStale />
      </Sample>
      <Sample name="Scale">
        <ScaleRuler labels={HOURS} />
        <ScaleRuler
          labels={[
            { at: 0, text: 'Mon' },
            { at: 1, text: 'Sun' },
          ]}
        />
      </Sample>
      <Sample name="Progress">
        <ProgressRuler progress={step / 4} accessibilityLabel="Backup" accessibilityValueText={`Step ${step} of 4`} />
        <Button variant={ButtonVariant.Secondary} size="sm" onPress={() => setStep((step % 4) + 1)}>
          Next step
        </Button>
        <ProgressRuler progress={0} accessibilityLabel="Nothing" />
        <ProgressRuler progress={0.1} fields={10} ticksPerField={6} accessibilityLabel="Part of your ETH" />
        <ProgressRuler progress={0.16} fields={10} ticksPerField={6} tone="warning" accessibilityLabel="At risk" />
        <ProgressRuler progress={1} tone="success" accessibilityLabel="Confirmations" />
      </Sample>
    </>
  );
}
