import { createBottomTabNavigator } from '@react-navigation/bottom-tabs';
import { createRef, useState } from 'react';
import { Text, TextInput } from 'react-native';
import { afterEach, expect, it, vi } from 'vitest';
import { ToastVariants } from '~/component-library/components/Toast';
import { ComponentErrorBoundary } from '~/components/UI/ComponentErrorBoundary';
import { ControllerEventToastBridge, type ToastRegistration } from '~/components/UI/ControllerEventToastBridge';
import { getNavbar } from '~/components/UI/Navbar';
import { isTabBarVisible, TabBar } from '~/components/UI/TabBar';
import type { OpenRoutes } from '~/components/UI/TabBar/isTabBarVisible';
import { EngineHolder } from '~/core/Engine/holder';
import { renderScreen } from '~/test/renderScreen';
import { startSignedInWallet } from '~/test/startWallet';
import { AppLogger } from '~/util/logger';
import { withUnmountOnTabBlur } from '~/util/navigation/UnmountOnTabBlur';
import { NavigationHolder } from './NavigationHolder';
import { RouteNames } from './routes';

const { WALLET, BROWSER, REWARDS_VIEW, TRANSACTIONS_VIEW } = RouteNames;

afterEach(() => vi.restoreAllMocks());

it.each([
  { path: [WALLET.HOME, WALLET.TAB_STACK_FLOW], isVisible: true },
  { path: [BROWSER.HOME], isVisible: false },
  { path: [RouteNames.TRENDING_VIEW, `${BROWSER.HOME}Page`], isVisible: false },
  { path: [REWARDS_VIEW], isVisible: true },
  { path: [REWARDS_VIEW, 'RewardsHome', RouteNames.REWARDS_DASHBOARD], isVisible: true },
  { path: [REWARDS_VIEW, 'RewardsHome', RouteNames.REWARDS_CAMPAIGNS_VIEW], isVisible: false },
])('shows the tabs on $path: $isVisible', ({ path, isVisible }) => {
  const open = path.reduceRight<OpenRoutes | undefined>((state, name) => ({ routes: [{ name, state }] }), undefined);
  expect(isTabBarVisible(open!)).toBe(isVisible);
});

it('records the selected tab, and remounts a tab that is not kept', async () => {
  const { Navigator, Screen } = createBottomTabNavigator();
  const Forgetful = withUnmountOnTabBlur(() => {
    const [text, setText] = useState('');
    return <TextInput value={text} onChangeText={setText} />;
  });
  const items = { [WALLET.HOME]: 'Wallet', [TRANSACTIONS_VIEW]: 'Activity' } as const;
  const screen = await renderScreen(() => (
    <Navigator screenOptions={{ headerShown: false }} tabBar={(bar) => <TabBar {...bar} items={items} />}>
      <Screen name={WALLET.HOME} component={Forgetful} />
      <Screen name={TRANSACTIONS_VIEW} component={Other} />
    </Navigator>
  ));
  await screen.getByRole('textbox').fill('typed');
  await screen.getByTestId('tab-bar-item-Activity').click();
  expect(screen.store.getState().navigation.currentBottomNavRoute).toBe(TRANSACTIONS_VIEW);
  await screen.getByTestId('tab-bar-item-Wallet').click();
  await expect.element(screen.getByRole('textbox')).toHaveValue('');
});

it('draws a tab that is not kept each time a screen above the tabs selects it', async () => {
  const { Navigator, Screen } = createBottomTabNavigator();
  const Forgetful = withUnmountOnTabBlur(() => <Text>Join us</Text>);
  const screen = await renderScreen(
    () => (
      <Navigator screenOptions={{ headerShown: false }}>
        <Screen name={WALLET.HOME} component={Other} />
        <Screen name={REWARDS_VIEW} component={Forgetful} />
      </Navigator>
    ),
    { name: RouteNames.HOME_TABS },
  );
  const { navigation } = NavigationHolder;
  for (let visit = 0; visit < 2; visit += 1) {
    navigation?.navigate(RouteNames.ACCOUNTS_MENU);
    await vi.waitFor(() => expect(screen.getRoute()?.name).toBe(RouteNames.ACCOUNTS_MENU));
    navigation?.navigate(RouteNames.HOME_TABS, { screen: REWARDS_VIEW });
    await expect.element(screen.getByText('Join us')).toBeVisible();
    navigation?.navigate(RouteNames.HOME_TABS, { screen: WALLET.HOME });
    await expect.element(screen.getByText('Join us')).not.toBeInTheDocument();
  }
});

it('rejects the request when the user goes back, unless a payment is in progress', async () => {
  const [onReject, whilePaying] = [vi.fn(), vi.fn()];
  const handler = createRef<() => void>();
  const screen = await renderScreen(
    getNavbar({ title: 'Send', onReject, qxPayRequestInProgressNavHandler: handler }).header,
  );
  await screen.getByTestId('Send-navbar-back-button').click();
  handler.current = whilePaying;
  await screen.getByTestId('Send-navbar-back-button').click();
  expect([onReject.mock.calls.length, whilePaying.mock.calls.length]).toEqual([1, 1]);
});

it.each([false, true])('keeps the screen when a part of it fails (only counted: %s)', async (dontTrackAsError) => {
  const report = vi.spyOn(AppLogger, 'error').mockImplementation(() => undefined);
  const onError = vi.fn();
  const screen = await renderScreen(() => (
    <>
      <ComponentErrorBoundary componentLabel="Chart" onError={onError} dontTrackAsError={dontTrackAsError}>
        <Broken />
      </ComponentErrorBoundary>
      <Text>The rest</Text>
    </>
  ));
  await expect.element(screen.getByText('The rest')).toBeVisible();
  expect(onError).toHaveBeenCalledOnce();
  expect(report.mock.calls.filter(([error]) => String(error).includes('No chart'))).toHaveLength(
    dontTrackAsError ? 0 : 1,
  );
});

it("shows a toast for a controller's event", async () => {
  const wallet = await startSignedInWallet();
  const registrations: ToastRegistration[] = [
    {
      eventName: 'PreferencesController:stateChange',
      handler: (_, { showToast }) => showToast({ variant: ToastVariants.Plain, labelOptions: [{ label: 'Saved' }] }),
    },
  ];
  const screen = await renderScreen(() => (
    <>
      <ControllerEventToastBridge registrations={registrations} />
      <Text>Listening</Text>
    </>
  ));
  await expect.element(screen.getByText('Listening')).toBeVisible();
  EngineHolder.context.PreferencesController.setIpfsGateway('https://gateway.example/ipfs/');
  await expect.element(screen.getByTestId('toast')).toHaveTextContent('Saved');
  await wallet.stop();
});

it('shows the toasts from the time behind the lock screen after the unlock', async () => {
  const wallet = await startSignedInWallet();
  const registrations: ToastRegistration[] = [
    {
      eventName: 'PreferencesController:stateChange',
      handler: (_, { showToast }) => showToast({ variant: ToastVariants.Plain, labelOptions: [{ label: 'Saved' }] }),
    },
  ];
  const screen = await renderScreen(() => {
    const [isOpen, setOpen] = useState(true);
    return (
      <>
        {isOpen ? <ControllerEventToastBridge isPatient registrations={registrations} /> : null}
        <Text onPress={() => setOpen(!isOpen)}>{isOpen ? 'Listening' : 'Away'}</Text>
      </>
    );
  });
  await EngineHolder.context.KeyringController.setLocked();
  await screen.getByText('Listening').click();
  await expect.element(screen.getByText('Away')).toBeVisible();
  EngineHolder.context.PreferencesController.setIpfsGateway('https://gateway.example/ipfs/');
  expect(screen.getByTestId('toast').elements()).toEqual([]);
  await screen.getByText('Away').click();
  await expect.element(screen.getByTestId('toast')).toHaveTextContent('Saved');
  await wallet.stop();
});

function Other() {
  return null;
}

function Broken(): never {
  throw new Error('No chart');
}
