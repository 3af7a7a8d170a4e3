import { testWallets } from 'local-world/wallets';
import { expect, it } from 'vitest';
import { page } from 'vitest/browser';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { renderFeature } from '~/test/renderFeature';
import { ADD_ASSET_SCREENS } from './routes';
import { ImportTokenViewSelectorsIDs as ids } from './testIds';

const SOON = { timeout: 40_000 };

it('proposes what is much traded until something is typed, and keeps what was ticked there', async () => {
  await page.viewport(412, 915);
  await renderFeature({ screens: ADD_ASSET_SCREENS }, testWallets.new);
  NavigationHolder.navigation?.navigate('AddAsset' as never);
  const rowOf = (hasText: string) => page.getByTestId(ids.SEARCH_TOKEN_RESULT).filter({ hasText });
  const next = page.getByTestId(ids.NEXT_BUTTON);
  await rowOf('LPUDDLE').first().click(SOON);
  await expect.element(next).toHaveTextContent('1');
  await page.getByTestId(ids.SEARCH_BAR).fill('halden');
  await expect.element(rowOf('Halden Robotics').first(), SOON).toBeVisible();
  expect(rowOf('LPUDDLE').query()).toBeNull();
  await page.getByTestId(ids.SEARCH_BAR).fill('');
  await expect.element(rowOf('LPUDDLE').first(), SOON).toBeVisible();
  await expect.element(next).toHaveTextContent('1');
});
