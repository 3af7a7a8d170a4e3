import { ZERO_ADDRESS } from '@nembra/primitives';
import { testWallets } from 'local-world/wallets';
import { afterEach, expect, it, vi } from 'vitest';
import { page } from 'vitest/browser';
import { setLockTime } from '~/actions/settings';
import { Engine } from '~/core/Engine';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { simulatedPhone } from '~/platform/simulated-phone';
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

it('asks again after a lock, over nothing that is locked, and reports the link once', async () => {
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

it('leaves a payment that waits for its confirmation as it was', async () => {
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
  await press(ids.NOT_NOW_BUTTON);
  await expectRoute(FULL_SCREEN_CONFIRMATIONS.REDESIGNED_CONFIRMATIONS);
  expect([approvals(), statuses()]).toEqual([1, ['unapproved']]);
  simulatedPhone.openLink('vornel://home');
  await press(ids.CONTINUE_BUTTON);
  // No request waits unseen: it comes to lie over what the link has opened.
  await expectRoute(RouteNames.CONFIRMATION_REQUEST_MODAL);
  expect([approvals(), statuses()]).toEqual([1, ['unapproved']]);
});
