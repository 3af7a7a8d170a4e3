import { type Hex, ZERO_ADDRESS } from '@nembra/primitives';
import { focusManager } from '@tanstack/query-core';
import { collections, tokens } from 'local-world/addresses';
import { testWallets } from 'local-world/wallets';
import { namehash, pad } from 'viem';
import { generatePrivateKey, privateKeyToAddress } from 'viem/accounts';
import { afterEach, expect, it, vi } from 'vitest';
import { page } from 'vitest/browser';
import { toggleBasicFunctionality } from '~/actions/settings';
import { SOLANA_WALLET_MOXEL_ID } from '~/constants/preinstalledMoxels';
import { Engine } from '~/core/Engine';
import { ReduxService } from '~/core/redux/ReduxService';
import { strings } from '~/locales/i18n';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { clipboard } from '~/platform/clipboard';
import { openReceive } from '~/screens/Accounts';
import { ACCOUNT_SCREENS } from '~/screens/Accounts/routes';
import { ConfirmationRowComponentIDs } from '~/screens/Confirmations/testIds';
import { selectSelectedAccountGroup } from '~/selectors/accountTreeController';
import { createOwnWallet } from '~/test/createOwnWallet';
import { expectRoute, getRouteName } from '~/test/currentRoute';
import { press } from '~/test/gestures';
import { openPayingWallet, withConfirm } from '~/test/openPayingWallet';
import { renderFeature } from '~/test/renderFeature';
import { analytics } from '~/util/analytics';
import { handleSendPageNavigation } from './handleSendPageNavigation';
import { findRecipientAlerts } from './review/findRecipientAlerts';
import { SEND_SCREENS } from './routes';
import {
  SendAmountSelectorsIDs as Amount,
  SendAssetSelectorsIDs as Asset,
  SendRecipientSelectorsIDs as Recipient,
  SendReviewSelectorsIDs as Review,
} from './testIds';
import { ChainType, InitSendLocation, type SendAsset } from './types';

const FEATURE = withConfirm({ screens: SEND_SCREENS });
const [ADA, BOB] = testWallets.manyAccounts.addresses;
const ETHER = { address: ZERO_ADDRESS, chainId: '0x1', symbol: 'ETH' };
const CONFIRMATION = RouteNames.FULL_SCREEN_CONFIRMATIONS.REDESIGNED_CONFIRMATIONS;

const type = (text: string) => page.getByTestId(Recipient.ADDRESS_INPUT).fill(text);
const listPayments = () => Engine.context.TransactionController.state.transactions.map(({ txParams }) => txParams);
const start = (asset?: SendAsset) =>
  handleSendPageNavigation(NavigationHolder.navigation!.navigate, { location: InitSendLocation.AssetOverview, asset });

async function reachRecipient(): Promise<void> {
  start(ETHER);
  await press(Amount.key('1'));
  await press(Amount.CONTINUE_BUTTON);
  await expectRoute(RouteNames.SEND.RECIPIENT);
}

/** Uses the Ethereum node, except for the requests that `answer` handles. */
function interceptNode(answer: (method: string, params: string) => Promise<unknown> | undefined): void {
  const { provider } = Engine.context.NetworkController.getNetworkClientById('mainnet');
  const request = provider.request.bind(provider);
  vi.spyOn(provider, 'request').mockImplementation(
    (call) => answer(call.method, JSON.stringify(call.params ?? [])) ?? request(call),
  );
}

function answerLater() {
  let give: (answer: Hex) => void;
  const promise = new Promise<Hex>((resolve) => {
    give = resolve;
  });
  return { promise, resolve: (answer: Hex) => give(answer) };
}

afterEach(() => vi.restoreAllMocks());

it('never pays the address that an earlier text resolved to, and shows every alert before it continues', async () => {
  await renderFeature(FEATURE);
  const slowName = answerLater();
  const slowCode = answerLater();
  const asksFor = (params: string, name: string) => params.includes(namehash(name).slice(2));
  interceptNode((method, params) => {
    if (asksFor(params, 'ada.eth')) return Promise.resolve(pad(ADA));
    if (asksFor(params, 'b0b.eth')) return slowName.promise;
    return method === 'eth_getCode' && params.includes(ADA) ? slowCode.promise : undefined;
  });
  await reachRecipient();

  await type('ada.eth');
  await press(Recipient.REVIEW_BUTTON);
  await type('b0b.eth');
  slowCode.resolve('0x');
  await expect.element(page.getByTestId(Recipient.REVIEW_BUTTON)).toBeDisabled();
  expect([getRouteName(), listPayments()]).toEqual([RouteNames.SEND.RECIPIENT, []]);

  slowName.resolve(pad(tokens.coin.address));
  await press(Recipient.REVIEW_BUTTON);
  const sheet = page.getByTestId(Review.ALERT_MODAL);
  await expect.element(sheet).toHaveTextContent("'0' looks like 'O'");
  await expect.element(page.getByTestId(Review.NAV_BACK)).not.toBeInTheDocument();
  await press(Review.ACKNOWLEDGE_BUTTON);
  await expect.element(sheet).toHaveTextContent('is a contract');
  await expect.element(page.getByTestId(Review.NAV_FORWARD)).not.toBeInTheDocument();
  await press(Review.NAV_BACK);
  await press(Review.NAV_FORWARD);
  await press(Review.ACKNOWLEDGE_BUTTON);
  await expect
    .poll(() => listPayments().map(({ to }) => to?.toLowerCase()))
    .toEqual([tokens.coin.address.toLowerCase()]);
});

it('pays the present owner of a name after the app returns to the foreground, not an earlier one', async () => {
  await renderFeature(FEATURE);
  let owner: Hex = ADA;
  interceptNode((_, params) =>
    params.includes(namehash('ada.eth').slice(2)) ? Promise.resolve(pad(owner)) : undefined,
  );
  await reachRecipient();
  await type('ada.eth');
  await expect.element(page.getByTestId(Recipient.REVIEW_BUTTON)).toBeEnabled();
  focusManager.setFocused(false);
  owner = BOB;
  focusManager.setFocused(true);
  await press(Recipient.REVIEW_BUTTON);
  await expect.poll(() => listPayments().map(({ to }) => to?.toLowerCase())).toEqual([BOB.toLowerCase()]);
});

it("offers this network's contacts, pastes no secret, and resets once after the Solana review", async () => {
  await renderFeature(FEATURE);
  const { AddressBookController, ApprovalController } = Engine.context;
  const track = vi.spyOn(analytics, 'trackEvent');
  await reachRecipient();
  AddressBookController.set(BOB, 'Bob on Base', '0x2105');
  AddressBookController.set('0x000000000000000000000000000000000000dEaD', 'Nobody', '0x1');
  AddressBookController.set(ADA, 'Ada', '0x1');
  const rows = page.getByTestId(Recipient.ROW);
  await expect.element(rows).toHaveTextContent('Ada');

  await clipboard.write(testWallets.funded.recoveryPhrase.replaceAll(' ', ', '));
  await press(Recipient.PASTE_BUTTON);
  await expect.element(page.getByText('There is no address to paste')).toBeVisible();

  await type(BOB);
  // The wallet has no screen for this approval, and rejects it at once.
  await expect(ApprovalController.add({ origin: SOLANA_WALLET_MOXEL_ID, type: 'moxel_dialog' })).rejects.toThrow();
  await expect.element(page.getByTestId(Recipient.ADDRESS_INPUT)).toHaveValue('');
  await type('ad');
  await expect.element(page.getByTestId(Recipient.ADDRESS_INPUT)).toHaveValue('ad');

  await rows.click();
  await expectRoute(CONFIRMATION);
  expect(track.mock.calls.find(([{ name }]) => name === 'Send Recipient Selected')?.[0].properties).toEqual({
    account_type: 'eip155:eoa',
    input_method: 'select_contact',
    chain_id: '0x1',
    chain_id_caip: 'eip155:1',
  });
});

it('opens the confirmation for a pasted address', async () => {
  await renderFeature(FEATURE);
  await reachRecipient();
  // BOB was copied in another window, from two lines, after this phone copied ADA.
  await clipboard.write(ADA);
  vi.spyOn(navigator.clipboard, 'readText').mockResolvedValueOnce(`${BOB.slice(0, 20)}\n${BOB.slice(20)}`);
  await press(Recipient.PASTE_BUTTON);
  await expectRoute(CONFIRMATION);
  await expect.poll(() => listPayments().map(({ to }) => to?.toLowerCase())).toEqual([BOB.toLowerCase()]);
  await expect.element(page.getByTestId(ConfirmationRowComponentIDs.RECIPIENT)).toHaveTextContent('you have not saved');
});

it('shows a total that is the amount plus the shown fee', async () => {
  await renderFeature(FEATURE);
  await reachRecipient();
  await type(BOB);
  await press(Recipient.REVIEW_BUTTON);
  const readCoins = (testID: string) => {
    const text = page.getByTestId(testID).query()?.textContent ?? '';
    return /([\d.]+)\sETH/.exec(text.replace(/\$[\d,]+\.\d\d/, ' '))?.[1];
  };
  const readFee = () => readCoins(ConfirmationRowComponentIDs.GAS_FEES_DETAILS);
  await expect.poll(readFee).toMatch(/^0\./);
  await expect.poll(() => readCoins(ConfirmationRowComponentIDs.TOTAL)?.replace('1.', '0.') === readFee()).toBe(true);
});

it('pays nobody when the clipboard answers after the user has gone back', async () => {
  await renderFeature(FEATURE);
  await reachRecipient();
  const pasted = answerLater();
  vi.spyOn(navigator.clipboard, 'readText').mockReturnValueOnce(pasted.promise);
  await press(Recipient.PASTE_BUTTON);
  NavigationHolder.navigation?.goBack();
  await expectRoute(RouteNames.SEND.AMOUNT);
  pasted.resolve(BOB);
  // If the paste had started a check, that would finish before this one, because it asked the node first.
  await new Promise((resolve) => setTimeout(resolve));
  await findRecipientAlerts({ address: BOB }, '0x1');
  await press(Amount.key('2'));
  expect([getRouteName(), listPayments()]).toEqual([RouteNames.SEND.AMOUNT, []]);
});

it('opens with the first open question, and does not fail for an asset that it cannot send', async () => {
  await renderFeature(FEATURE, createOwnWallet());
  const token = { address: tokens.coin.address, chainId: '0x1', symbol: 'ART' };
  const restart = async (asset?: SendAsset) => {
    NavigationHolder.navigation?.goBack();
    await expectRoute(RouteNames.WALLET_VIEW);
    start(asset);
  };

  start();
  await expect.element(page.getByText('Nothing to send yet')).toBeVisible();
  await restart({ ...token, standard: 'ERC721', tokenId: '1' });
  await expectRoute(RouteNames.SEND.RECIPIENT);
  await restart({ ...token, standard: 'ERC1155', tokenId: '1', ownedCount: '9' });
  await press(Amount.percent(50));
  await expect.element(page.getByTestId(Amount.AMOUNT)).toHaveAccessibleName('4 ART');
  await restart(token);
  await expect.element(page.getByText("This can't be sent from here")).toBeVisible();
  await restart({ ...ETHER, chainId: '0xabcdef' });
  await press(Amount.key('1'));
  await expect.element(page.getByTestId(Amount.NOTICE)).toHaveTextContent("isn't known");
});

async function addNft(): Promise<void> {
  const nft = { address: collections.skies.address, tokenId: '77', chainId: '0x1', standard: 'ERC721' } as const;
  const [owner] = testWallets.funded.addresses;
  await Engine.context.NftController.addNfts([{ ...nft, metadata: {} }], owner);
}

it('asks for no amount when a unique NFT is chosen from the list, and names it as the list does', async () => {
  await renderFeature(FEATURE);
  await addNft();
  start();
  await press(Asset.NFTS_TAB);
  await press(Asset.nft('77'));
  await expectRoute(RouteNames.SEND.RECIPIENT);
  await expect.element(page.getByTestId(Recipient.CONTAINER)).toHaveTextContent('You are sending #77.');
});

it("says that a scanned address can't receive what the account holds, and not that it holds nothing", async () => {
  await renderFeature(FEATURE);
  await addNft();
  const predefinedRecipient = { address: testWallets.blocked.bitcoin, chainType: ChainType.BITCOIN };
  const scanned = { location: InitSendLocation.QRScanner, predefinedRecipient };
  handleSendPageNavigation(NavigationHolder.navigation!.navigate, scanned);
  await expect.element(page.getByText('Nothing here that this address can receive')).toBeVisible();
  await expect.element(page.getByTestId(Asset.NFTS_TAB)).not.toBeInTheDocument();
});

it('says when it converts at an old price', async () => {
  const { store } = await renderFeature(FEATURE);
  start(ETHER);
  await press(Amount.CURRENCY_TAG);
  const notice = page.getByTestId(Amount.CONTAINER).getByText(/Prices from|No new prices/);
  await expect.element(notice).not.toBeInTheDocument();
  store.dispatch(toggleBasicFunctionality(false));
  await expect.element(notice).toBeVisible();
});

it('warns of a contract that is newer than the last block the wallet has seen', async () => {
  const { chain } = await openPayingWallet();
  const address = privateKeyToAddress(generatePrivateKey());
  expect(await findRecipientAlerts({ address }, '0x1')).toEqual([]);
  await chain.setCode({ address, bytecode: '0x6080' });
  await chain.mine({ blocks: 1 });
  expect(await findRecipientAlerts({ address }, '0x1')).toMatchObject([{ key: 'contract' }]);
});

it('offers test networks for receiving only to users who have turned them on', async () => {
  await renderFeature({ screens: ACCOUNT_SCREENS }, testWallets.new);
  await expect.poll(() => selectSelectedAccountGroup(ReduxService.store.getState())).toBeTruthy();
  openReceive(NavigationHolder.navigation!.navigate, ReduxService.store.getState());
  await page.getByText(strings('multichain_accounts.share_address.other_network')).click();
  await page.getByLabelText(strings('multichain_accounts.address_list.search')).fill('sepolia');
  await expect.element(page.getByText(strings('multichain_accounts.address_list.no_networks'))).toBeVisible();
  Engine.context.PreferencesController.setShowTestNetworks(true);
  await expect.element(page.getByText('Sepolia', { exact: true })).toBeVisible();
});

it('shows the code of another network from its top', async () => {
  await page.viewport(360, 640);
  await renderFeature({ screens: ACCOUNT_SCREENS }, testWallets.new);
  await expect.poll(() => selectSelectedAccountGroup(ReduxService.store.getState())).toBeTruthy();
  openReceive(NavigationHolder.navigation!.navigate, ReduxService.store.getState());
  const title = (network: string) =>
    page.getByText(strings('multichain_accounts.share_address.receive_on', { network }));
  await expect.element(title('Ethereum')).toBeInViewport();
  // This button is below the edge, so the press scrolls to it.
  await page.getByText(strings('multichain_accounts.share_address.other_network')).click();
  await page
    .getByRole('button', { name: strings('multichain_accounts.address_list.show_qr_code', { network: 'Base' }) })
    .click();
  await expect.element(title('Base')).toBeInViewport();
});
