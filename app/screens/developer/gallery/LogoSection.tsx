/*
 * Shows the app's marks at several sizes, its animated start and a QR code of the sample address.
 * One counter replays the animations.
 */
import { Button, ButtonVariant, Mark, MarkRuler, QrCode, SplashMark, WordMark } from '@nembra/design-system';
import { useState } from 'react';
import { Sample } from './Sample';
import { ADDRESS } from './samples';

export function LogoSection() {
  // Used as the React key of both SplashMark and MarkRuler. Going from 0 to 1 makes React discard
  // the two and mount new ones, which starts them afresh. One press restarts both, though the
  // button stands in the first one's sample.
  const [round, setRound] = useState(0);
  return (
    <>
      <Sample name="Mark" isRow>
        {[16, 24, 48, 96].map((size) => (
          <Mark key={size} size={size} />
        ))}
      </Sample>
      <Sample name="Word mark">
        <WordMark size={24} />
        <WordMark size={48} />
      </Sample>
      <Sample name="Start of the app">
        <SplashMark key={round} />
        <Button variant={ButtonVariant.Secondary} size="sm" onPress={() => setRound(round + 1)}>
          Play again
        </Button>
      </Sample>
      <Sample name="QR code">
        <QrCode value={ADDRESS} accessibilityLabel="The address as a QR code" style={{ width: 200 }} />
      </Sample>
      <Sample name="First screen">
        <MarkRuler key={round} isAnimated />
      </Sample>
    </>
  );
}
