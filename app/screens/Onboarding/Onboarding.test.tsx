/*
 * Drives the whole app through onboarding, import, later backup and account registration, with a
 * simulated phone in place of the device. The helpers at the top walk through the screens as a
 * user would and can be chained: `createWallet` ends after the inviter question, `showWords` reads
 * the phrase, and `fillGaps` uses those words to pass the confirmation. The tests then compare the
 * visible screen with the Redux store, the keyring and the phone's settings. Button names are
 * matched as visible text, so a changed wording breaks the steps that press it.
 */
import { testWallets } from 'local-world/wallets';
import { afterEach, describe, expect, it, onTestFinished, vi } from 'vitest';
import { page } from 'vitest/browser';
import { setLockTime } from '~/actions/settings';
import { protectWalletModalVisible, setExistingUser } from '~/actions/user';
import { SrpInputGridSelectorsIDs } from '~/components/UI/RecoveryPhrase/testIds';
import { WalletViewSelectorsIDs } from '~/components/UI/Tokens/testIds';
import { DEFAULT_LOCK_TIMEOUT } from '~/constants/lockTimes';
import { Authentication, AuthenticationType } from '~/core/Authentication';
import { backupVault } from '~/core/BackupVault';
import { Engine } from '~/core/Engine';
import { importNewSecretRecoveryPhrase } from '~/core/Wallets';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { reportSettings } from '~/platform/build-settings';
import { links } from '~/platform/links';
import { simulatedPhone } from '~/platform/simulated-phone';
import { createOwnWallet } from '~/test/createOwnWallet';
import { expectRoute } from '~/test/currentRoute';
import { button } from '~/test/gestures';
import { renderApp, renderSignedInApp } from '~/test/renderApp';
import { watchForSecrets } from '~/test/watchForSecrets';
import { analytics } from '~/util/analytics';
import { createLandingState } from '~/util/navigation/createLandingState';
import { getRegisteredVornProfile, getVornPublicConfig } from '~/util/vorn';
import {
  ManualBackUpStepsSelectorsIDs as Backup,
  ChoosePasswordSelectorsIDs as Password,
  ProtectWalletModalSelectorsIDs as Protect,
  TermsOfUseModalSelectorsIDs as Terms,
} from './testIds';

const { ONBOARDING, VAULT_RECOVERY, WALLET_VIEW } = RouteNames;
/**
 * The same test wallet serves creation and import: creation uses only its password, while import
 * uses its phrase too.
 */
const { recoveryPhrase, password } = testWallets.new;

/**
 * Matches every element whose test id is the given one plus a hyphen and a number, such as
 * `word-0` or `word-11` for `word`. The anchors keep out longer ids that merely contain it.
 */
const numbered = (testID: string) => page.getByTestId(new RegExp(`^${testID}-\\d+$`));
/**
 * A function, so that the vault is read when the assertion runs and not when the file loads.
 */
const readVault = () => Engine.context.KeyringController.state.vault;

/**
 * Clicks one after another, since each button may appear only on the screen that the previous
 * click opens.
 */
async function press(...names: string[]): Promise<void> {
  for (const name of names) await button(name).click();
}

/**
 * Fills in the form without submitting it, because the button differs: creation says "Continue",
 * an import says "Import wallet".
 */
async function choosePassword(): Promise<void> {
  await page.getByTestId(Password.NEW_PASSWORD_INPUT_ID).fill(password);
  await page.getByTestId(Password.CONFIRM_PASSWORD_INPUT_ID).fill(password);
  await page.getByRole('checkbox').click();
}

/**
 * Starts at the first onboarding screen and returns right after the inviter question is answered.
 * It doesn't wait for the result, so the caller has to check which screen follows, be it the
 * backup or the error.
 */
async function createWallet(): Promise<void> {
  await press('Create a wallet', 'Use a recovery phrase');
  await choosePassword();
  await press('Continue', 'Nobody invited me');
}

/**
 * The clipboard has to be filled before "Paste" is pressed. The password comes after the phrase
 * here.
 */
async function importPastedPhrase(): Promise<void> {
  simulatedPhone.set({ clipboard: recoveryPhrase });
  await press('I already have one', 'Use a recovery phrase', 'Paste', 'Continue');
  await choosePassword();
  await press('Import wallet');
}

/**
 * `elements()` takes what is on the page at once and doesn't wait, hence the wait for the first
 * word before it. The words come back in page order, which `fillGaps` relies on.
 */
async function showWords(): Promise<string[]> {
  await page.getByTestId(Backup.VIEW_BUTTON).click();
  await expect.element(numbered(Backup.WORD_ITEM).first()).toBeVisible();
  return numbered(Backup.WORD_ITEM)
    .elements()
    .map(({ textContent }) => textContent);
}

/**
 * Each gap shows the position of its word, counted from 1, so a gap that reads "3" needs
 * `words[2]`.
 */
async function fillGaps(words: string[]): Promise<void> {
  await expect.element(page.getByTestId(Backup.MISSING_WORDS)).toBeVisible();
  for (const { textContent } of numbered(Backup.GRID_ITEM_EMPTY).elements()) {
    const word = `${words[Number.parseInt(textContent, 10) - 1]}`;
    // The exact match keeps a short word from matching a longer one that contains it, and
    // `first()` copes with a phrase that has the same word twice.
    await numbered(Backup.WORD_ITEM_MISSING).getByText(word, { exact: true }).first().click();
  }
}

// Puts the spied methods back, so that a mocked failure in one test can't reach the next. Plain
// objects that a test changes need their own cleanup.
afterEach(() => vi.restoreAllMocks());

describe('a new wallet', () => {
  it('needs a password that is long enough, repeated and acknowledged', async () => {
    await renderApp();
    await press('Create a wallet', 'Use a recovery phrase');
    // Ticked once before the loop, so only the two passwords decide whether the button is enabled.
    await page.getByRole('checkbox').click();
    // Seven characters are too few even when both fields agree, eight that differ in the last one
    // are refused, and eight equal ones pass.
    for (const [first, second, isAccepted] of [
      ['1234567', '1234567', false],
      ['12345678', '12345679', false],
      ['12345678', '12345678', true],
    ] as const) {
      await page.getByTestId(Password.NEW_PASSWORD_INPUT_ID).fill(first);
      await page.getByTestId(Password.CONFIRM_PASSWORD_INPUT_ID).fill(second);
      // Polls because the button changes only after the next render, and reading it once could see
      // the state of the previous pair.
      await expect.poll(() => button('Continue').element().getAttribute('aria-disabled') !== 'true').toBe(isAccepted);
    }
    // The passwords are still the valid pair, so the button can only be disabled by the missing
    // tick.
    await page.getByRole('checkbox').click();
    await expect.element(button('Continue')).toBeDisabled();
  });

  it('counts as backed up only after the right words are entered, and stores them nowhere in the clear', async () => {
    // Starts watching before the app renders, so that the creation of the wallet falls within the
    // watched time.
    const leaks = watchForSecrets();
    const { store } = await renderApp();
    await createWallet();
    const words = await showWords();
    // While the words are visible, something must be holding the ban on screen captures; the list
    // is empty again at the end of the flow.
    expect(simulatedPhone.settings.screenCaptureForbiddenBy).not.toEqual([]);
    await press('I wrote them down');
    // Takes the offered words in the order shown, which the test counts on being wrong, to reach
    // "Try again".
    for (const choice of [0, 1, 2]) await page.getByTestId(`${Backup.WORD_ITEM_MISSING}-${choice}`).click();
    await press('Confirm', 'Try again');
    // After the retry the earlier choices are gone, so there is nothing to confirm until the gaps
    // are filled again.
    await expect.element(button('Confirm')).toBeDisabled();
    expect(store.getState().user.seedphraseBackedUp).toBe(false);
    // The phrase must not travel in the navigation state. Its first two words, joined by a space,
    // are enough to detect it there.
    expect(JSON.stringify(NavigationHolder.navigation?.getRootState())).not.toContain(words.slice(0, 2).join(' '));

    await fillGaps(words);
    await press('Confirm', 'Got it');
    await expectRoute('OptinMetrics');
    // Once the phrase is confirmed, no step back may lead to the words again.
    expect(NavigationHolder.navigation?.canGoBack()).toBe(false);
    expect(store.getState()).toMatchObject({
      user: { seedphraseBackedUp: true },
      settings: { lockTime: DEFAULT_LOCK_TIMEOUT },
    });
    await press('Share usage data', 'Done');
    // Users who share usage data see the notice about new features at once, over the home screen.
    await expect.element(page.getByTestId(WalletViewSelectorsIDs.WALLET_CONTAINER)).toBeInTheDocument();
    // Leaving the word screens must release every hold on screen captures, or the rest of the app
    // would stay blocked.
    expect(simulatedPhone.settings.screenCaptureForbiddenBy).toEqual([]);
    expect(await leaks.find({ phrase: words.join(' '), password })).toEqual([]);
  });

  it.each([
    { choice: 'Share usage data', isSent: true },
    { choice: 'No thanks', isSent: false },
  ])('keeps its events until the user says "$choice"', async ({ choice, isSent }) => {
    const trackEvent = vi.spyOn(analytics, 'trackEvent');
    // The prefix covers both "Wallet Setup Started" and the "Wallet Security Skip" events, and
    // leaves out unrelated events that would make the comparison depend on other screens.
    const sent = () => trackEvent.mock.calls.map(([{ name }]) => name).filter((name) => name.startsWith('Wallet Se'));
    const { store } = await renderApp();
    const kept = () => store.getState().onboarding.events.map(({ name }) => name);
    await createWallet();
    // The first round opens the skip sheet and backs out of it, which gives "Initiated" and
    // "Canceled". The second ticks the box and skips, which gives "Initiated" and "Confirmed".
    await press('Remind me later', 'Back up now');
    await expectRoute('ManualBackupStep1');
    await press('Remind me later');
    await page.getByRole('checkbox').click();
    await press('Skip');
    const skips = ['Initiated', 'Canceled', 'Initiated', 'Confirmed'].map((step) => `Wallet Security Skip ${step}`);
    const events = ['Wallet Setup Started', ...skips];
    await expect.poll(kept).toEqual(events);
    // Until the user has answered, the five events may only wait in the store.
    expect(sent()).toEqual([]);

    await press(choice);
    await expect.element(page.getByText("It isn't backed up yet")).toBeVisible();
    // Both answers empty the queue. Consent sends the five events in their original order; a
    // refusal drops them.
    expect([sent(), kept(), analytics.isEnabled()]).toEqual([isSent ? events : [], [], isSent]);
  });

  it('leaves no vault behind when it fails, and sends an error report only when the user presses the button', async () => {
    const service = { errorReportsUrl: 'https://reports.example/', errorReportsKey: 'key' };
    // `reportSettings` is a shared object that is changed in place, and restoring the mocks
    // doesn't undo that, so a copy is kept and written back when the test ends.
    const before = { ...reportSettings };
    Object.assign(reportSettings, service);
    onTestFinished(() => void Object.assign(reportSettings, before));
    // Taken before the spy is installed; otherwise passing other requests on would call the mock
    // again without end.
    const realFetch = globalThis.fetch;
    const report = vi.fn(async () => new Response('', { status: 503 }));
    vi.spyOn(globalThis, 'fetch').mockImplementation((url, init) =>
      url === service.errorReportsUrl ? report() : realFetch(url, init),
    );
    // Fails only the first login, so the second attempt at the end of this test can succeed with
    // the same steps.
    vi.spyOn(Authentication, 'dispatchLogin').mockRejectedValueOnce(new Error('No accounts'));

    const { store } = await renderApp();
    await createWallet();
    await expectRoute(ONBOARDING.WALLET_CREATION_ERROR);
    // A failed creation has to undo everything: the vault, the stored password and both user
    // flags. Anything left over could make the app believe that a wallet exists.
    expect(readVault()).toBeUndefined();
    expect(await Authentication.getPassword()).toBeUndefined();
    expect(store.getState().user).toMatchObject({ existingUser: false, passwordSet: false });
    expect(report).not.toHaveBeenCalled();

    await press('Send error report');
    await expect.element(page.getByText("The report couldn't be sent")).toBeVisible();
    // The first report was answered with 503 and counted as failed. This answer has the default
    // status 200, so the same button now succeeds.
    report.mockResolvedValue(new Response(''));
    await press('Send error report');
    await expect.element(page.getByText('Report sent')).toBeVisible();
    await createWallet();
    await expectRoute('ManualBackupStep1');
  });

  it('forgets the words at a lock, and shows the same ones to the owner afterwards', async () => {
    const { store } = await renderApp();
    await createWallet();
    const words = await showWords();
    // With a lock time of 0, the app locks as soon as it goes to the background.
    store.dispatch(setLockTime(0));
    // The first pass locks on the screen with the words, the second on the one with the gaps. Both
    // return to the first step, where `showWords` has to reveal the words again; that also leaves
    // the screen ready for the second pass.
    for (const isChecking of [false, true]) {
      if (isChecking) await press('I wrote them down');
      simulatedPhone.set({ appPhase: 'background' });
      await expectRoute(RouteNames.LOCK_SCREEN);
      await expect.element(page.getByTestId(Backup.STEP_1_CONTAINER)).not.toBeInTheDocument();
      await expect.element(page.getByTestId(Backup.MISSING_WORDS)).not.toBeInTheDocument();
      simulatedPhone.set({ appPhase: 'active' });
      await expectRoute('ManualBackupStep1');
      expect(await showWords()).toEqual(words);
    }
  });

  it('offers the terms without requiring them, and remembers that they were accepted', async () => {
    // Keeps the link inside the terms from opening a real page.
    vi.spyOn(links, 'open').mockResolvedValue();
    await renderApp();
    await press('Create a wallet', 'Use a recovery phrase', 'Terms of use');
    // Closing the sheet without accepting must leave the terms available, so they are opened a
    // second time.
    await page.getByTestId(Terms.CLOSE_BUTTON).click();
    await press('Terms of use');
    await page.getByTestId(Terms.WEBVIEW).getByRole('button').click();
    await page.getByTestId(Terms.CHECKBOX).click();
    await press('Accept');
    // Leaving and entering the password screen again shows that the acceptance outlives the
    // screen.
    await page.getByTestId(Password.BACK_BUTTON_ID).click();
    await press('Create a wallet', 'Use a recovery phrase');
    await expect.element(button('Terms of use accepted')).toBeVisible();
  });

  it('never replaces an existing wallet', async () => {
    await renderSignedInApp();
    // The vault also changes when accounts on other chains are added, so compare the phrase.
    const readPhrase = () => Engine.context.KeyringController.state.keyrings[0]?.metadata.id;
    const phrase = readPhrase();
    // Puts the signed-in app back at the start of onboarding, where a second creation can be
    // tried.
    NavigationHolder.navigation?.reset(createLandingState());
    await createWallet();
    await expectRoute(ONBOARDING.LOGIN);
    // The old password must still open the vault, and the id of the first keyring must be the same
    // as before.
    await Engine.context.KeyringController.submitPassword(testWallets.funded.password);
    expect(readPhrase()).toBe(phrase);
  });

  it('is not offered while the phone has a backup of a lost vault', async () => {
    // Has to be stored before the app renders, because the first screen is chosen at the start.
    await backupVault({ vault: 'the vault of before' });
    await renderApp();
    await expectRoute(VAULT_RECOVERY.RESTORE_WALLET);
  });
});

describe('an import', () => {
  it('clears the phrase from the clipboard, and needs no backup', async () => {
    const { store } = await renderApp();
    await importPastedPhrase();
    await press('No thanks', 'Done');
    // A sheet may already cover the home screen.
    await expect.element(page.getByTestId(WalletViewSelectorsIDs.WALLET_CONTAINER)).toBeInTheDocument();
    // The stored phrase must equal the pasted one exactly. Whoever imports a phrase already has
    // it, so the wallet counts as backed up at once.
    expect(await Authentication.revealSRP(password)).toBe(recoveryPhrase);
    expect([simulatedPhone.settings.clipboard, store.getState().user.seedphraseBackedUp]).toEqual(['', true]);
  });

  it('opens from a link, and accepts only a recovery phrase from the camera', async () => {
    await renderApp();
    await expectRoute(ONBOARDING.ONBOARDING);
    // The parameters arrive as strings, as they would from a link, so `existing` is 'true' and not
    // a boolean.
    NavigationHolder.navigation?.reset(createLandingState({ onboardingType: 'srp', existing: 'true' }));
    // An address is a readable code of the wrong kind, which must give a message and leave the
    // scan button usable for the second try.
    simulatedPhone.set({ cameraAccess: 'granted', codeInSight: testWallets.new.addresses[0] });
    await press('Scan a QR code');
    await expect.element(page.getByText("That code isn't a recovery phrase")).toBeVisible();
    simulatedPhone.set({ codeInSight: recoveryPhrase });
    await press('Scan a QR code');
    // One field with a single word shows that the scanned phrase was spread over the grid.
    await expect.element(page.getByTestId(`${SrpInputGridSelectorsIDs.FIELD}11`)).toHaveValue('above');
  });

  it('stays on its screen on a phone without a passcode, and can be tried again', async () => {
    vi.spyOn(Authentication, 'storePassword').mockRejectedValueOnce(new Error('Passcode not set.'));
    await renderApp();
    await importPastedPhrase();
    await expect.element(page.getByText('Security Alert')).toBeVisible();
    await page.getByRole('alertdialog').getByRole('button').click();
    // Only the button is pressed again, so the phrase and the password must have survived the
    // alert.
    await press('Import wallet');
    await expectRoute('OptinMetrics');
  });
});

describe('a later backup', () => {
  const { funded } = testWallets;

  async function openWithoutBackup(wallet: Parameters<typeof renderSignedInApp>[0]) {
    const { store } = await renderSignedInApp(wallet);
    // Switches the flag off and on again to bring the signed-in wallet into the state without a
    // backup. It has to end as true, since the tests go on with an existing wallet.
    store.dispatch(setExistingUser(false));
    store.dispatch(setExistingUser(true));
    return store;
  }

  it('is requested by the home screen of a wallet with money, and accepts the typed password', async () => {
    const store = await openWithoutBackup(funded);
    await Authentication.storePassword(funded.password, AuthenticationType.REMEMBER_ME);
    // Here the sheet has to open by itself, without a dispatch, so the wait may take up to 40
    // seconds.
    await expect.element(page.getByTestId(Protect.COLLAPSED_WALLET_MODAL), { timeout: 40_000 }).toBeVisible();
    await press('Back up now', 'Start', 'Show my words');
    await page.getByTestId(Backup.CONFIRM_PASSWORD_INPUT).fill('not the password');
    await press('Confirm');
    await expect.element(page.getByText("That password isn't right")).toBeVisible();
    await page.getByTestId(Backup.CONFIRM_PASSWORD_INPUT).fill(funded.password);
    await press('Confirm');
    const words = await showWords();
    await press('I wrote them down');
    await fillGaps(words);
    // A second phrase is added before the backup is confirmed, so that the closing screen has to
    // mention several phrases.
    await importNewSecretRecoveryPhrase(recoveryPhrase);
    await press('Confirm', 'Got it');
    await expect.element(page.getByText(/You have several recovery phrases/)).toBeVisible();
    await press('Done');
    await expectRoute(WALLET_VIEW);
    expect(store.getState().user.seedphraseBackedUp).toBe(true);
    await expect.element(page.getByTestId(Protect.COLLAPSED_WALLET_MODAL)).not.toBeInTheDocument();
  });

  it.each([
    { owner: 'accepts', shown: Backup.VIEW_BUTTON },
    { owner: 'refuses', shown: Backup.CONFIRM_PASSWORD_INPUT },
  ] as const)('opens from the sheet with $shown when the phone $owner the finger', async ({ owner, shown }) => {
    const wallet = createOwnWallet();
    const store = await openWithoutBackup(wallet);
    await Authentication.storePassword(wallet.password, AuthenticationType.BIOMETRIC);
    simulatedPhone.set({ owner });
    // The sheet doesn't open by itself for this new wallet, so the test requests it through the
    // store.
    await expect.element(page.getByTestId(Protect.COLLAPSED_WALLET_MODAL)).not.toBeInTheDocument();
    store.dispatch(protectWalletModalVisible());
    await press('Back up now', 'Start', 'Show my words');
    // After a refusal the password form is busy until the phone's check is over; only then is its
    // field worth looking at.
    if (owner === 'refuses') await expect.element(button('Confirm')).not.toHaveAttribute('aria-busy', 'true');
    await expect.element(page.getByTestId(shown)).toBeVisible();
    expect(store.getState().user.protectWalletModalVisible).toBe(false);
  });
});

it('registers each account separately, and deletes the sessions with the wallet', async () => {
  const [first, second] = testWallets.manyAccounts.addresses;
  await getVornPublicConfig();
  await renderSignedInApp(testWallets.manyAccounts);
  const { AccountTreeController } = Engine.context;
  const groups = Object.values(AccountTreeController.state.accountTree.wallets).flatMap((wallet) =>
    Object.values(wallet.groups),
  );
  // `expect.fail()` throws, so a missing account group ends the test with a clear failure instead
  // of selecting undefined.
  const select = (index: number) => AccountTreeController.setSelectedAccountGroup(groups[index]?.id ?? expect.fail());
  // A locator is looked up anew at each use, so this one also finds the field after the account
  // has changed.
  const field = page.getByTestId(Password.INVITER_WALLET_INPUT_ID);

  await press('Continue');
  await field.fill(first);
  await press('Register');
  await expect.element(page.getByText("A wallet can't invite itself")).toBeVisible();
  // Changing the account must clear the typed inviter, or it could be registered for the wrong
  // account.
  select(1);
  await expect.element(field).toHaveValue('');
  await press('Register without an inviter');
  await expect.element(page.getByText("You're registered")).toBeVisible();
  select(0);
  await expect.element(field).toBeVisible();

  // The second account registered without an inviter, hence `bound: false`. After the wallet is
  // deleted, the same lookup must find nothing.
  expect(await getRegisteredVornProfile(second)).toMatchObject({ bound: false });
  await Authentication.deleteWallet();
  expect(await getRegisteredVornProfile(second)).toBeUndefined();
});
