/*
 * Runs the private key screen against a started wallet, with the passkey prompt and the
 * controller's answers replaced by mocks. The simulated phone supplies the changes of app phase
 * that the screen reacts to.
 */
import type { AuthenticationOptions, AuthenticationResponse } from '@nembra/passkey-controller';
import { expect, it, onTestFinished, vi } from 'vitest';
import { page } from 'vitest/browser';
import { Engine } from '~/core/Engine';
import { EngineService } from '~/core/EngineService';
import { RouteNames } from '~/navigation/routes';
import { passkeys } from '~/platform/passkeys';
import { simulatedPhone } from '~/platform/simulated-phone';
import { press } from '~/test/gestures';
import { renderScreen } from '~/test/renderScreen';
import { startSignedInWallet } from '~/test/startWallet';
import { PrivateKeyListIds as ids } from '../testIds';
import { PrivateKeyList } from './PrivateKeyList';

// The same move to the background happens twice with opposite results: during the passkey request
// the screen must survive it, and afterwards it must drop the keys.
it('shows the keys after a passkey check, which covers the app, and forgets them when the app is left', async () => {
  const { store, stop } = await startSignedInWallet();
  onTestFinished(async () => {
    vi.restoreAllMocks();
    simulatedPhone.restoreDefaults();
    await stop();
  });
  const { AccountTreeController, PasskeyController } = Engine.context;
  // `Object()` returns the same controller but typed as `any`, which lets the test call `update`.
  // The record must be there before the screen renders.
  Object(PasskeyController).update(() => ({ passkeyRecord: {} }));
  EngineService.flushState();
  vi.spyOn(PasskeyController, 'generateAuthenticationOptions').mockReturnValue({} as AuthenticationOptions);
  vi.spyOn(PasskeyController, 'exportAccountsWithPasskey').mockResolvedValue(['0x01']);
  // Imitates a system prompt that covers the app: the phase goes to background and back before the
  // answer resolves.
  vi.spyOn(passkeys, 'get').mockImplementation(async () => {
    simulatedPhone.set({ appPhase: 'background' });
    simulatedPhone.set({ appPhase: 'active' });
    return {} as AuthenticationResponse;
  });

  const name = RouteNames.MULTICHAIN_ACCOUNTS.PRIVATE_KEY_LIST;
  const params = { groupId: AccountTreeController.getSelectedAccountGroup() };
  await renderScreen(PrivateKeyList, { name, params, store });
  await press('use-passkey-button');
  await expect.element(page.getByTestId(ids.LIST)).toBeVisible();
  simulatedPhone.set({ appPhase: 'background' });
  await expect.element(page.getByTestId(ids.LIST)).not.toBeInTheDocument();
});
