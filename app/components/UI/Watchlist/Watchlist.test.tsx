import { controlWorld } from 'local-world/control';
import { afterEach, expect, it, vi } from 'vitest';
import { page } from 'vitest/browser';
import { Engine } from '~/core/Engine';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { addMoxelAccount, SOL } from '~/test/addMoxelAccount';
import { renderFeature } from '~/test/renderFeature';
import { worldUrl } from '~/test/worldUrl';
import { WATCHLIST_SCREENS } from './routes';
import {
  getTrendingTokenRowItemTestId,
  WatchlistFullScreenViewSelectorsIDs as ids,
  WatchlistEmptyCTATestIds,
  WatchlistSearchContentTestIds,
  WatchlistStarButtonTestIds,
} from './testIds';

const SOON = { timeout: 40_000 };
const control = controlWorld(worldUrl);
const STORAGE = 'authenticated-user-storage';
const ETHER = 'eip155:1/slip44:60';

afterEach(() => control.setScenario(STORAGE, 'normal'));

const readStored = async () =>
  (await Engine.context.AuthenticatedUserStorageService.getAssetsWatchlist())?.assets ?? [];
/** Opens the watchlist after the sign-in: a request before it would only show an error on a slow machine. */
async function openWallet(): Promise<void> {
  await renderFeature({ screens: WATCHLIST_SCREENS });
  await vi.waitFor(readStored, SOON);
}
const stars = page.getByTestId(WatchlistStarButtonTestIds.BUTTON);
const row = (assetId: string) => page.getByTestId(getTrendingTokenRowItemTestId(assetId));

it('starts with suggestions, and stores ten quick stars and a move as one correct list for other phones', async () => {
  await openWallet();
  NavigationHolder.navigation?.navigate(RouteNames.WALLET.WATCHLIST_FULL_VIEW);
  await page.getByTestId(WatchlistEmptyCTATestIds.ADD_BUTTON).click(SOON);
  await expect.element(row(ETHER), SOON).toHaveTextContent('$2,500.00');
  await expect.poll(readStored, SOON).toHaveLength(6);
  const [first, second, ...others] = await readStored();

  await page.getByTestId(ids.SEARCH_BUTTON).click();
  await expect.element(page.getByTestId(WatchlistSearchContentTestIds.SKELETON_OVERLAY), SOON).not.toBeInTheDocument();
  await expect.element(stars.nth(0), SOON).toBeEnabled();
  for (const index of [0, 1, 2, 3, 4, 0, 1, 2, 3, 4]) await stars.nth(index).click();
  NavigationHolder.navigation?.goBack();
  // A token that was removed and starred again comes last.
  await expect.poll(readStored, SOON).toEqual([others.at(-1), first, second, ...others.slice(0, -1)]);

  await page.getByTestId(ids.EDIT_BUTTON).click();
  await page.getByTestId(ids.UNWATCH_STAR).first().click();
  await expect.poll(readStored, SOON).toEqual([first, second, ...others.slice(0, -1)]);
});

it('finds and watches the coin of a network that is not an EVM one', async () => {
  await openWallet();
  await addMoxelAccount();
  NavigationHolder.navigation?.navigate(RouteNames.WALLET.WATCHLIST_SEARCH);
  await page.getByRole('textbox').fill('solana');
  await expect.element(row(SOL), SOON).toBeVisible();
  await stars.first().click();
  await expect.poll(readStored, SOON).toContain(SOL);
});

it('moves a token to where it is dragged', async () => {
  await openWallet();
  const assets = [ETHER, 'eip155:137/slip44:966', 'eip155:56/slip44:714'];
  const { AuthenticatedUserStorageService } = Engine.context;
  await AuthenticatedUserStorageService.setAssetsWatchlist({ assets, version: 1 });
  NavigationHolder.navigation?.navigate(RouteNames.WALLET.WATCHLIST_FULL_VIEW);
  await page.getByTestId(ids.EDIT_BUTTON).click(SOON);
  const handles = page.getByTestId(ids.DRAG_HANDLE);
  await expect.element(handles.nth(2), SOON).toBeVisible();
  await handles.nth(0).dropTo(handles.nth(1), { steps: 10 });
  await expect.poll(readStored, SOON).toEqual([assets[1], assets[0], assets[2]]);
});

it('undoes a change that could not be saved, and never overwrites a list that it could not read', async () => {
  await openWallet();
  await Engine.context.AuthenticatedUserStorageService.setAssetsWatchlist({ assets: [ETHER], version: 1 });
  NavigationHolder.navigation?.navigate(RouteNames.WALLET.WATCHLIST_FULL_VIEW);
  await expect.element(row(ETHER), SOON).toBeVisible();
  await page.getByTestId(ids.EDIT_BUTTON).click();
  await control.setScenario(STORAGE, 'failing');
  await page.getByTestId(ids.UNWATCH_STAR).click();
  await expect.element(row(ETHER)).not.toBeInTheDocument();
  await expect.element(page.getByText("couldn't be saved"), SOON).toBeVisible();
  await expect.element(row(ETHER), SOON).toBeVisible();

  await control.setScenario(STORAGE, 'wrong');
  await control.forgetRequests(STORAGE);
  await page.getByTestId(ids.UNWATCH_STAR).click();
  // The change is sent a moment after the press. Until then the row may still be visible.
  await expect.poll(() => control.readRequests(STORAGE), SOON).not.toHaveLength(0);
  await expect.element(row(ETHER), SOON).toBeVisible();
  await control.setScenario(STORAGE, 'normal');
  expect(await readStored()).toEqual([ETHER]);
});
