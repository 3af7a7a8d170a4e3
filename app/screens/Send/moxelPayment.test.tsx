import { ApprovalType, BtcScope, TrxScope, XlmScope } from '@nembra/primitives';
import { testWallets } from 'local-world/wallets';
import { expect, it } from 'vitest';
import { page } from 'vitest/browser';
import { MoxelDialogApproval } from '~/components/UI/Moxels';
import { MoxelDialogSelectorsIDs } from '~/components/UI/Moxels/testIds';
import { Engine } from '~/core/Engine';
import { EngineService } from '~/core/EngineService';
import { bringMoxelAccountsUpToDate } from '~/core/MoxelAccounts';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { press } from '~/test/gestures';
import { withConfirm } from '~/test/openPayingWallet';
import { renderFeature } from '~/test/renderFeature';
import { derivePredefinedRecipientParams } from './derivePredefinedRecipientParams';
import { handleSendPageNavigation } from './handleSendPageNavigation';
import { SEND_SCREENS } from './routes';
import {
  SendAmountSelectorsIDs as Amount,
  SendAssetSelectorsIDs as Asset,
  SendRecipientSelectorsIDs as Recipient,
} from './testIds';
import { InitSendLocation } from './types';

it.each([
  ['BTC', BtcScope.Mainnet, testWallets.blocked.bitcoin],
  ['TRX', TrxScope.Mainnet, testWallets.blocked.tron],
  ['XLM', XlmScope.Pubnet, testWallets.blocked.stellar],
])('sends %s through its Moxel', async (symbol, chainId, recipient) => {
  const tables = {
    confirm: () => ({ sheets: { [ApprovalType.MoxelDialogConfirmation]: () => MoxelDialogApproval } }),
  };
  await renderFeature(withConfirm({ screens: SEND_SCREENS, tables }), testWallets.funded);
  await Engine.context.RemoteFeatureFlagController.updateRemoteFeatureFlags();
  EngineService.flushState();
  await bringMoxelAccountsUpToDate();
  // A scanned recipient limits the assets that can be sent, and is filled into the form.
  const isScanned = symbol === 'BTC';
  handleSendPageNavigation(NavigationHolder.navigation!.navigate, {
    location: InitSendLocation.HomePage,
    ...(isScanned && { predefinedRecipient: derivePredefinedRecipientParams(recipient) }),
  });
  await expect.element(page.getByTestId(Asset.row(symbol, chainId))).toBeVisible();
  if (isScanned) expect(page.getByTestId(Asset.row('ETH', '0x1')).elements()).toEqual([]);
  await page.getByTestId(Asset.row(symbol, chainId)).click();
  for (const key of symbol === 'BTC' ? ['0', '.', '0', '1'] : ['5']) await press(Amount.key(key));
  await press(Amount.CONTINUE_BUTTON);
  if (!isScanned) await page.getByTestId(Recipient.ADDRESS_INPUT).fill(recipient);
  if (symbol === 'XLM') {
    await page.getByTestId(Recipient.MEMO_INPUT).fill('104');
    // Only the recipient knows whether these digits are a number or a text.
    await expect.element(page.getByTestId(Recipient.REVIEW_BUTTON)).toBeDisabled();
    await page.getByRole('radio', { name: 'Memo ID (number)' }).click();
  }
  await press(Recipient.REVIEW_BUTTON);
  const question = page.getByTestId(MoxelDialogSelectorsIDs.CONTAINER);
  await expect.element(question).toHaveTextContent(recipient);
  if (symbol === 'XLM') await expect.element(question).toHaveTextContent('Memo (number)104');
  await page.getByTestId(MoxelDialogSelectorsIDs.CONFIRM).click();
  const { MultichainTransactionsController } = Engine.context;
  const readStatuses = () =>
    Object.values(MultichainTransactionsController.state.nonEvmTransactions)
      .flatMap((chains) => chains[chainId]?.transactions ?? [])
      .flatMap(({ status, to }) => (to.some(({ address }) => address === recipient) ? status : []));
  await expect.poll(readStatuses).toContain('confirmed');
  expect(readStatuses()).not.toContain('submitted');
});
