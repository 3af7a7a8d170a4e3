import { collections } from 'local-world/addresses';
import { testWallets } from 'local-world/wallets';
import { expect, it } from 'vitest';
import { page } from 'vitest/browser';
import { setNftAutoDetectionModalOpen } from '~/actions/security';
import { Engine } from '~/core/Engine';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { ConfirmationRowComponentIDs, ConfirmationSelectorsIDs } from '~/screens/Confirmations/testIds';
import { SEND_SCREENS } from '~/screens/Send/routes';
import { SendAmountSelectorsIDs as Amount, SendRecipientSelectorsIDs as Recipient } from '~/screens/Send/testIds';
import { expectRoute } from '~/test/currentRoute';
import { press } from '~/test/gestures';
import { withConfirm } from '~/test/openPayingWallet';
import { renderFeature } from '~/test/renderFeature';
import { NFT_SCREENS, NFT_SHEETS } from './routes';
import { NftTestIds as ids } from './testIds';

const SOON = { timeout: 40_000 };
const OTHER = testWallets.manyAccounts.addresses[1];

const { horizons, passes } = collections;

it.each([
  { id: '87', name: 'Tide 87', contract: horizons.address, standard: 'ERC721' as const, given: 1n },
  { id: '5', name: '3 × Season pass', contract: passes.address, standard: 'ERC1155' as const, given: 3n },
])('sends $name to a second wallet', async ({ id, name, contract, standard, given }) => {
  const { store } = await renderFeature(
    withConfirm({ screens: { ...NFT_SCREENS, ...SEND_SCREENS }, sheets: NFT_SHEETS }),
  );
  store.dispatch(setNftAutoDetectionModalOpen(true));
  Engine.context.PreferencesController.setUseNftDetection(true);
  const { AssetsContractController } = Engine.context;
  const readHoldings = async () =>
    (
      await AssetsContractController.getNftHoldings(OTHER, [{ address: contract, tokenId: id, standard }], 'mainnet')
    )[0];

  NavigationHolder.navigation?.navigate(RouteNames.WALLET.NFTS_FULL_VIEW);
  await press(ids.GRID_ITEM(id));
  await press(ids.SEND_BUTTON);
  if (standard === 'ERC1155') {
    await press(Amount.key('3'));
    await press(Amount.CONTINUE_BUTTON);
  }
  await page.getByTestId(Recipient.ADDRESS_INPUT).fill(OTHER);
  await press(Recipient.REVIEW_BUTTON);
  await expect.element(page.getByTestId(ConfirmationRowComponentIDs.HERO_AMOUNT), SOON).toHaveTextContent(name);
  await press(ConfirmationSelectorsIDs.CONFIRM_BUTTON);
  await expect.poll(readHoldings, SOON).toBe(given);
  // The confirmation opens this screen as it closes, which may be after the block.
  await expectRoute(RouteNames.TRANSACTIONS_VIEW);

  NavigationHolder.navigation?.navigate(RouteNames.WALLET.NFTS_FULL_VIEW);
  const item = page.getByTestId(ids.GRID_ITEM(id));
  if (standard === 'ERC721') await expect.element(item, SOON).not.toBeInTheDocument();
  else await expect.element(item, SOON).toHaveTextContent('×2');
});
