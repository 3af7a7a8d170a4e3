import { testWallets } from 'local-world/wallets';
import { pad } from 'viem';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { page } from 'vitest/browser';
import { Engine } from '~/core/Engine';
import { EngineService } from '~/core/EngineService';
import { SCANNER_SCREENS } from '~/screens/ScanOrReceive/routes';
import { press } from '~/test/gestures';
import { renderScreen } from '~/test/renderScreen';
import { scanCode } from '~/test/scanCode';
import { type StartedWallet, startSignedInWallet } from '~/test/startWallet';
import { createStack } from '~/util/navigation/createStack';
import { ContactAddressList } from './index';
import { CONTACT_SCREENS } from './routes';
import { ContactsViewSelectorIDs, AddContactViewSelectorsIDs as Form } from './testIds';

const [ADA, BOB] = testWallets.manyAccounts.addresses;

let wallet: StartedWallet;
beforeEach(async () => {
  wallet = await startSignedInWallet();
});
afterEach(async () => {
  vi.restoreAllMocks();
  await wallet.stop();
});

const book = () => Engine.context.AddressBookController;
const saved = () =>
  book()
    .list()
    .map(({ name, chainId, address }) => `${name} ${chainId} ${address}`);
const openContacts = () => renderScreen(createStack({ ...CONTACT_SCREENS, ...SCANNER_SCREENS }), wallet);
const typeAddress = (text: string) => page.getByTestId(Form.ADDRESS_INPUT).fill(text);

/** Makes the Ethereum node return the same result for every call of a method. */
function answer(method: string, result: string) {
  const { provider } = Engine.context.NetworkController.getNetworkClientById('mainnet');
  const request = provider.request.bind(provider);
  vi.spyOn(provider, 'request').mockImplementation((call) =>
    call.method === method ? Promise.resolve(result) : request(call),
  );
}

it('saves an address only after the current text has passed the check', async () => {
  answer('eth_call', pad(ADA));
  await openContacts();
  await press(ContactsViewSelectorIDs.ADD_BUTTON);
  await page.getByTestId(Form.NAME_INPUT).fill('Ada');
  await typeAddress('ada.eth');
  await expect.element(page.getByText(ADA)).toBeVisible();

  for (const [text, complaint] of [
    [BOB.replace('C5', 'c5'), /typing mistake/],
    [`${BOB}0`, /typing mistake/],
    ['x'.repeat(42), /Enter an address/],
    [testWallets.funded.addresses[0], /already/],
  ] as const) {
    await typeAddress(text);
    await expect.element(page.getByText(complaint)).toBeVisible();
    await expect.element(page.getByTestId(Form.ADD_BUTTON)).toBeDisabled();
  }

  await typeAddress('ada.eth');
  await press(Form.ADD_BUTTON);
  await press(ContactsViewSelectorIDs.ADD_BUTTON);
  await page.getByTestId(Form.NAME_INPUT).fill('Bob');
  await typeAddress('ada.eth');
  await expect.element(page.getByText(/already/)).toBeVisible();
  await typeAddress(BOB.toLowerCase());
  await press(Form.ADD_BUTTON);
  expect(saved()).toEqual([`Ada 0x1 ${ADA}`, `Bob 0x1 ${BOB}`]);
});

it('reads an address from a scanned code, but neither a private key nor the contract of a token payment', async () => {
  await openContacts();
  await press(ContactsViewSelectorIDs.ADD_BUTTON);
  const scan = async (text: string) => {
    await page.getByRole('button', { name: 'Scan' }).click();
    await scanCode(text);
  };
  await scan(`ethereum:${BOB}@1`);
  await scan(`ethereum:${BOB}/transfer?address=${ADA}`);
  await scan('ab'.repeat(32));
  await page.getByRole('alertdialog').getByRole('button').click();
  await page.getByTestId(Form.NAME_INPUT).fill('Ada');
  await press(Form.ADD_BUTTON);
  expect(saved()).toEqual([`Ada 0x1 ${ADA}`]);
});

it('changes and deletes the contact that was pressed, when its address is saved on two networks', async () => {
  book().set(ADA, 'Ada', '0x1');
  book().set(ADA, 'Shop', '0x2105');
  EngineService.flushState();
  await openContacts();
  await page.getByText('Shop').click();
  await press(Form.EDIT_BUTTON);
  await press(Form.NETWORK_INPUT);
  await page.getByRole('radio', { name: 'Ethereum' }).click();
  await expect.element(page.getByText(/already/)).toBeVisible();
  await typeAddress(BOB);

  vi.spyOn(book(), 'set').mockImplementationOnce(() => {
    throw new Error('Refused');
  });
  await press(Form.ADD_BUTTON);
  await expect.element(page.getByText(/couldn't be changed/)).toBeVisible();
  expect(saved()).toEqual([`Ada 0x1 ${ADA}`, `Shop 0x2105 ${ADA}`]);
  await press(Form.ADD_BUTTON);
  expect(saved()).toEqual([`Ada 0x1 ${ADA}`, `Shop 0x1 ${BOB}`]);

  await page.getByText('Ada').click();
  await press(Form.DELETE_BUTTON);
  await press(Form.DELETE_CONFIRM_ACTION_SHEET_OPTION);
  expect(saved()).toEqual([`Shop 0x1 ${BOB}`]);
});

it('keeps the address of a contact as it is stored when only the name changes', async () => {
  book().set(ADA.toLowerCase(), 'Ada', '0x1');
  EngineService.flushState();
  const remove = vi.spyOn(book(), 'delete');
  await openContacts();
  await page.getByText('Ada').click();
  await press(Form.EDIT_BUTTON);
  await page.getByTestId(Form.NAME_INPUT).fill('Ada L.');
  await press(Form.ADD_BUTTON);
  expect(saved()).toEqual([`Ada L. 0x1 ${ADA.toLowerCase()}`]);
  expect(remove).not.toHaveBeenCalled();
});

it("as a picker, offers the user's own accounts and no contracts", async () => {
  answer('eth_getCode', '0x6080');
  book().set(ADA, 'A contract', '0x1');
  EngineService.flushState();
  const onAccountPress = vi.fn();
  await renderScreen(() => <ContactAddressList chainId="0x1" onAccountPress={onAccountPress} />, wallet);
  await page.getByText('Account 1').click();
  expect(onAccountPress).toHaveBeenCalledWith(testWallets.funded.addresses[0], '0x1');
  await expect.element(page.getByText('A contract')).not.toBeInTheDocument();
});
