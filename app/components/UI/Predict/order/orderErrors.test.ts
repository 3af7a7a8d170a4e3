import { Side } from '@nembra/predict-controller';
import { expect, it } from 'vitest';
import { describePreviewError } from './orderErrors';

it.each([
  { side: Side.BUY, isAdvised: true },
  { side: Side.SELL, isAdvised: false },
])('advises a smaller amount for a $side where too little is offered: $isAdvised', ({ side, isAdvised }) => {
  const text = describePreviewError(new Error('not enough bids to match user share amount'), side);
  expect(text.includes('smaller')).toBe(isAdvised);
});
