/*
 * Drives the template sheet and the flow loader through the real controllers and reads what the
 * screen shows. The promises of the approvals are kept while a sheet is open and awaited only
 * after it has been closed, since they settle with the user's answer. The first test follows one
 * flow from start to end, the second a transaction whose status is set by hand.
 */
import { ApprovalType } from '@nembra/primitives';
import type { TransactionMeta } from '@nembra/transaction-controller';
import { expect, it } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { Engine } from '~/core/Engine';
import { openPayingWallet } from '~/test/openPayingWallet';
import { ConfirmationSelectorsIDs as IDs, SmartTransactionStatusSelectorsIDs as StatusIDs } from '../testIds';

const byId = (testId: string) => page.getByTestId(testId);
const see = (testId: string, text: string | RegExp) => expect.element(byId(testId)).toHaveTextContent(text);
const gone = (testId: string) => expect.element(byId(testId)).not.toBeInTheDocument();

it('shows a result until it is closed, and covers the gaps of a flow with a layer that no tap can close', async () => {
  await openPayingWallet();
  const { ApprovalController } = Engine.context;
  const { id } = ApprovalController.startFlow({ loadingText: 'Adding the account' });
  await see(IDs.FLOW_LOADER, 'Adding the account');
  // That the loader is seen again after the success result shows that this key did not end the
  // flow.
  await userEvent.keyboard('{Escape}');

  const success = ApprovalController.showSuccess({ message: 'The account is here.' });
  await see(IDs.TEMPLATE_MODAL, /Done.*The account is here/);
  await gone(IDs.FLOW_LOADER);
  await byId(IDs.CONFIRM_BUTTON).click();
  await success;
  await see(IDs.FLOW_LOADER, 'Adding the account');

  // `flowToEnd` closes the flow along with the error, so no loader may return after this result.
  const failure = ApprovalController.showError({ error: 'The name is taken.', flowToEnd: id });
  await see(IDs.TEMPLATE_MODAL, /This didn't work.*The name is taken/);
  // Escape rejects the approval, but `failure` must still resolve, or the `await` below would fail
  // the test.
  await userEvent.keyboard('{Escape}');
  await failure;
  await gone(IDs.TEMPLATE_MODAL);
  await gone(IDs.FLOW_LOADER);
});

it("shows the progress of a site's payment through a relay, which continues when the view is closed", async () => {
  const { ask } = await openPayingWallet();
  const { ApprovalController, TransactionController } = Engine.context;
  const { transactionMeta } = await ask({ to: `0x${'77'.repeat(20)}`, value: '0x1' }, { requireApproval: false });
  const show = (creationTime: number) =>
    ApprovalController.addRequest(
      {
        origin: 'https://harbor.example',
        type: ApprovalType.SmartTransactionStatus,
        requestState: { chainId: '0x1', creationTime, transactionId: transactionMeta.id },
      },
      true,
    );
  const read = () => TransactionController.state.transactions.find(({ id }) => id === transactionMeta.id)!;
  const turn = (status: TransactionMeta['status']) =>
    TransactionController.updateTransaction({ ...read(), status }, '');

  // Waits for the real payment to finish first, so that its own updates do not overwrite the
  // statuses set below.
  await expect.poll(() => read().status).toBe('confirmed');
  turn('signed');
  const closed = show(Date.now());
  await see(IDs.TEMPLATE_MODAL, /Sending your payment.*harbor\.example/);
  await byId(StatusIDs.CLOSE_BUTTON).click();
  await closed;
  expect(read().status).toBe('signed');

  // A creation time 60 seconds back brings up the text for a slow payment at once. The rejection
  // is caught here because this view is closed with Escape, not with its button.
  const late = show(Date.now() - 60_000).catch(() => undefined);
  await see(IDs.TEMPLATE_MODAL, /longer than usual.*don't send it again/);
  turn('failed');
  await see(IDs.TEMPLATE_MODAL, "This payment wasn't made");
  await userEvent.keyboard('{Escape}');
  await late;
  await gone(IDs.TEMPLATE_MODAL);
});
