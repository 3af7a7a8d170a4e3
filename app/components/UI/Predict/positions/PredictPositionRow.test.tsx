/*
 * Renders one row without its title for an open, a won and a lost position, and compares its
 * joined text.
 */
import { type PredictPositionRecord, PredictPositionStatus } from '@nembra/predict-controller';
import { expect, it } from 'vitest';
import { renderScreen } from '~/test/renderScreen';
import { PredictPositionRow } from './PredictPositionRow';

const { OPEN, WON, LOST } = PredictPositionStatus;

// The open position loses 19.285714 - 20, shown as -$0.71. The won one gains 71.42 - 20 = 51.42;
// the unrounded value would give 51.43.
it.each([
  { status: OPEN, currentValue: 19.285714, text: /Pays \$71\.42 if you win\$19\.29-\$0\.71/ },
  // The claim pays this amount without its last fraction of a cent.
  { status: WON, currentValue: 71.428571, text: /at 28¢You won\$71\.42\+\$51\.42/ },
  { status: LOST, currentValue: 0, text: /at 28¢You lost\$0\.00/ },
])('says what a position pays, or how it ended: $status', async ({ text, ...facts }) => {
  const bought = { id: '1', outcome: 'No', size: 71.428571, initialValue: 20, avgPrice: 0.28 };
  const position = { ...bought, ...facts } as PredictPositionRecord;
  const screen = await renderScreen(() => <PredictPositionRow position={position} hasTitle={false} />);
  await expect.element(screen.getByTestId('predict-position-1')).toHaveTextContent(text);
});
