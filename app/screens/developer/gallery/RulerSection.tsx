import { Button, ButtonVariant, ProgressRuler, ScaleRuler, type Share, ShareRuler } from '@nembra/design-system';
import { useState } from 'react';
import { Sample } from './Sample';

const SHARES: Share[] = [
  { label: 'Money', part: 24, value: '24%', color: 'money' },
  { label: 'Tokens', part: 64, value: '64%', color: 'tokens' },
  { label: 'DeFi', part: 12, value: '12%', color: 'defi' },
];
const ALL_SHARES: Share[] = [
  { label: 'Money', part: 0.1, value: '<1%', color: 'money' },
  { label: 'Tokens', part: 50, value: '50%', color: 'tokens' },
  { label: 'Perps', part: 20, value: '20%', color: 'perps' },
  { label: 'Predict', part: 15, value: '15%', color: 'predict' },
  { label: 'DeFi', part: 15, value: '15%', color: 'defi' },
];
const HOURS = [
  { at: 0.08, text: '12:00' },
  { at: 0.33, text: '18:00' },
  { at: 0.58, text: '0:00' },
  { at: 0.83, text: '6:00' },
];

export function RulerSection() {
  const [step, setStep] = useState(1);
  return (
    <>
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
