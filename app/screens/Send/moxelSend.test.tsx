import { InputFaultCode } from '@nembra/keyring-records';
import { MoxelNotAskedError } from '@nembra/moxel-utils';
import { SolScope } from '@nembra/primitives';
import { afterEach, expect, it, vi } from 'vitest';
import { page } from 'vitest/browser';
import { toggleBasicFunctionality } from '~/actions/settings';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { addMoxelAccount, SOL } from '~/test/addMoxelAccount';
import { expectRoute } from '~/test/currentRoute';
import { press } from '~/test/gestures';
import { withConfirm } from '~/test/openPayingWallet';
import { renderFeature } from '~/test/renderFeature';
import { handleSendPageNavigation } from './handleSendPageNavigation';
import { SEND_SCREENS } from './routes';
import {
  SendAmountSelectorsIDs as Amount,
  SendAssetSelectorsIDs as Asset,
  SendRecipientSelectorsIDs as Recipient,
  SendReviewSelectorsIDs as Review,
} from './testIds';
import { InitSendLocation } from './types';

const FRIEND = '7EcDhSYGxXyscszYEp35KHN8vvw3svAuLKTzXwCFLtV';
const fault = (code: string, message: string) => ({ valid: false, errors: [{ code, message }] });
const FINE = { valid: true, errors: [] };

afterEach(() => vi.restoreAllMocks());

it('sends a non-EVM coin after its Moxel has checked and shown the payment', async () => {
  const { store } = await renderFeature(withConfirm({ screens: SEND_SCREENS }));
  const confirmSend = vi.fn<(params: unknown) => unknown>(() => ({ status: 'declined' }));
  const { account } = await addMoxelAccount({
    getSpendable: () => ({ amount: '1.999' }),
    onAmountInput: ({ value }) => (value === '1' ? fault(InputFaultCode.TooSmall, 'The chain takes no 1') : FINE),
    onAddressInput: ({ value }) => (value === FRIEND ? FINE : fault(InputFaultCode.InvalidAddress, 'No such address')),
    confirmSend,
  });
  handleSendPageNavigation(NavigationHolder.navigation!.navigate, { location: InitSendLocation.HomePage });
  await press(Asset.row('SOL', SolScope.Mainnet));
  await press(Amount.key('1'));
  await expect.element(page.getByTestId(Amount.CONTINUE_BUTTON)).toHaveTextContent('The chain takes no 1');
  await press(Amount.key('.'));
  await press(Amount.key('5'));
  await press(Amount.CONTINUE_BUTTON);
  await expectRoute(RouteNames.SEND.RECIPIENT);

  await page.getByTestId(Recipient.ADDRESS_INPUT).fill('0x90F79bf6EB2c4f870365E785982E1f101E93b906');
  await expect.element(page.getByTestId(Recipient.ERROR)).toHaveTextContent('No such address');
  await expect.element(page.getByTestId(Recipient.REVIEW_BUTTON)).toBeDisabled();
  const field = page.getByTestId(Recipient.ADDRESS_INPUT);
  await field.fill(FRIEND);
  let decline = () => {};
  const answer = new Promise((resolve) => {
    decline = () => resolve({ status: 'declined' });
  });
  confirmSend.mockReturnValueOnce(answer);
  await press(Recipient.REVIEW_BUTTON);
  const order = { fromAccountId: account.id, toAddress: FRIEND, amount: '1.5', assetId: SOL };
  const payment = { ...order, reference: expect.any(String) };
  await expect.poll(() => confirmSend.mock.calls).toEqual([[payment]]);
  // If the address could be edited meanwhile, the user could confirm two payments.
  await expect.element(field).toHaveAttribute('readonly');
  decline();
  // After a rejection, the user stays on the screen and can continue.
  await expect.element(field).not.toHaveAttribute('readonly');
  await expectRoute(RouteNames.SEND.RECIPIENT);
  confirmSend.mockReturnValueOnce({ status: 'refused', errors: [{ code: 'x', message: 'Too little for the rent' }] });
  await press(Recipient.REVIEW_BUTTON);
  await expect.element(page.getByTestId(Recipient.REFUSAL)).toHaveTextContent('Too little for the rent');
  // The Moxel has stopped without an answer, so the payment's state is unknown.
  confirmSend.mockImplementationOnce(() => {
    throw new Error('The connection has ended.');
  });
  await press(Recipient.REVIEW_BUTTON);
  await expect.element(page.getByTestId(Review.FAILURE)).toHaveTextContent('It may have been sent');
  confirmSend.mockImplementationOnce(() => {
    throw new MoxelNotAskedError('It does not start.');
  });
  await press(Recipient.REVIEW_BUTTON);
  await expect.element(page.getByTestId(Review.FAILURE)).toHaveTextContent('Nothing was sent');
  store.dispatch(toggleBasicFunctionality(false));
  await expect.element(page.getByTestId(Review.FAILURE)).toHaveTextContent('basic functionality, which is turned off');
});
