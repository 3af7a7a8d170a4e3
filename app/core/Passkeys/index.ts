import type { AuthenticationResponse } from '@nembra/passkey-controller';
import { EngineHolder } from '~/core/Engine/holder';
import { passkeySettings } from '~/platform/build-settings';
import { passkeys } from '~/platform/passkeys';
import { whilePhoneAsks } from '~/platform/phone-question';
import { flushPersistence, replaceStoredState } from '~/store/persistence';

/** Whether this phone and this build support passkeys. */
export const arePasskeysSupported = (): boolean =>
  Boolean(passkeySettings.domain) && passkeySettings.origins.length > 0 && passkeys.isSupported();

/** Creates a passkey that unlocks the wallet from now on. Resolves with false if the phone's owner refused. */
export async function enrollPasskey(password: string): Promise<boolean> {
  const { KeyringController, PasskeyController } = EngineHolder.context;
  // The password is checked first, or a wrong one would leave a useless passkey on the phone.
  await KeyringController.verifyPassword(password);
  const registrationOptions = PasskeyController.generateRegistrationOptions();
  const registrationResponse = await whilePhoneAsks(() => passkeys.create(registrationOptions));
  if (!registrationResponse) return false;
  // Many authenticators return the key's secret only with this second request.
  const options = PasskeyController.generatePostRegistrationAuthenticationOptions({ registrationResponse });
  const authenticationResponse = await whilePhoneAsks(() => passkeys.get(options));
  if (!authenticationResponse) return false;
  await PasskeyController.enrollPasskey({ registrationResponse, authenticationResponse, password });
  await flushPersistence('PasskeyController').catch((error) => {
    PasskeyController.clearState();
    throw error;
  });
  return true;
}

/** Resolves once the passkey no longer unlocks the wallet, also after the next start. */
export async function removePasskey(password: string): Promise<void> {
  await EngineHolder.context.PasskeyController.removePasskeyWithPasswordVerification(password);
  await replaceStoredState('PasskeyController');
}

/** Asks the phone's owner for the wallet's passkey. Undefined if they refused. The answer can be used once. */
export async function askForPasskey(): Promise<AuthenticationResponse | undefined> {
  const options = EngineHolder.context.PasskeyController.generateAuthenticationOptions();
  return whilePhoneAsks(() => passkeys.get(options));
}
