/*
 * Drives the account screens in a browser and checks them against the Engine's controllers. A test
 * renders the feature, moves through the screens by test ids, and then compares the route, the
 * visible text and the controllers' state. Keys and phrases come in by typing or through the
 * scanner, and the wallets in `testWallets` supply the addresses that they must lead to. The
 * simulated phone's clipboard shows whether an import cleans up after itself.
 */
import type { AccountGroupId } from '@nembra/account-tree-controller';
import { KeyringTypes } from '@nembra/keyring-controller';
import { SecretType } from '@nembra/seedless-onboarding-controller';
import { testWallets } from 'local-world/wallets';
import { afterEach, expect, it, vi } from 'vitest';
import { page } from 'vitest/browser';
import { Engine } from '~/core/Engine';
import { ReduxService } from '~/core/redux/ReduxService';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { clipboard } from '~/platform/clipboard';
import { simulatedPhone } from '~/platform/simulated-phone';
import { SCANNER_SCREENS } from '~/screens/ScanOrReceive/routes';
import { expectRoute } from '~/test/currentRoute';
import { press, type } from '~/test/gestures';
import { openPayingWallet } from '~/test/openPayingWallet';
import { renderFeature } from '~/test/renderFeature';
import { scanCode } from '~/test/scanCode';
import { AppLogger } from '~/util/logger';
import { mnemonicPhraseToBytes } from '~/util/mnemonic';
import { createAccountSelectorNavDetails } from './index';
import { ACCOUNT_SCREENS } from './routes';
import { selectAuthorizations } from './smart/useBatchAuthorizationRequests';
import {
  AccountActionsBottomSheetSelectorsIDs as Actions,
  AddWalletTestIds,
  AccountDetailsIds as Details,
  ImportAccountFromPrivateKeyIDs as ImportKey,
  ImportSRPIDs,
  PrivateKeyListIds as Keys,
  MultichainDeleteAccountSelectors as Removal,
  EditAccountNameIds as Rename,
  AccountCellIds as Rows,
  SmartAccountIds,
  SuccessImportAccountIDs,
  WalletDetailsIds,
} from './testIds';

// Spies on the logger and the clipboard would otherwise still be in place in the next test.
afterEach(() => vi.restoreAllMocks());

/**
 * The import screens open the scanner, so its screens must be registered too.
 */
const FEATURE = { screens: ACCOUNT_SCREENS, rootScreens: SCANNER_SCREENS };
const { funded, manyAccounts } = testWallets;
// The key of the second account of `manyAccounts`, printed in the manuals of local chains.
const PUBLIC_EXAMPLE_KEY = '59c6995e998f97a5a0044966f0945389dc9e86dae88c7a8412f4603b6b78690d';

/**
 * Takes the last match, because a screen lower in the stack may still hold the same text.
 */
const see = (text: string | RegExp) => expect.element(page.getByText(text).last()).toBeVisible();
/**
 * Looked up at each call, so nothing touches the Engine's context while this module loads.
 */
const tree = () => Engine.context.AccountTreeController;
const selectedAddress = () => Engine.context.AccountsController.getSelectedAccount()?.address;

const openAccounts = () => NavigationHolder.navigation?.navigate(...createAccountSelectorNavDetails());

/**
 * Opens whichever account is selected at that moment, so a test must first import or select the
 * one it means.
 */
function openDetails(): void {
  const groupId = tree().getSelectedAccountGroup();
  NavigationHolder.navigation?.navigate(RouteNames.MULTICHAIN_ACCOUNTS.ACCOUNT_GROUP_DETAILS, { groupId });
}

/**
 * `way` is the test id of the button for the kind of import.
 */
async function addWallet(way: string): Promise<void> {
  openAccounts();
  await press(AddWalletTestIds.OPEN_BUTTON);
  await press(way);
}

/**
 * Also closes the alert, as the next step needs the screen beneath it.
 */
async function refusedWith(text: RegExp): Promise<void> {
  await see(text);
  await page.getByRole('alertdialog').getByRole('button').click();
}

// Follows one key through refused input, import, display behind the password, a lock of the
// wallet, and removal.
it('imports a private key, shows it again only for the password, and removes its account', async () => {
  const { store } = await renderFeature(FEATURE);
  const reported = vi.spyOn(AppLogger, 'error');
  await addWallet(AddWalletTestIds.IMPORT_ACCOUNT_BUTTON);
  // The box is still empty here, which has a message of its own.
  await press(ImportKey.IMPORT_BUTTON);
  await refusedWith(/Enter or scan a private key/);
  // With its first character cut off the key has 63 characters, one too few.
  await type(ImportKey.PRIVATE_KEY_INPUT_BOX, PUBLIC_EXAMPLE_KEY.slice(1));
  await press(ImportKey.IMPORT_BUTTON);
  await refusedWith(/64 characters/);
  // Fills the clipboard so that the check after the import can tell that it was emptied.
  simulatedPhone.set({ clipboard: PUBLIC_EXAMPLE_KEY });
  // The space, the `0x` and the line break must not count towards the 64 characters.
  await type(ImportKey.PRIVATE_KEY_INPUT_BOX, ` 0x${PUBLIC_EXAMPLE_KEY}\n`);
  await press(ImportKey.IMPORT_BUTTON);
  await press(SuccessImportAccountIDs.CLOSE_BUTTON);
  expect(simulatedPhone.settings.clipboard).toBe('');
  await expectRoute(RouteNames.WALLET_VIEW);
  // The key alone leads to the second address of `manyAccounts`, though that wallet's phrase is
  // not imported here.
  expect(selectedAddress()).toBe(manyAccounts.addresses[1]);

  openDetails();
  await expect.element(page.getByTestId(Details.PRIVATE_KEYS_LINK)).toBeVisible();
  // An account imported by its key belongs to no recovery phrase, so there is none to show.
  await expect.element(page.getByTestId(Details.SECRET_RECOVERY_PHRASE_LINK)).not.toBeInTheDocument();
  await press(Details.PRIVATE_KEYS_LINK);
  await type(Keys.PASSWORD_INPUT, 'not the password');
  await press(Keys.CONTINUE_BUTTON);
  await see(/password isn't right/);
  await type(Keys.PASSWORD_INPUT, funded.password);
  await press(Keys.CONTINUE_BUTTON);
  // The mock takes the place of the real write, so the key goes no further than the spy.
  const copied = vi.spyOn(clipboard, 'writeSecret').mockResolvedValue();
  await page.getByTestId(Keys.COPY_TO_CLIPBOARD_BUTTON).first().click();
  expect(copied).toHaveBeenCalledWith(PUBLIC_EXAMPLE_KEY);
  // Collects the places where a key could linger: the store, the navigation state with its
  // parameters, and the reported errors. The page's text is added below.
  const kept = [store.getState(), NavigationHolder.navigation?.getRootState(), reported.mock.calls.map(String)];
  // Searches for 15 characters near the start of the key, so a shortened copy that still contains
  // them is found too.
  expect(JSON.stringify(kept) + document.body.textContent).not.toContain(PUBLIC_EXAMPLE_KEY.slice(1, 16));

  // Locking while the keys are on screen must take the list away. The wallet is unlocked again
  // because the removal below needs its keyrings.
  await Engine.context.KeyringController.setLocked();
  await expect.element(page.getByTestId(Keys.LIST)).not.toBeInTheDocument();
  await Engine.context.KeyringController.submitPassword(funded.password);
  await press(Keys.GO_BACK);

  await press(Details.REMOVE_ACCOUNT_BUTTON);
  await see(/recovery phrase won't bring it back/);
  await press(Removal.DELETE_ACCOUNT_REMOVE_BUTTON);
  await expectRoute(RouteNames.WALLET_VIEW);
  expect(selectedAddress()).toBe(funded.addresses[0]);
  expect(await Engine.context.KeyringController.getAccounts()).not.toContain(manyAccounts.addresses[1]);
  // The account's keyring goes away with it, and no screen that was still open may ask for it and
  // report an error.
  expect(reported.mock.calls.map(String).join()).not.toContain('Keyring not found');
});

// Follows a second phrase through refused input, import, the search for its used accounts, a
// rename, and the removal of the whole wallet.
it('imports a second phrase with its used accounts, renames one, and removes the wallet', async () => {
  await renderFeature(FEATURE);
  await addWallet(AddWalletTestIds.IMPORT_WALLET_BUTTON);
  const submit = async (phrase: string) => {
    await type(ImportSRPIDs.SEED_PHRASE_INPUT_ID, phrase);
    await press(ImportSRPIDs.IMPORT_BUTTON);
  };
  // `year` is a valid word of the list as well, so it is the phrase as a whole that fails and not
  // an unknown word.
  await submit(funded.recoveryPhrase.replace('yellow', 'year'));
  await see(/aren't a recovery phrase/);
  await press(ImportSRPIDs.PASTE_BUTTON);
  await submit(funded.recoveryPhrase);
  await refusedWith(/have this recovery phrase already/);
  await press(ImportSRPIDs.PASTE_BUTTON);
  simulatedPhone.set({ clipboard: manyAccounts.recoveryPhrase });
  await submit(manyAccounts.recoveryPhrase);
  await expectRoute(RouteNames.WALLET_VIEW);
  expect(simulatedPhone.settings.clipboard).toBe('');
  expect(selectedAddress()).toBe(manyAccounts.addresses[0]);
  // Index 1 is the imported wallet, after the one that the test starts with. Until it exists the
  // result is an empty list.
  const imported = () => Object.values(tree().getAccountWalletObjects()[1]?.groups ?? {});
  // The used accounts may turn up after the import has left its screen, so the count is polled.
  await expect.poll(() => imported().length).toBe(manyAccounts.addresses.length);

  openDetails();
  await press(Details.ACCOUNT_NAME_LINK);
  // The order matters: a blank name and the name of the wallet's second account are refused and
  // leave the form open for the next try, while the last name is free and is saved.
  for (const [name, answer] of [
    ['  ', /Enter a name/],
    [imported()[1]!.metadata.name, /has this name/],
    ['Savings', /Savings/],
  ] as const) {
    await type(Rename.ACCOUNT_NAME_INPUT, name);
    await press(Rename.SAVE_BUTTON);
    await see(answer);
  }
  // An account that comes from a phrase cannot be removed alone, only together with its wallet.
  await expect.element(page.getByTestId(Details.REMOVE_ACCOUNT_BUTTON)).not.toBeInTheDocument();

  await press(Details.WALLET_NAME_LINK);
  await press(WalletDetailsIds.REMOVE_WALLET_BUTTON);
  await expect.element(page.getByLabelText(manyAccounts.addresses[0]).last()).toBeVisible();
  // Twice the usual text size of 16 pixels on a narrow page: the copy button must still be wholly
  // in view, which is what a ratio of 1 asks for.
  document.documentElement.style.fontSize = '32px';
  await page.viewport(360, 640);
  await expect.element(page.getByRole('button', { name: 'Copy address' }).last()).toBeInViewport({ ratio: 1 });
  await see(/Only its own recovery phrase/);
  const { KeyringController, SeedlessOnboardingController } = Engine.context;
  // Filtering by type first keeps keyrings of other kinds from shifting the index, so 1 is the
  // second phrase's keyring.
  const keyringId = KeyringController.state.keyrings.filter(({ type }) => type === KeyringTypes.hd)[1]?.metadata.id;
  // Records a backup of this phrase while the removal screen is open. The warning must then change
  // from needing the phrase to saying that the backup keeps it.
  SeedlessOnboardingController.updateBackupMetadataState({
    keyringId,
    data: mnemonicPhraseToBytes(manyAccounts.recoveryPhrase),
    type: SecretType.Mnemonic,
  });
  await see(/Your backup keeps it/);
  await press(Removal.DELETE_ACCOUNT_REMOVE_BUTTON);
  await expectRoute(RouteNames.WALLET_VIEW);
  // With shared back ends, the first wallet may already have used accounts.
  const left = await Engine.context.KeyringController.getAccounts();
  // The starting wallet must survive, with its first account still in first place.
  expect(left[0]).toBe(funded.addresses[0]);
  for (const removed of manyAccounts.addresses) expect(left).not.toContain(removed);
  expect(Object.keys(tree().state.accountTree.wallets)).toHaveLength(1);
});

// Each import screen accepts its own kind of code, and a refused scan leaves the screen ready for
// another.
it('imports a scanned key and a scanned phrase, each on its own screen only', async () => {
  await renderFeature(FEATURE);
  const scan = async (text: string) => {
    await page.getByRole('button', { name: 'Scan a QR code' }).click();
    await scanCode(text);
  };
  await addWallet(AddWalletTestIds.IMPORT_ACCOUNT_BUTTON);
  // A phrase on the private key screen is refused with a message that names it.
  await scan(testWallets.new.recoveryPhrase);
  await refusedWith(/recovery phrase/);
  await scan(`0x${PUBLIC_EXAMPLE_KEY}`);
  await press(SuccessImportAccountIDs.CLOSE_BUTTON);
  expect(selectedAddress()).toBe(manyAccounts.addresses[1]);

  await addWallet(AddWalletTestIds.IMPORT_WALLET_BUTTON);
  // Capitals must make no difference: the phrase still has to lead to the same first address.
  await scan(testWallets.new.recoveryPhrase.toUpperCase());
  await press(ImportSRPIDs.IMPORT_BUTTON);
  await expectRoute(RouteNames.WALLET_VIEW);
  expect(selectedAddress()).toBe(testWallets.new.addresses[0]);

  // The new name gives the account's menu button a label that no other row shares.
  tree().setAccountGroupName(tree().getSelectedAccountGroup() as AccountGroupId, 'Scanned');
  // A long balance must not cut names and addresses, even on a small phone.
  await page.viewport(360, 915);
  openAccounts();
  // Two commas mean at least a million, as in 1,234,567, which is long enough to crowd the row.
  // Measuring before it appears would prove nothing.
  await expect.element(page.getByTestId(Rows.BALANCE).filter({ hasText: /,\d+,/ }).first()).toBeVisible();
  const addresses = page.getByTestId(Rows.ADDRESS).elements();
  // Content wider than its box is cut off, so the list of such addresses must be empty.
  expect(addresses.filter(({ scrollWidth, clientWidth }) => scrollWidth > clientWidth)).toEqual([]);
  await page.getByRole('button', { name: 'Actions for Scanned' }).click();
  await press(Actions.SHOW_SECRET_RECOVERY_PHRASE);
  await expectRoute(RouteNames.SETTINGS.REVEAL_PRIVATE_CREDENTIAL);
  // The screen must receive the keyring of the scanned phrase, not that of the first wallet.
  expect(NavigationHolder.navigation?.getCurrentRoute()?.params).toEqual({
    keyringId: Engine.context.AccountsController.getSelectedAccount()?.options.entropySource,
  });
});

// Switches the account on the chain itself, so the test waits for the code at its address as well
// as for the transactions.
it('makes an account a smart account on one network, and a standard one again', async () => {
  const { chain, from } = await openPayingWallet(FEATURE);
  const { address } = Engine.context.AccountsController.getAccountByAddress(from)!;
  const ethereum = page.getByTestId(`${SmartAccountIds.SMART_ACCOUNT_CONTAINER}-0x1`).getByRole('switch');

  // The first round starts from a standard account and expects code at its address afterwards; the
  // second starts from the smart account and expects the code to be gone.
  for (const isSmart of [false, true]) {
    NavigationHolder.navigation?.navigate('SmartAccountDetails', { address });
    await expect.element(ethereum).toHaveAttribute('aria-checked', String(isSmart));
    await ethereum.click();
    await press('confirm-button');
    const hasCode = async () => Boolean(await chain.getCode({ address: from }));
    await expect.poll(hasCode).toBe(!isSmart);
    const statuses = () => Engine.context.TransactionController.state.transactions.map(({ status }) => status);
    // A set drops duplicates, so it equals one `confirmed` once no transaction has another status.
    // The next round must not start before that.
    await expect.poll(() => new Set(statuses())).toEqual(new Set(['confirmed']));
  }
  // Each of the two rounds has left one authorization, the switch back included.
  expect(selectAuthorizations(ReduxService.store.getState(), address)).toHaveLength(2);
});
