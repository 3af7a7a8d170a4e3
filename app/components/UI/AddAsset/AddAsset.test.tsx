import { foreignAssets } from 'local-world/addresses';
import { testWallets } from 'local-world/wallets';
import { afterEach, expect, it, vi } from 'vitest';
import { page } from 'vitest/browser';
import { Engine } from '~/core/Engine';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { addMoxelAccount } from '~/test/addMoxelAccount';
import { renderFeature } from '~/test/renderFeature';
import { ADD_ASSET_SCREENS } from './routes';
import { ImportTokenViewSelectorsIDs as ids } from './testIds';

const SOON = { timeout: 40_000 };

afterEach(() => vi.restoreAllMocks());

it('suggests trending tokens until the user types, and keeps those selected there', async () => {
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

it('restores a hidden token of a non-EVM chain', async () => {
  await renderFeature({ screens: ADD_ASSET_SCREENS });
  await addMoxelAccount();
  const { AssetsController } = Engine.context;
  const { assetId, name } = foreignAssets.solanaDollar;
  AssetsController.hideAsset(assetId);
  NavigationHolder.navigation?.navigate('AddAsset' as never);
  await page.getByTestId(ids.SEARCH_BAR).fill(name);
  await page.getByTestId(ids.SEARCH_TOKEN_RESULT).filter({ hasText: 'USDC · Solana' }).click(SOON);
  await page.getByTestId(ids.NEXT_BUTTON).click();
  await page.getByTestId(ids.CONFIRM_BUTTON).click(SOON);
  await expect.poll(() => AssetsController.state.assetPreferences[assetId], SOON).toBeUndefined();
});
