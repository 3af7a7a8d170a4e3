/*
 * Drives the app through its first setup against a local world, from an empty phone to a home
 * screen with a wallet. Each test stages a world, sets how the VORN back end behaves before a
 * phone is opened, and then works through the screens by their drivers. Recovery phrases read
 * along the way are kept and compared with what the app reveals after a backup, a restart or an
 * import. The world outlives a single phone, so a second phone can find what the first one
 * registered.
 */
import { controlWorld, VORN_ROOT_WALLET } from 'local-world';
import type { Page } from 'playwright-core';
import { expect, it } from 'vitest';
import { backupScreens } from '../drivers/backup';
import { choosePasswordScreen } from '../drivers/choosePassword';
import { importPhraseScreen } from '../drivers/importPhrase';
import { inviterScreen, vornRegistrationScreen } from '../drivers/inviter';
import { landingScreen } from '../drivers/landing';
import { loginScreen } from '../drivers/login';
import { menuScreen } from '../drivers/menu';
import { homeNotices } from '../drivers/notices';
import { metricsScreen, successScreen } from '../drivers/onboardingEnd';
import { revealCredentialScreen } from '../drivers/revealCredential';
import { scannerScreen } from '../drivers/scanner';
import { setStage } from '../support/openApp';
import { arriveHome, backUpWallet, createWallet, importWallet } from '../support/setUpWallet';

const password = 'otter plinth marzipan';
/**
 * The screens are checked for the last four characters of the inviter's address, so the checks
 * hold however the rest of it is shortened.
 */
const INVITER_END = VORN_ROOT_WALLET.slice(-4);

/**
 * Goes through the menu and the quiz, which has to be passed before the password is asked for. It
 * needs an unlocked app whose menu can be reached.
 */
async function revealPhrase(page: Page): Promise<string> {
  await menuScreen(page).open();
  await menuScreen(page).choose('REVEAL_PHRASE');
  await revealCredentialScreen(page).passQuiz();
  const phrase = await revealCredentialScreen(page).readPhrase(password);
  await revealCredentialScreen(page).close();
  return phrase;
}

/** The VORN chain starts with the first question to it, which may take longer than the app waits. */
async function setStageWithVorn(scenario: string) {
  const stage = await setStage();
  // The response is not looked at: an error status passes, while a failed connection rejects and
  // ends the test here.
  await fetch(`${stage.world.url}/vorn/api/v1/public/config`);
  const control = controlWorld(stage.world.url);
  // Callers open their phones after this, so the app's first question to VORN already meets the
  // chosen scenario.
  await control.setScenario('vorn', scenario);
  return { ...stage, control };
}

it('creates and backs up a wallet with an inviter, and brings it back on another phone', async () => {
  const { openPhone, control } = await setStageWithVorn('required');
  const page = await openPhone();
  const log: string[] = [];
  // Listening starts before the wallet is made, so that messages logged while the password and
  // phrase are handled are caught too.
  page.on('console', (message) => log.push(message.text()));
  await createWallet(page, { password, inviter: VORN_ROOT_WALLET });
  const phrase = await backUpWallet(page);
  // This has to come before agree(), because it proves that nothing is sent to analytics until the
  // user consents.
  expect(await control.readRequests('analytics')).toEqual([]);
  await metricsScreen(page).agree();
  expect(await successScreen(page).readReferralSummary()).toContain(INVITER_END);
  await successScreen(page).finish();
  await homeNotices(page).acknowledgePrivacyNotice();
  expect(await revealPhrase(page)).toBe(phrase);

  // The address, the history state and a copy of the local storage are joined into one string
  // inside the page, ready for a plain text search.
  const traces = await page.evaluate(() => JSON.stringify([location.href, history.state, { ...localStorage }]));
  // readRequests is handed to map by itself, so it has to work without its object and put up with
  // the index as a second argument.
  const sent = await Promise.all(['analytics', 'vorn'].map(control.readRequests));
  // Filtering, rather than testing for true or false, makes a failure print the very text that
  // held the phrase or the password.
  expect(
    [traces, ...log, JSON.stringify(sent)].filter((text) => text.includes(phrase) || text.includes(password)),
  ).toEqual([]);
  expect(new URL(page.url()).pathname).toBe('/');

  const other = await openPhone();
  // The phrase is pasted untidily on purpose: "zoo vote" would become "  ZOO \n VOTE\n". The
  // import has to even out case, spaces and line breaks.
  await importWallet(other, { recoveryPhrase: `  ${phrase.toUpperCase().replaceAll(' ', ' \n ')}\n`, password });
  await vornRegistrationScreen(other).openFromHome();
  // Nobody named an inviter on this phone, so the summary can show one only if the registration is
  // found again for the imported wallet.
  expect(await vornRegistrationScreen(other).readSummary()).toContain(INVITER_END);
});

it('creates a wallet while the back end is silent, skips the backup, and registers later', async () => {
  const { openPhone, control } = await setStageWithVorn('silent');
  const page = await openPhone();
  const inviter = inviterScreen(page);
  await landingScreen(page).create();
  await choosePasswordScreen(page).fill(password);
  await choosePasswordScreen(page).submit();
  // The inviter step has to cope with a back end that gives no rules, and still let the user skip
  // it.
  await inviter.waitForUnknownRules();
  await inviter.skip();
  await backupScreens(page).skip();
  await arriveHome(page);

  // The back end recovers under the running app. There is no reload, so the registration opened
  // from the home has to ask again.
  await control.setScenario('vorn', 'required');
  await vornRegistrationScreen(page).openFromHome();
  // Forty digits after 0x make a well-formed address, so the refusal comes from the inviter check
  // and not from the format.
  await inviter.fill(`0x${'7'.repeat(40)}`);
  await inviter.submit();
  expect(await inviter.readError()).toContain("can't invite you");
  await inviter.scan();
  // This is an Ethereum payment link with a chain id after the @. The address has to be taken out
  // of it before it can serve as the inviter.
  await scannerScreen(page).paste(`ethereum:${VORN_ROOT_WALLET}@10`);
  await inviter.submit();
  expect(await vornRegistrationScreen(page).readSummary()).toContain(INVITER_END);
});

it('keeps a new wallet through a refused inviter and a restart before its backup', async () => {
  const { openPhone } = await setStageWithVorn('refusing');
  const page = await openPhone();
  await createWallet(page, { password, inviter: VORN_ROOT_WALLET });
  await page.getByText("This wallet can't invite you").waitFor();
  // Read before the restart, so that the phrase backed up later can be compared with it. A refused
  // inviter must not cost the user the wallet.
  const phrase = await backupScreens(page).readPhrase();

  // A reload stands for the restart: the app comes back locked, with the backup still to be done.
  await page.reload();
  await homeNotices(page).refusePushes();
  await loginScreen(page).unlock(password);
  await menuScreen(page).open();
  await menuScreen(page).choose('BACK_UP');
  await backupScreens(page).start(password);
  expect(await backUpWallet(page)).toBe(phrase);
  await successScreen(page).finish();
  await menuScreen(page).open();
  // count() answers at once without waiting. Unless the menu is known to be drawn, a count of 0
  // would prove nothing.
  await menuScreen(page).waitFor();
  expect(await page.getByText('Back up your wallet').count()).toBe(0);
});

it('imports 24 typed words once a wrong one is mended', async () => {
  // Twenty-three times "zoo" and then "vote" is a valid 24-word phrase, because the last word
  // carries the matching checksum.
  const phrase = `${'zoo '.repeat(23)}vote`;
  const { openPhone } = await setStage();
  const page = await openPhone();
  const screen = importPhraseScreen(page);
  await landingScreen(page).import();
  // A string pattern replaces the first match alone, so words 1 to 3 become "Zoo", "ZOO" and
  // "zop". Capitals and the double space must be accepted, which leaves word 3 as the one error.
  await screen.type(phrase.replace('zoo zoo zoo', 'Zoo  ZOO zop'));
  await screen.goOn();
  expect(await screen.readError()).toBe("Word 3 isn't a recovery word.");
  // fillWord counts from 0 and the message from 1, so index 2 is word 3. "zone" is in the word
  // list but breaks the checksum, which moves the error from one word to the whole phrase.
  await screen.fillWord(2, 'zone');
  await screen.goOn();
  expect(await screen.readError()).toContain("aren't a recovery phrase");
  await screen.fillWord(2, 'zoo');
  await screen.goOn();
  await screen.password.fill(password);
  await screen.password.submit();
  await arriveHome(page);
  // The revealed phrase is in lower case with single spaces, although it was typed otherwise.
  expect(await revealPhrase(page)).toBe(phrase);
});
