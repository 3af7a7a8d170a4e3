/*
 * Checks that the details sheet of a failed perps withdrawal has a retry button. A signed-in
 * wallet supplies a full state, a copy of that state gets one failed transaction, and the modal
 * stack is then rendered with the sheet as its nested target. The wallet is stopped at the end.
 */
import { testWallets } from 'local-world/wallets';
import { expect, it } from 'vitest';
import { page } from 'vitest/browser';
import { strings } from '~/locales/i18n';
import { ACTIVITY_TABLES } from '~/tables/activity';
import { renderScreen } from '~/test/renderScreen';
import { startSignedInWallet } from '~/test/startWallet';
import { RootModalFlow } from './RootModalFlow';
import { RouteNames } from './routes';

it('offers to repeat a failed withdrawal from perps in its sheet', async () => {
  const wallet = await startSignedInWallet(testWallets.new);
  const [from] = testWallets.new.addresses;
  const failed = {
    id: 'failed',
    chainId: '0xa4b1',
    networkClientId: 'arbitrum',
    status: 'failed',
    time: 5,
    type: 'perpsWithdraw',
    txParams: { from, to: from },
  };
  const state = wallet.store.getState();
  const { backgroundState } = state.engine;
  // Copied level by level, since the state belongs to the store. The other controllers keep their
  // values.
  const engine = {
    backgroundState: {
      ...backgroundState,
      TransactionController: { ...backgroundState.TransactionController, transactions: [failed] },
    },
  } as unknown as typeof state.engine;
  // The inner `params` are the sheet's own: its `txIdentifier` is 'failed', the id of the
  // transaction above.
  await renderScreen(RootModalFlow, {
    name: RouteNames.MODAL.ROOT_MODAL_FLOW,
    params: { screen: RouteNames.SHEET.TRANSACTION_DETAILS, params: { txIdentifier: failed.id } } as never,
    state: { ...state, engine },
    tables: { activity: () => ({ retries: ACTIVITY_TABLES.retries }) },
  });
  await expect.element(page.getByRole('button', { name: strings('activity_details.retry') })).toBeVisible();
  await wallet.stop();
});
