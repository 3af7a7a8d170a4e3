/*
 * Tests the account list, its menu, the address screens and the account chooser in a browser. A
 * signed-in wallet is started before each test and stopped after it. Tests add or change accounts
 * through the Engine's controllers or the screens themselves, then compare what is shown with the
 * account tree. Where the screen must start from fresh controller state, `flushState` passes it on
 * before rendering.
 */
import { mnemonicPhraseToBytes } from '@nembra/keyring-controller';
import type { Hex } from '@nembra/primitives';
import { BACKUPANDSYNC_FEATURES } from '@nembra/profile-sync-controller';
import { sampleAccount, TEST_MNEMONIC } from '@nembra/test-kit';
import { useNavigation } from '@react-navigation/native';
import { entropyToMnemonic } from '@scure/bip39';
import { wordlist } from '@scure/bip39/wordlists/english';
import { testWallets } from 'local-world/wallets';
import decodeQR from 'qr/decode.js';
import { useState } from 'react';
import { Text } from 'react-native';
import { useSelector } from 'react-redux';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { render } from 'vitest-browser-react';
import { AppProviders } from '~/AppProviders';
import { Engine } from '~/core/Engine';
import { EngineService } from '~/core/EngineService';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { NavigationRoot } from '~/navigation/NavigationRoot';
import { clipboard } from '~/platform/clipboard';
import { selectSelectedAccountGroup } from '~/selectors/accountTreeController';
import { renderScreen } from '~/test/renderScreen';
import { type StartedWallet, startSignedInWallet } from '~/test/startWallet';
import { analytics } from '~/util/analytics';
import { createStack } from '~/util/navigation/createStack';
import { AccountSelector, createAccountSelectorNavDetails } from './index';
import { ACCOUNT_SCREENS } from './routes';

/**
 * The address must belong to the phrase, so both are replaced together; the remaining fields come
 * from the new test wallet.
 */
const SAMPLE_WALLET = { ...testWallets.new, recoveryPhrase: TEST_MNEMONIC, addresses: [sampleAccount.address as Hex] };

let wallet: StartedWallet;

beforeEach(async () => {
  wallet = await startSignedInWallet(SAMPLE_WALLET);
  // On a slow machine the accounts added here would be synced, and appear on the next test's phone.
  const { accountSyncing } = BACKUPANDSYNC_FEATURES;
  await Engine.context.UserStorageController.setIsBackupAndSyncFeatureEnabled(accountSyncing, false);
});
// Mocks go first, so that stopping the wallet runs against the real methods.
afterEach(async () => {
  vi.restoreAllMocks();
  await wallet.stop();
});

/**
 * The home screen shares a stack with the account screens, so there is somewhere to return to
 * after an account is chosen.
 */
const Screens = createStack({ Home: { getComponent: () => Home }, ...ACCOUNT_SCREENS });

/** Opens the account list over the home screen, with the screens that it opens. */
async function openAccounts() {
  const screen = await render(
    <AppProviders store={wallet.store}>
      <NavigationRoot>
        <Screens />
      </NavigationRoot>
    </AppProviders>,
  );
  await screen.getByText('Home').click();
  return screen;
}

function Home() {
  const { navigate } = useNavigation<NavigationReference>();
  return <Text onPress={() => navigate(...createAccountSelectorNavDetails())}>Home</Text>;
}

const tree = () => Engine.context.AccountTreeController;
/**
 * Goes wallet by wallet in the order of the tree, so tests can compare the order as well as the
 * names.
 */
const names = () =>
  tree()
    .getAccountWalletObjects()
    .flatMap(({ groups }) => Object.values(groups).map(({ metadata }) => metadata.name));

// Ten imported wallets of 20 accounts and the one account of the starting wallet make 201.
it('opens 201 accounts at the selected one, and finds any by name or address', async () => {
  const { MultichainAccountService: service, AccountsController: accounts } = Engine.context;
  for (let wallet = 1; wallet <= 10; wallet += 1) {
    // Filling the 16 bytes with the loop's number gives a different valid phrase of 12 words each
    // time, and the same ones in each run.
    const mnemonic = mnemonicPhraseToBytes(entropyToMnemonic(new Uint8Array(16).fill(wallet), wordlist));
    const { entropySource } = await service.createMultichainAccountWallet({ type: 'import', mnemonic });
    // Group indexes start at 0, so 19 as the last one gives 20 accounts.
    await service.createMultichainAccountGroups({ entropySource, toGroupIndex: 19 });
  }
  expect(names()).toHaveLength(201);
  const wallets = tree().getAccountWalletObjects();
  // Lies far down the list: one account, five wallets of 20 and ten more come before it in the
  // tree, 111 in all. It is in view only if the list opens there.
  const selected = Object.values(wallets[6]!.groups)[10]!;
  const searched = Object.values(wallets[8]!.groups)[4]!;
  tree().setAccountGroupName(selected.id, 'Holidays');
  tree().setAccountGroupName(searched.id, 'Rainy days');
  tree().setSelectedAccountGroup(selected.id);
  // The screens read from the store, which might otherwise still hold the old names and selection
  // when the list opens.
  EngineService.flushState();

  const screen = await openAccounts();
  await expect.element(screen.getByText('Holidays')).toBeInViewport();

  const search = screen.getByTestId('multichain-account-selector-search-input');
  // The list was scrolled far down, and the results of a search must still show from the top.
  await search.fill('1');
  // An exact match is needed, since `Wallet 10` also contains this text.
  await expect.element(screen.getByText('Wallet 1', { exact: true })).toBeInViewport();
  await search.fill('rainy');
  await expect.element(screen.getByText('Rainy days')).toBeVisible();
  // Twelve characters of the address, `0x` and ten digits, are enough to find it. The other
  // renamed account must drop out.
  await search.fill(accounts.getAccount(selected.accounts[0]!)!.address.slice(0, 12));
  await expect.element(screen.getByText('Holidays')).toBeVisible();
  await expect.element(screen.getByText('Rainy days')).not.toBeInTheDocument();
  await search.fill('nothing of the kind');
  await expect.element(screen.getByText('No account matches your search.')).toBeVisible();
});

// Takes one account through the menu and then selects it while it is hidden.
it('adds, pins, hides and selects accounts', async () => {
  const trackEvent = vi.spyOn(analytics, 'trackEvent');
  const screen = await openAccounts();
  await screen.getByText('Add account').click();
  await expect.element(screen.getByText('Account 2')).toBeVisible();

  const act = async (name: string, action: string) => {
    await screen.getByRole('button', { name: `Actions for ${name}` }).click();
    await screen.getByText(action).click();
  };
  // Sorts the rows by their place on the screen, because their order in the document need not be
  // the same.
  const shownNames = () =>
    screen
      .getByRole('radio')
      .elements()
      .sort((above, below) => above.getBoundingClientRect().top - below.getBoundingClientRect().top)
      .map((row) => row.getAttribute('aria-label'));
  await act('Account 2', 'Pin to top');
  await vi.waitFor(() => expect(shownNames()).toEqual(['Account 2', 'Account 1']));
  await act('Account 2', 'Hide');
  await expect.element(screen.getByText('Hidden accounts')).toBeVisible();

  await screen.getByRole('radio', { name: 'Account 2', exact: true }).click({ position: { x: 60, y: 20 } });
  await expect.element(screen.getByText('Home')).toBeVisible();
  // Selecting an account leaves both marks alone: it stays pinned and hidden.
  expect(tree().getAccountGroupObject(tree().getSelectedAccountGroup())?.metadata).toMatchObject({
    name: 'Account 2',
    pinned: true,
    hidden: true,
  });
  // The array must match in length too, so adding, pinning and hiding send no event here. The
  // hidden account still counts towards the 2.
  expect(trackEvent.mock.calls.map(([event]) => event)).toMatchObject([
    { name: 'Switched Account', properties: { source: 'Wallet Tab', number_of_accounts: 2 } },
  ]);
});

// Account 2 is created behind the list's back, so its balances have not been read when the list
// opens.
it.each([true, false])('reads unread accounts only when batched balances are on (%s)', async (isOn) => {
  const { AssetsController, KeyringController, MultichainAccountService, PreferencesController } = Engine.context;
  PreferencesController.setIsMultiAccountBalancesEnabled(isOn);
  const entropySource = KeyringController.state.keyrings[0]!.metadata.id;
  const group = await MultichainAccountService.createNextMultichainAccountGroup({ entropySource });
  // An empty answer keeps the test from depending on balances; what counts is which accounts are
  // asked for.
  const getAssets = vi.spyOn(AssetsController, 'getAssets').mockResolvedValue({});
  const screen = await openAccounts();
  await expect.element(screen.getByText('Account 2')).toBeVisible();
  // Joins the ids of several calls, as the accounts may be asked for in more than one.
  const asked = () => getAssets.mock.calls.flatMap(([accounts]) => accounts.map(({ id }) => id));
  await vi.waitFor(() => expect(asked().includes(group.getAccountIds()[0]!)).toBe(isOn));
});

// Compares the copied text and the decoded picture with the same address, so the two ways of
// sharing it must agree.
it('shows the address on each network, also as a QR code that another phone reads', async () => {
  const trackEvent = vi.spyOn(analytics, 'trackEvent');
  const screen = await openAccounts();
  await screen.getByTestId('multichain-account-cell-menu').click();
  await screen.getByText('Addresses').click();
  await screen.getByTestId('multichain-address-rows-list-search').fill('polyg');
  await screen.getByTestId('multichain-address-row-copy-button').click();
  // Copying finishes some time after the click, so the clipboard is read until it holds the
  // address.
  await vi.waitFor(async () => expect(await clipboard.read()).toBe(sampleAccount.address));
  await screen.getByTestId('multichain-address-row-qr-button').click();
  await expect.element(screen.getByText('Receive on Polygon')).toBeVisible();
  expect(await readQrCode(screen.getByRole('img', { name: /QR code/ }).element())).toBe(sampleAccount.address);
  expect(trackEvent.mock.calls.map(([event]) => event)).toMatchObject([
    { name: 'Address List Viewed', properties: { source: 'account_actions', account_type: 'Nembra' } },
    { name: 'QR Code Viewed', properties: { account_type: 'Nembra', chain_id_caip: 'eip155:137' } },
  ]);
});

// Here the list works as a form field: the choice goes to the caller, while the wallet's own
// selected account stays the first.
it('chooses an account inside another screen', async () => {
  const { MultichainAccountService: service, KeyringController: keyrings } = Engine.context;
  await service.createNextMultichainAccountGroup({ entropySource: keyrings.state.keyrings[0]!.metadata.id });
  EngineService.flushState();
  const screen = await renderScreen(PayWith, { store: wallet.store });
  await screen.getByRole('button', { name: 'Pay with: Account 1' }).click();
  await screen.getByRole('radio', { name: 'Account 2', exact: true }).click({ position: { x: 60, y: 20 } });
  await expect.element(screen.getByRole('button', { name: 'Pay with: Account 2' })).toBeVisible();
  expect(names()).toEqual(['Account 1', 'Account 2']);
  expect(Engine.context.AccountTreeController.getAccountFromSelectedAccountGroup()?.address).toBe(
    sampleAccount.address,
  );
});

function PayWith() {
  // The wallet's selection is just the starting value. Later changes come from the chooser and do
  // not go back to the store.
  const [accountGroup, setAccountGroup] = useState(useSelector(selectSelectedAccountGroup));
  return <AccountSelector label="Pay with" selectedAccountGroup={accountGroup} onSelectAccount={setAccountGroup} />;
}

/**
 * Turns the code's SVG into pixels, since the decoder reads image data and not elements.
 */
async function readQrCode(code: Element): Promise<string> {
  const side = 400;
  const picture = new Image(side, side);
  // Works on a copy, so the attribute added below does not alter the page.
  const drawing = code.querySelector('svg')!.cloneNode(true) as SVGElement;
  // Inside a page an SVG needs no namespace, but loaded as an image it does not render without
  // one.
  drawing.setAttribute('xmlns', 'http://www.w3.org/2000/svg');
  picture.src = `data:image/svg+xml,${encodeURIComponent(drawing.outerHTML)}`;
  // Drawing before the image has loaded would leave the canvas blank.
  await picture.decode();
  const canvas = new OffscreenCanvas(side, side).getContext('2d')!;
  // A fresh canvas is transparent with colour values of 0, so without a white ground the gaps
  // between dark modules would read as black.
  canvas.fillStyle = 'white';
  canvas.fillRect(0, 0, side, side);
  canvas.drawImage(picture, 0, 0, side, side);
  return decodeQR(canvas.getImageData(0, 0, side, side));
}
