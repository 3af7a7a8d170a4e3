import { useState } from 'react';
import { afterEach, expect, it, vi } from 'vitest';
import { page } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import { Box, QuoteCountdown, Slider, StationRuler } from '../../index';
import { testDrag } from '../testDrag';

afterEach(() => vi.useRealTimers());

it('counts a quote down by the clock, never above its life or below zero', async () => {
  vi.useFakeTimers({ toFake: ['Date'] });
  const start = Date.now();
  const countdown = (expiresAt: number) => (
    <QuoteCountdown expiresAt={expiresAt} lifeMs={90_000} describe={({ clock }) => `Left ${clock}`} />
  );
  const screen = await render(countdown(start + 65_000));
  const timer = page.getByRole('timer');
  await expect.element(timer).toHaveTextContent('Left 1:05');
  vi.setSystemTime(start - 3_600_000);
  await expect.element(timer).toHaveTextContent('Left 1:30');
  vi.setSystemTime(start + 70_000);
  await expect.element(timer).toHaveTextContent('Left 0:00');
  // Waiting for the redraw has advanced the fake clock.
  await screen.rerender(countdown(Date.now() + 21_000));
  await expect.element(timer).toHaveTextContent('Left 0:21');
});

it.each([
  [Number.NaN, 'Ordered'],
  [1.99, 'Processing'],
  [7, 'Arrived'],
])('at %d the current station is %s', async (position, station) => {
  await render(
    <StationRuler stations={['Ordered', 'Processing', 'Arrived']} position={position} accessibilityLabel="Order" />,
  );
  await expect.element(page.getByRole('progressbar', { name: 'Order' })).toHaveAttribute('aria-valuetext', station);
});

it.each([
  { kept: 'takes it', most: 40, rests: 20 },
  { kept: 'allows less', most: 10, rests: 10 },
])(
  "a press above a label reports its value, and the handle moves to the parent's value when the parent $kept",
  async ({ most, rests }) => {
    const onDragEnd = vi.fn();
    await render(<Leverage most={most} onDragEnd={onDragEnd} />);
    const middleOf = (element: Element) => {
      const { left, width } = element.getBoundingClientRect();
      return left + width / 2;
    };
    const slider = page.getByRole('slider');
    const x = middleOf(page.getByText('20x').element()) - slider.element().getBoundingClientRect().left;
    await slider.click({ position: { x, y: 10 } });
    await expect.poll(() => onDragEnd.mock.calls).toEqual([[20]]);
    const needle = page.getByTestId('leverage-needle').element();
    await expect
      .poll(() => Math.abs(middleOf(needle) - middleOf(page.getByText(`${rests}x`).element())))
      .toBeLessThan(2);
  },
);

it("a press on a label chooses the label's value", async () => {
  const onDragEnd = vi.fn();
  await render(<Leverage most={40} onDragEnd={onDragEnd} />);
  for (const label of ['40x', '1x', '20x']) await page.getByText(label, { exact: true }).click();
  await expect.poll(() => onDragEnd.mock.calls).toEqual([[40], [1], [20]]);
});

it('is dragged to its end, and ignores a finger that scrolls over it', async () => {
  const onDragEnd = vi.fn();
  await render(<Leverage most={40} onDragEnd={onDragEnd} />);
  const slider = page.getByRole('slider');
  await testDrag(slider.element(), { y: 120, ms: 100 });
  await testDrag(slider.element(), { x: 200, ms: 200 });
  await expect.poll(() => onDragEnd.mock.calls).toEqual([[40]]);
  await expect.element(slider).toHaveAttribute('aria-valuenow', '40');
});

it('breaks no amount at its ends when text is twice as large', async () => {
  document.documentElement.style.fontSize = '32px';
  const formatValue = (value: number) => `${value}%`;
  const marks = [25, 50, 75].map((value) => ({ value, label: formatValue(value) }));
  await render(
    <Box paddingHorizontal={6} twClassName="flex-1">
      <Slider value={25} minimumValue={1} maximumValue={100} marks={marks} showRangeLabels formatValue={formatValue} />
    </Box>,
  );
  const text = document.createRange();
  text.selectNodeContents(page.getByText('100%', { exact: true }).element());
  expect(text.getClientRects()).toHaveLength(1);
});

function Leverage({ most, onDragEnd }: { most: number; onDragEnd(value: number): void }) {
  const [value, setValue] = useState(10);
  return (
    <Box paddingHorizontal={6} twClassName="flex-1">
      <Slider
        value={value}
        minimumValue={1}
        maximumValue={40}
        marks={[1, 10, 20, 40].map((mark) => ({ value: mark, label: `${mark}x` }))}
        onValueChange={(next) => setValue(Math.min(most, next))}
        onDragEnd={onDragEnd}
        testID="leverage"
      />
    </Box>
  );
}
