import { testWallets } from 'local-world/wallets';
import { useState } from 'react';
import { Pressable, Text } from 'react-native';
import { afterEach, expect, it, vi } from 'vitest';
import { toggleBasicFunctionality } from '~/actions/settings';
import { strings } from '~/locales/i18n';
import { secureStorage } from '~/platform/secure-storage';
import { renderScreen } from '~/test/renderScreen';
import { startSignedInWallet } from '~/test/startWallet';
import { getVornApiBaseUrl, getVornInviterPolicy, registerVornWallet, signVornMessage } from '~/util/vorn';
import {
  useVornWalletRegistrationContext,
  VornRegistrationNotice,
  VornWalletRegistrationGate,
  VornWalletRegistrationProvider,
} from './index';
import { VornRegistrationSelectorsIDs } from './testIds';

// The spies replace members of shared objects, so one left in place would also act in the next
// test.
afterEach(() => vi.restoreAllMocks());

/**
 * Shows the status as text and mounts the gate after a press, which stands for opening a VORN
 * page.
 */
function Home() {
  const [isOpen, setIsOpen] = useState(false);
  const { status } = useVornWalletRegistrationContext();
  return (
    <Pressable onPress={() => setIsOpen(true)}>
      <Text>{status}</Text>
      {isOpen ? <VornWalletRegistrationGate>{null}</VornWalletRegistrationGate> : null}
    </Pressable>
  );
}

const Main = () => (
  <VornWalletRegistrationProvider>
    <Home />
  </VornWalletRegistrationProvider>
);

it('with basic functionality off, reads the rules from the back end only when a VORN page opens', async () => {
  const { store } = await startSignedInWallet(testWallets.new);
  const [wallet] = testWallets.new.addresses;
  // The chain starts at the first request.
  const policy = await getVornInviterPolicy(60_000);
  // Without an inviter the registration depends on the rules, which gives the gate a reason to ask
  // for them.
  await registerVornWallet({ wallet, inviter: '', policy, signMessage: signVornMessage });
  store.dispatch(toggleBasicFunctionality(false));
  // The spy still passes calls on. It is set after the registration, so the requests above are not
  // counted.
  const requests = vi.spyOn(globalThis, 'fetch');
  const listAsked = () => requests.mock.calls.filter(([url]) => String(url).startsWith(getVornApiBaseUrl()));

  const screen = await renderScreen(Main, { store });
  await expect.element(screen.getByText('ready')).toBeVisible();
  expect(listAsked()).toEqual([]);
  await screen.getByText('ready').click();
  await expect.poll(listAsked).toHaveLength(2);
});

const HomeWithNotice = () => (
  <VornWalletRegistrationProvider>
    <VornRegistrationNotice />
  </VornWalletRegistrationProvider>
);

it('keeps the height of its notice when the rules arrive', async () => {
  const { store } = await startSignedInWallet(testWallets.new);
  // Taken before the spy is set; otherwise the mock would call itself.
  const real = globalThis.fetch;
  let answer = () => {};
  const rules = new Promise<void>((resolve) => {
    answer = resolve;
  });
  // Holds back the requests to the VORN back end until answer() is called, while other requests go
  // straight through.
  vi.spyOn(globalThis, 'fetch').mockImplementation(async (...request) => {
    if (String(request[0]).startsWith(getVornApiBaseUrl())) await rules;
    return real(...request);
  });
  const screen = await renderScreen(HomeWithNotice, { store });
  const notice = screen.getByTestId(VornRegistrationSelectorsIDs.NOTICE);
  await expect.element(notice).toBeVisible();
  const { height } = notice.element().getBoundingClientRect();
  const [short, long] = [strings('vorn_registration.about'), strings('vorn_registration.about_optional')];
  // The long text is present but invisible, below the short one.
  await expect.element(notice).toHaveTextContent(long + short);
  answer();
  // The long text alone would already match while both are present, so wait for the pair to go
  // first.
  await expect.element(notice).not.toHaveTextContent(long + short);
  await expect.element(notice).toHaveTextContent(long);
  expect(notice.element().getBoundingClientRect().height).toBe(height);
});

it('shows its notice from the start if it was shown before', async () => {
  const { store } = await startSignedInWallet(testWallets.new);
  const first = await renderScreen(HomeWithNotice, { store });
  await expect.element(first.getByTestId(VornRegistrationSelectorsIDs.NOTICE)).toBeVisible();
  await first.unmount();

  // This promise never settles, so a check that waits for it stays unfinished and the notice has
  // to come from the mark in fast storage.
  vi.spyOn(secureStorage, 'read').mockReturnValue(new Promise(() => undefined));
  const second = await renderScreen(HomeWithNotice, { store });
  await expect.element(second.getByTestId(VornRegistrationSelectorsIDs.NOTICE)).toBeVisible();
});
