import { ZERO_ADDRESS } from '@nembra/primitives';
import { tokens } from 'local-world/addresses';
import { testWallets } from 'local-world/wallets';
import { afterEach, expect, it, vi } from 'vitest';
import { page } from 'vitest/browser';
import { setLockTime } from '~/actions/settings';
import { Engine } from '~/core/Engine';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { simulatedPhone } from '~/platform/simulated-phone';
import { ConfirmationSelectorsIDs } from '~/screens/Confirmations/testIds';
import { ChainType, handleSendPageNavigation, InitSendLocation } from '~/screens/Send';
import { SendAmountSelectorsIDs } from '~/screens/Send/testIds';
import { expectRoute } from '~/test/currentRoute';
import { press } from '~/test/gestures';
import { renderSignedInApp, submitPassword } from '~/test/renderApp';
import { analytics } from '~/util/analytics';
import { DeepLinkModalSelectorsIDs as ids } from './testIds';

const { FULL_SCREEN_CONFIRMATIONS, ONBOARDING, SETTINGS } = RouteNames;
const sheet = page.getByTestId(ids.CONTAINER);

afterEach(() => vi.restoreAllMocks());

it('asks again after a lock, never over the lock screen, and tracks the link once', async () => {
  const { store } = await renderSignedInApp();
  const track = vi.spyOn(analytics, 'trackEvent');
  store.dispatch(setLockTime(0));
  simulatedPhone.openLink('vornel://privacy');
  await expect.element(sheet).toBeVisible();
  simulatedPhone.set({ appPhase: 'background' });
  await expectRoute(RouteNames.LOCK_SCREEN);
  simulatedPhone.set({ appPhase: 'active' });
  await expectRoute(ONBOARDING.LOGIN);
  await expect.element(sheet).not.toBeInTheDocument();
  await submitPassword(testWallets.funded.password);
  await expect.element(sheet).toBeVisible();
  await press(ids.CONTINUE_BUTTON);
  await expectRoute(SETTINGS.SECURITY_SETTINGS);
  await expect.element(sheet).not.toBeInTheDocument();
  const events = () => track.mock.calls.filter(([{ name }]) => name === 'Deep Link Used');
  await expect.poll(events).toHaveLength(1);
});

it('leaves a payment that waits for confirmation as it was', async () => {
  await renderSignedInApp();
  const asset = { address: ZERO_ADDRESS, chainId: '0x1', symbol: 'ETH' };
  const predefinedRecipient = { address: testWallets.manyAccounts.addresses[1], chainType: ChainType.EVM };
  const location = InitSendLocation.HomePage;
  handleSendPageNavigation(NavigationHolder.navigation!.navigate, {
    location,
    asset,
    predefinedRecipient,
    amount: '1',
  });
  await press(SendAmountSelectorsIDs.CONTINUE_BUTTON);
  await expectRoute(FULL_SCREEN_CONFIRMATIONS.REDESIGNED_CONFIRMATIONS);
  const approvals = () => Object.keys(Engine.context.ApprovalController.state.pendingApprovals).length;
  const statuses = () => Engine.context.TransactionController.state.transactions.map(({ status }) => status);
  await expect.poll(approvals).toBe(1);
  simulatedPhone.openLink('vornel://privacy');
  // A screen above or below a link's question would look like the link's content.
  await new Promise((resolve) => setTimeout(resolve, 300));
  await expect.element(sheet).not.toBeInTheDocument();
  await expectRoute(FULL_SCREEN_CONFIRMATIONS.REDESIGNED_CONFIRMATIONS);
  expect([approvals(), statuses()]).toEqual([1, ['unapproved']]);
  await press(ConfirmationSelectorsIDs.CANCEL_BUTTON);
  await expect.element(sheet).toBeVisible();
  expect(approvals()).toBe(0);
  await press(ids.CONTINUE_BUTTON);
  await expectRoute(SETTINGS.SECURITY_SETTINGS);
});

it('says that it waits for the network, ignores a second press, and opens nothing over a later link', async () => {
  await renderSignedInApp();
  let answer: (details: { standard: 'ERC20'; decimals: number }) => void = () => undefined;
  vi.spyOn(Engine.context.AssetsContractController, 'getTokenStandardAndDetails').mockReturnValue(
    new Promise((resolve) => {
      answer = resolve;
    }),
  );
  const link = `ethereum:${tokens.dollar.address}@1/transfer?address=${testWallets.manyAccounts.addresses[1]}&uint256=5`;
  const waiting = page.getByText('Waiting for the network');
  simulatedPhone.openLink(link);
  await press(ids.CONTINUE_BUTTON);
  await expect.element(waiting).toBeVisible();
  // Wait longer than the time in which a repeated delivery is ignored.
  await new Promise((done) => setTimeout(done, 1000));
  simulatedPhone.openLink(link);
  await new Promise((done) => setTimeout(done, 300));
  await expect.element(sheet).not.toBeInTheDocument();
  simulatedPhone.openLink('vornel://privacy');
  await press(ids.CONTINUE_BUTTON);
  await expectRoute(SETTINGS.SECURITY_SETTINGS);
  answer({ standard: 'ERC20', decimals: 6 });
  await expect.element(waiting).not.toBeInTheDocument();
  await expectRoute(SETTINGS.SECURITY_SETTINGS);
});
