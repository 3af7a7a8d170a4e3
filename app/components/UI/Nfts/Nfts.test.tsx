import { SolScope } from '@nembra/primitives';
import { collections } from 'local-world/addresses';
import { controlWorld } from 'local-world/control';
import { testWallets } from 'local-world/wallets';
import { afterEach, expect, it } from 'vitest';
import { page } from 'vitest/browser';
import { setNftAutoDetectionModalOpen } from '~/actions/security';
import { NftMediaTestIds } from '~/components/UI/NftMedia';
import { Engine } from '~/core/Engine';
import { EngineService } from '~/core/EngineService';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { addMoxelAccount } from '~/test/addMoxelAccount';
import { press } from '~/test/gestures';
import { renderFeature } from '~/test/renderFeature';
import { worldUrl } from '~/test/worldUrl';
import { NFT_SCREENS, NFT_SHEETS } from './routes';
import { NftTestIds as ids, NftDetectionModalSelectorsIDs } from './testIds';

const SOON = { timeout: 40_000 };
const control = controlWorld(worldUrl);

afterEach(() => control.setScenario('nfts', 'normal'));

const text = (words: string) => page.getByText(words, { exact: true });
const open = (name: typeof RouteNames.WALLET.NFTS_FULL_VIEW | typeof RouteNames.ADD_CUSTOM_COLLECTIBLE) =>
  NavigationHolder.navigation?.navigate(name);
const readMediaRequests = async () =>
  (await control.readRequests('nfts')).filter(({ path }) => path?.startsWith('/media')).length;

async function openGrid() {
  const app = await renderFeature({ screens: NFT_SCREENS, sheets: NFT_SHEETS });
  app.store.dispatch(setNftAutoDetectionModalOpen(true));
  return app;
}

it('finds NFTs once the user allows it, and shows, favourites and removes one', async () => {
  await renderFeature({ screens: NFT_SCREENS, sheets: NFT_SHEETS });
  open(RouteNames.WALLET.NFTS_FULL_VIEW);
  await expect.element(page.getByTestId(NftDetectionModalSelectorsIDs.ALLOW_BUTTON), SOON).toBeVisible();
  await expect.element(page.getByTestId(ids.BANNER)).not.toBeInTheDocument();
  await press(NftDetectionModalSelectorsIDs.ALLOW_BUTTON);
  await expect.element(text('Dune 214'), SOON).toBeVisible();
  await expect.element(page.getByTestId(ids.GRID_ITEM('5'))).toHaveTextContent('×5');
  await expect.element(text('Claim your prize')).not.toBeInTheDocument();

  await press(ids.GRID_ITEM('214'));
  const details = page.getByTestId(ids.DETAILS);
  await expect.element(details, SOON).toHaveTextContent('0.5 ETH');
  await expect.element(details).toHaveTextContent('Ridges4');
  await press(ids.FAVORITE_BUTTON);
  await press(ids.OPTIONS_BUTTON);
  await press(ids.REMOVE_OPTION);
  await expect.element(text('NFT removed'), SOON).toBeVisible();
  await expect.element(page.getByTestId(ids.GRID_ITEM('214'))).not.toBeInTheDocument();
});

it('finds NFTs and offers to send them while Solana is the active network', async () => {
  await openGrid();
  await addMoxelAccount();
  const { MultichainNetworkController, PreferencesController } = Engine.context;
  await MultichainNetworkController.setActiveNetwork(SolScope.Mainnet);
  EngineService.flushState();
  PreferencesController.setUseNftDetection(true);
  open(RouteNames.WALLET.NFTS_FULL_VIEW);
  await press(ids.GRID_ITEM('214'));
  await expect.element(page.getByTestId(ids.SEND_BUTTON), SOON).toBeVisible();
  await press(ids.FAVORITE_BUTTON);
  await MultichainNetworkController.setActiveNetwork('mainnet');
  await expect.element(page.getByTestId(ids.FAVORITE_BUTTON)).toHaveAttribute('aria-pressed', 'true');
});

it('requests no media while they are switched off, and asks the user before it does', async () => {
  await openGrid();
  const { PreferencesController } = Engine.context;
  PreferencesController.setDisplayNftMedia(false);
  PreferencesController.setUseNftDetection(true);
  const before = await readMediaRequests();
  open(RouteNames.WALLET.NFTS_FULL_VIEW);
  await press(ids.GRID_ITEM('87'));
  await expect.element(page.getByTestId(ids.DETAILS).getByTestId(NftMediaTestIds.FALLBACK), SOON).toBeVisible();
  expect(await readMediaRequests()).toBe(before);
  await page.getByTestId(ids.DETAILS).getByText('Show', { exact: true }).click();
  await press(ids.MEDIA_CONFIRM);
  await expect.element(page.getByTestId(ids.DETAILS).getByTestId(NftMediaTestIds.PICTURE), SOON).toBeVisible();
});

it('explains why an NFT cannot be added', async () => {
  await openGrid();
  open(RouteNames.ADD_CUSTOM_COLLECTIBLE);
  await page.getByTestId(ids.ADD_ADDRESS).fill(collections.horizons.address);
  await page.getByTestId(ids.ADD_TOKEN_ID).fill('1.5');
  await press(ids.ADD_BUTTON);
  await expect.element(page.getByTestId(ids.ADD_FAILURE), SOON).toHaveTextContent('has to be whole');
  await page.getByTestId(ids.ADD_TOKEN_ID).fill('555');
  await press(ids.ADD_BUTTON);
  await expect.element(page.getByTestId(ids.ADD_FAILURE), SOON).toHaveTextContent("doesn't own");
});

it('plays a video whose URL does not reveal its type', async () => {
  await openGrid();
  const { NftController } = Engine.context;
  const film = `${worldUrl}/nfts/media/orbit`;
  const found = { address: collections.skies.address, tokenId: '77', chainId: '0x1', standard: 'ERC721' } as const;
  await NftController.addNfts([{ ...found, metadata: { name: 'Film', image: film } }], testWallets.funded.addresses[0]);
  open(RouteNames.WALLET.NFTS_FULL_VIEW);
  await press(ids.GRID_ITEM('77'));
  await expect.element(page.getByTestId(ids.DETAILS).getByTestId(NftMediaTestIds.VIDEO), SOON).toBeVisible();
});
