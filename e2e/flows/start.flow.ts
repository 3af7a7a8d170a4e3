/*
 * Checks that a phone without a wallet opens at the root path with the app's name and its promise.
 */
import { expect, it } from 'vitest';
import { setStage } from '../support/openApp';

it('opens the wallet in a browser', async () => {
  const { openPhone } = await setStage();
  const page = await openPhone();
  await page.getByTestId('app-name').click();
  await page.getByText('Your keys stay on your phone.').waitFor();
  expect(new URL(page.url()).pathname).toBe('/');
});
