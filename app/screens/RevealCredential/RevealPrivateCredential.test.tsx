import { testWallets } from 'local-world/wallets';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { Engine } from '~/core/Engine';
import { EngineService } from '~/core/EngineService';
import { importNewSecretRecoveryPhrase } from '~/core/Wallets';
import { RouteNames } from '~/navigation/routes';
import { clipboard } from '~/platform/clipboard';
import { simulatedPhone } from '~/platform/simulated-phone';
import { renderScreen } from '~/test/renderScreen';
import { type StartedWallet, startSignedInWallet } from '~/test/startWallet';
import { watchForSecrets } from '~/test/watchForSecrets';
import { analytics } from '~/util/analytics';
import { mnemonicPhraseToBytes } from '~/util/mnemonic';
import { RevealPrivateCredential } from './RevealPrivateCredential';
import { RevealSeedViewSelectorsIDs as IDs } from './testIds';

const { password, recoveryPhrase } = testWallets.funded;
let wallet: StartedWallet;

beforeEach(async () => {
  wallet = await startSignedInWallet();
});
afterEach(async () => {
  vi.restoreAllMocks();
  await wallet.stop();
});

async function open(keyringId?: string) {
  const name = RouteNames.SETTINGS.REVEAL_PRIVATE_CREDENTIAL;
  const screen = await renderScreen(RevealPrivateCredential, { name, params: { keyringId }, store: wallet.store });
  const press = async (...labels: string[]) => {
    for (const label of labels) await screen.getByRole('button', { name: label }).click();
  };
  return {
    screen,
    press,
    passQuiz: () => press('Get started', "Can't help you", 'Continue', "It's a scam", 'Continue'),
    async enter(typed: string) {
      await screen.getByTestId(IDs.PASSWORD_INPUT_BOX_ID).fill(typed);
      await press('Confirm');
    },
    readWords: () =>
      screen
        .getByTestId(new RegExp(`^${IDs.WORD}-`))
        .elements()
        .map(({ textContent }) => textContent)
        .join(' '),
  };
}

it('repeats a question until the answer is right, and tracks each stage', async () => {
  const trackEvent = vi.spyOn(analytics, 'trackEvent');
  const { screen, press } = await open();
  await press('Get started', 'Can get it back for you', 'Try again', "Can't help you", 'Continue');
  await press('You should give it to them', 'Try again', "It's a scam");
  await expect.element(screen.getByTestId(IDs.PASSWORD_INPUT_BOX_ID)).not.toBeInTheDocument();
  await press('Continue');
  await expect.element(screen.getByTestId(IDs.PASSWORD_INPUT_BOX_ID)).toBeVisible();

  const names = trackEvent.mock.calls.map(([{ name }]) => name).filter((name) => name.startsWith('SRP Reveal '));
  expect(names.map((name) => name.slice('SRP Reveal '.length))).toEqual([
    'Quiz Prompt Seen',
    'Start CTA Selected',
    ...['First', 'Second'].flatMap((number) =>
      ['Seen', 'Wrong Answer', 'Seen', 'Right Answer'].map((stage) => `${number} Question ${stage}`),
    ),
  ]);
});

it('shows the phrase only for the right password, copies it once, and forgets it when the screen closes or the app locks', async () => {
  const leaks = watchForSecrets();
  const write = vi.spyOn(clipboard, 'writeSecret').mockResolvedValue();
  const { screen, press, passQuiz, enter, readWords } = await open();
  await passQuiz();
  await enter('not the password');
  await expect.element(screen.getByTestId(IDs.PASSWORD_WARNING_ID)).toHaveTextContent("isn't right");

  await enter(password);
  await expect.element(screen.getByTestId(IDs.REVEAL_CREDENTIAL_BUTTON_ID)).toBeVisible();
  expect(readWords()).toBe('');
  await press('Tap to show');
  await expect.poll(readWords).toBe(recoveryPhrase);
  expect(wallet.store.getState().privacy.revealSRPTimestamps).toHaveLength(1);

  await screen.getByTestId(IDs.REVEAL_CREDENTIAL_COPY_TO_CLIPBOARD_BUTTON).dblClick();
  expect(write.mock.calls).toEqual([[recoveryPhrase]]);
  expect(await leaks.find({ recoveryPhrase, password })).toEqual([]);

  simulatedPhone.set({ appPhase: 'background' });
  await expect.poll(readWords).toBe('');
  simulatedPhone.set({ appPhase: 'active' });
  await enter(password);
  await press('Tap to show');
  await expect.poll(readWords).toBe(recoveryPhrase);

  await Engine.context.KeyringController.setLocked();
  await expect.poll(readWords).toBe('');
  await expect.element(screen.getByTestId(IDs.PASSWORD_INPUT_BOX_ID)).toHaveValue('');
});

it('shows the phrase of the requested keyring', async () => {
  const other = testWallets.new.recoveryPhrase;
  const { entropySource } = await Engine.context.MultichainAccountService.createMultichainAccountWallet({
    type: 'import',
    mnemonic: mnemonicPhraseToBytes(other),
  });
  const { press, passQuiz, enter, readWords } = await open(entropySource);
  await passQuiz();
  await enter(password);
  await press('Tap to show');
  await expect.poll(readWords).toBe(other);
});

it('asks which phrase to show when there are several, and names its wallet', async () => {
  await importNewSecretRecoveryPhrase(testWallets.new.recoveryPhrase);
  EngineService.flushState();
  const { screen, press, passQuiz, enter, readWords } = await open();
  await press('Wallet 2');
  await passQuiz();
  await enter(password);
  await screen.getByTestId(IDs.REVEAL_CREDENTIAL_BUTTON_ID).click();
  await expect.poll(readWords).toBe(testWallets.new.recoveryPhrase);
  await expect.element(screen.getByRole('heading', { name: 'Wallet 2' })).toBeVisible();
});
