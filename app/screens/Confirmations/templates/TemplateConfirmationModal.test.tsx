import { expect, it } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { Engine } from '~/core/Engine';
import { openPayingWallet } from '~/test/openPayingWallet';
import { ConfirmationSelectorsIDs as IDs } from '../testIds';

const PATIENT = { timeout: 15_000 };
const byId = (testId: string) => page.getByTestId(testId);
const see = (testId: string, text: string | RegExp) => expect.element(byId(testId), PATIENT).toHaveTextContent(text);
const gone = (testId: string) => expect.element(byId(testId), PATIENT).not.toBeInTheDocument();

it('shows a result until it is seen, and covers the gaps of a flow that no tap can close', async () => {
  await openPayingWallet();
  const { ApprovalController } = Engine.context;
  const { id } = ApprovalController.startFlow({ loadingText: 'Adding the account' });
  await see(IDs.FLOW_LOADER, 'Adding the account');
  await userEvent.keyboard('{Escape}');

  const success = ApprovalController.showSuccess({ message: 'The account is here.' });
  await see(IDs.TEMPLATE_MODAL, /Done.*The account is here/);
  await gone(IDs.FLOW_LOADER);
  await byId(IDs.CONFIRM_BUTTON).click();
  await success;
  await see(IDs.FLOW_LOADER, 'Adding the account');

  const failure = ApprovalController.showError({ error: 'The name is taken.', flowToEnd: id });
  await see(IDs.TEMPLATE_MODAL, /This didn't work.*The name is taken/);
  await userEvent.keyboard('{Escape}');
  await failure;
  await gone(IDs.TEMPLATE_MODAL);
  await gone(IDs.FLOW_LOADER);
});
