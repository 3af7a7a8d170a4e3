import type { AuthenticationResponse } from '@nembra/passkey-controller';
import { EngineHolder } from '~/core/Engine/holder';
import { passkeySettings } from '~/platform/build-settings';
import { passkeys } from '~/platform/passkeys';
import { whilePhoneAsks } from '~/platform/phone-question';
import { flushPersistence, replaceStoredState } from '~/store/persistence';

/** Whether this phone and this build can have passkeys. */
export const arePasskeysSupported = (): boolean =>
  Boolean(passkeySettings.domain) && passkeySettings.origins.length > 0 && passkeys.isSupported();

/** Makes a passkey that opens the wallet from now on. False when the phone's owner has said no. */
export async function enrollPasskey(password: string): Promise<boolean> {
  const { KeyringController, PasskeyController } = EngineHolder.context;
  // Before the phone is asked, or a wrong password would leave a passkey there that opens nothing.
  await KeyringController.verifyPassword(password);
  const registrationOptions = PasskeyController.generateRegistrationOptions();
  const registrationResponse = await whilePhoneAsks(() => passkeys.create(registrationOptions));
  if (!registrationResponse) return false;
  // Many authenticators give what the key is made of only now.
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

/** Resolves once the passkey opens the wallet no more, also after the next start. */
export async function removePasskey(password: string): Promise<void> {
  await EngineHolder.context.PasskeyController.removePasskeyWithPasswordVerification(password);
  await replaceStoredState('PasskeyController');
}

/** Asks the phone's owner for the wallet's passkey. Nothing when they have said no. The answer is good for one use. */
export async function askForPasskey(): Promise<AuthenticationResponse | undefined> {
  const options = EngineHolder.context.PasskeyController.generateAuthenticationOptions();
  return whilePhoneAsks(() => passkeys.get(options));
}
