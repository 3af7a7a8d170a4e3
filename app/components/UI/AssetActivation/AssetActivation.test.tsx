import { ApprovalType, XlmScope } from '@nembra/primitives';
import { testWallets } from 'local-world/wallets';
import { expect, it } from 'vitest';
import { page } from 'vitest/browser';
import { MoxelDialogApproval } from '~/components/UI/Moxels';
import { MoxelDialogSelectorsIDs } from '~/components/UI/Moxels/testIds';
import { TokenOverviewSelectorsIDs as ids } from '~/components/UI/TokenDetails';
import { TOKEN_DETAILS_SCREENS } from '~/components/UI/TokenDetails/routes';
import { getAssetTestId } from '~/components/UI/Tokens';
import { TOKEN_LIST_SCREENS } from '~/components/UI/Tokens/routes';
import { Engine } from '~/core/Engine';
import { EngineService } from '~/core/EngineService';
import { bringMoxelAccountsUpToDate } from '~/core/MoxelAccounts';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { TOKEN_LIST_TABLES } from '~/tables/tokenList';
import { TOKEN_PAGE_TABLES } from '~/tables/tokenPage';
import { withConfirm } from '~/test/openPayingWallet';
import { renderFeature } from '~/test/renderFeature';
import { AssetInactiveBadgeTestIds } from './AssetInactiveBadge';

const ADDRESS = 'stellar:pubnet/asset:EURC-GA5ZSEJYB37JRC5AVCIA5MOP4RHTM335X2KGX3IHOJAPP5RE34K4KZVN';

async function openWallet(): Promise<void> {
  const tables = {
    tokenList: () => TOKEN_LIST_TABLES,
    tokenPage: () => TOKEN_PAGE_TABLES,
    confirm: () => ({ sheets: { [ApprovalType.MoxelDialogConfirmation]: () => MoxelDialogApproval } }),
  };
  const feature = { screens: { ...TOKEN_LIST_SCREENS, ...TOKEN_DETAILS_SCREENS }, tables };
  await renderFeature(withConfirm(feature), testWallets.funded);
  await Engine.context.RemoteFeatureFlagController.updateRemoteFeatureFlags();
  EngineService.flushState();
  await bringMoxelAccountsUpToDate();
}

async function openTokenPage(token: { address: string; symbol: string }): Promise<void> {
  await openWallet();
  NavigationHolder.navigation?.navigate('AssetStackFlow', { chainId: 'stellar:pubnet', decimals: 7, ...token });
}

it('activates a token on Stellar and deactivates it again, each time after the user approves', async () => {
  await openTokenPage({ address: ADDRESS, symbol: 'EURC' });
  const badge = page.getByTestId(AssetInactiveBadgeTestIds.BADGE);
  await expect.element(badge).toBeInTheDocument();
  await page.getByRole('button', { name: 'Activate EURC' }).click();
  await page.getByTestId(MoxelDialogSelectorsIDs.CONFIRM).click();
  await expect.element(badge).not.toBeInTheDocument();

  await page.getByTestId(`${ids.ACTION_BUTTON}more`).click();
  await page.getByTestId('more-actions-deactivate-asset').click();
  await page.getByTestId(MoxelDialogSelectorsIDs.CONFIRM).click();
  await expect.element(badge).toBeInTheDocument();
});

it('marks a token in the list that the account cannot receive yet', async () => {
  await openWallet();
  const { AccountTreeController, AssetsController } = Engine.context;
  const account = AccountTreeController.getAccountsFromSelectedAccountGroup().find(({ scopes }) =>
    scopes.includes(XlmScope.Pubnet),
  );
  await AssetsController.addCustomAsset(account!.id, ADDRESS, { symbol: 'EURC', name: 'Euro Coin', decimals: 7 });
  NavigationHolder.navigation?.navigate(RouteNames.WALLET.TOKENS_FULL_VIEW);
  await expect.element(page.getByTestId(getAssetTestId('EURC'))).toHaveTextContent('Euro CoinInactive');
});

it('shows how much of the native coin can be sent', async () => {
  await openTokenPage({ address: 'stellar:pubnet/slip44:148', symbol: 'XLM' });
  // The network reserves half a coin for each entry of the account.
  await expect.element(page.getByText(/^You can send 1,9\d\d\.\d+ XLM\./)).toBeVisible();
});
