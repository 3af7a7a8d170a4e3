import { View } from 'react-native';
import { expect, it } from 'vitest';
import { page } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import { FIRST_FACES } from '../../fonts/faces';
import { loadFaces } from '../../fonts/loadFaces.web';
import { Figure } from './Figure';

const FIGURES = [
  { amount: '$0.00' },
  { amount: '$1,812,739.98' },
  { amount: '$9,999,999,999,999.99' },
  { amount: '€1.234.567,89', decimalMark: ',' as const },
  { amount: '0.000000000000000001', unit: 'ETH' },
  { amount: '12,345,678.123456', unit: 'WMWMWMWM' },
];

it('shrinks instead of wrapping or overflowing the screen', async () => {
  await loadFaces(FIRST_FACES);
  const screen = await render(
    <div style={{ width: 300 }}>
      {FIGURES.map((props) => (
        <Figure key={props.amount} testID="figure" {...props} />
      ))}
    </div>,
  );
  const tooLarge = () =>
    screen
      .getByTestId('figure')
      .elements()
      .map((element) => element.lastElementChild?.firstElementChild as HTMLElement)
      .filter((text) => text.scrollWidth > 300 || text.clientHeight !== 64)
      .map((text) => `${text.textContent} ${text.scrollWidth} x ${text.clientHeight}`);
  await expect.poll(tooLarge).toEqual([]);
});

it('hides a masked amount from screen readers', async () => {
  const screen = await render(<Figure amount="$12,739.98" isHidden />);
  expect(screen.container.innerHTML).not.toContain('739');
});

it('keeps its full size in a parent that is only as wide as its content', async () => {
  await render(
    <View style={{ alignSelf: 'flex-start' }}>
      <Figure amount="$739.98" testID="wrapped" />
    </View>,
  );
  for (let frame = 0; frame < 12; frame++) await new Promise(requestAnimationFrame);
  expect(getComputedStyle(page.getByText('$739').element()).fontSize).toBe('56px');
});
