import { expect, it } from 'vitest';
import { render } from 'vitest-browser-react';
import { App } from './App';

it('draws the first screen', async () => {
  const screen = await render(<App />);
  await expect.element(screen.getByTestId('app-name')).toHaveTextContent('Vornel');
});
