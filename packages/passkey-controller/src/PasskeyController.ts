/*
 * Keeps the vault's encryption key sealed for one enrolled passkey, and hands it to the keyring
 * once a response of that passkey has been verified. Options for the authenticator are generated
 * first, which opens a challenge; the response must bring that challenge back, and it counts once.
 * The key that opens the seal is derived again from each response and is not put in the state.
 * Operations that use a response or a password run one after another under a lock. After a change
 * of the password the record can hold two sealed keys, so that it still opens the old vault if the
 * new one never reached the disk.
 */
import { BaseController, createProjectLogger, Mutex } from '@nembra/controller-host';
import type { MnemonicBytes } from '@nembra/keyring-controller';
import { base64urlnopad } from '@scure/base';
import { Ceremonies, WEBAUTHN_TIMEOUT_MS } from './Ceremonies';
import { PasskeyControllerError } from './errors';
import { decryptWithKey, deriveKeyFromAuthenticationResponse, encryptWithKey } from './keys';
import { type RelyingParty, readAssertion, readClientData, readRegistration } from './readAnswers';
import type {
  AuthenticationOptions,
  AuthenticationResponse,
  PasskeyControllerMessenger,
  PasskeyControllerMethods,
  PasskeyControllerState,
  PasskeyCrypto,
  PasskeyRecord,
  RegistrationOptions,
  RegistrationResponse,
} from './types';

const log = createProjectLogger('PasskeyController');

/**
 * The record has to survive a restart, but it contains the sealed vault key, so it is kept out of
 * logs and debug snapshots.
 */
const metadata = {
  passkeyRecord: { persist: true, includeInStateLogs: false, includeInDebugSnapshot: false, usedInUi: true },
};

const HINTS = ['client-device', 'hybrid'];
// EdDSA, ES256 and RS256, in the order of preference.
const ALGORITHMS = [-8, -7, -257];

/**
 * The methods that other parts can call through the messenger. `satisfies` rejects a name that the
 * interface lacks, but does not notice one that was left out of the list.
 */
const METHODS = [
  'isPasskeyEnrolled',
  'generateRegistrationOptions',
  'generatePostRegistrationAuthenticationOptions',
  'enrollPasskey',
  'generateAuthenticationOptions',
  'unlockWithPasskey',
  'exportSeedPhraseWithPasskey',
  'exportAccountsWithPasskey',
  'changePasswordWithPasskeyVerification',
  'removePasskeyWithPasskeyVerification',
  'removePasskeyWithPasswordVerification',
  'clearState',
] as const satisfies (keyof PasskeyControllerMethods)[];

export const getDefaultPasskeyControllerState = (): PasskeyControllerState => ({ passkeyRecord: null });

export const passkeyControllerSelectors = {
  selectIsPasskeyEnrolled: (state: PasskeyControllerState | undefined): boolean => Boolean(state?.passkeyRecord),
};

export type PasskeyControllerOptions = {
  messenger: PasskeyControllerMessenger;
  state?: Partial<PasskeyControllerState>;
  crypto: PasskeyCrypto;
  rpId: string;
  /** The RP ids that a response may contain. */
  expectedRPID: string | string[];
  rpName: string;
  expectedOrigin: string | string[];
  userName?: string;
  userDisplayName?: string;
  /**
   * A function instead of a value, because it is asked again at each enrolment and the answer
   * changes once onboarding ends.
   */
  getIsOnboardingCompleted(): boolean;
};

/**
 * What has to be remembered between the registration options and the enrolment. It is held in
 * memory only, so a restart in between means starting the registration again.
 */
type Registration = { userHandle: string; prfSalt?: string; challenge: string; createdAt: number };

/**
 * Unlocks the wallet with a passkey instead of the password. The vault's key is stored here, encrypted with a key
 * that only the passkey can derive. The password itself is not stored, and always works too.
 */
export class PasskeyController
  extends BaseController<'PasskeyController', PasskeyControllerState, PasskeyControllerMessenger>
  implements PasskeyControllerMethods
{
  readonly #options: Omit<PasskeyControllerOptions, 'messenger' | 'state'>;
  readonly #party: RelyingParty;
  /**
   * Kept apart from the authentications, so a challenge issued for one purpose is not found for
   * the other.
   */
  readonly #registrations = new Ceremonies<Registration>();
  readonly #authentications = new Ceremonies<{ challenge: string; createdAt: number }>();
  readonly #turns = new Mutex();

  constructor({ messenger, state, ...options }: PasskeyControllerOptions) {
    const initial = { ...getDefaultPasskeyControllerState(), ...state };
    super({ name: 'PasskeyController', metadata, messenger, state: initial });
    this.#options = options;
    // Either option may be a single string or a list; `flat` turns both into a list.
    this.#party = {
      expectedRPID: [options.expectedRPID].flat(),
      expectedOrigin: [options.expectedOrigin].flat(),
    };
    messenger.registerMethodActionHandlers(this, METHODS);
  }

  isPasskeyEnrolled(): boolean {
    return this.state.passkeyRecord !== null;
  }

  generateRegistrationOptions({ prfAvailable = true }: { prfAvailable?: boolean } = {}): RegistrationOptions {
    if (this.isPasskeyEnrolled()) throw PasskeyControllerError.of('AlreadyEnrolled');
    const { rpId, rpName, userName = rpName, userDisplayName = rpName } = this.#options;
    // Without a salt no PRF output is requested, and the record will use the user handle for the
    // key.
    const prfSalt = prfAvailable ? this.#draw(32) : undefined;
    // In base64url without padding, 64 random bytes become 86 characters and 32 become 43. The
    // handle must not be guessable, because the key may be derived from it.
    const [userHandle, challenge] = [this.#draw(64), this.#draw(32)];
    this.#registrations.save({ userHandle, prfSalt, challenge, createdAt: Date.now() });
    return {
      rp: { name: rpName, id: rpId },
      user: { id: userHandle, name: userName, displayName: userDisplayName },
      challenge,
      pubKeyCredParams: ALGORITHMS.map((alg) => ({ type: 'public-key', alg })),
      timeout: WEBAUTHN_TIMEOUT_MS,
      authenticatorSelection: {
        userVerification: 'required',
        authenticatorAttachment: 'platform',
        residentKey: 'preferred',
      },
      hints: HINTS,
      attestation: 'none',
      ...(prfSalt && { extensions: { prf: { eval: { first: prfSalt } } } }),
    };
  }

  generatePostRegistrationAuthenticationOptions({
    registrationResponse: { id, response },
  }: {
    registrationResponse: RegistrationResponse;
  }): AuthenticationOptions {
    // The challenge read here is not verified yet and serves only to look up the ceremony. `find`
    // leaves the ceremony open, because `enrollPasskey` still has to take it.
    const ceremony = this.#registrations.find(readClientData(response.clientDataJSON).challenge);
    if (!ceremony) {
      log('No active passkey registration ceremony for challenge');
      throw PasskeyControllerError.of('NoRegistrationCeremony');
    }
    // The new credential is named directly, since no record exists yet. The salt must be the one
    // from the registration, because enrolment stores that salt for all later unlocks.
    return this.#ask({ id, transports: response.transports ?? [] }, ceremony.prfSalt);
  }

  async enrollPasskey({
    registrationResponse,
    authenticationResponse,
    password,
  }: Parameters<PasskeyControllerMethods['enrollPasskey']>[0]): Promise<void> {
    await this.#withOperationLock(async () => {
      // Checked again under the lock: two registrations may have been started before either was
      // finished.
      if (this.isPasskeyEnrolled()) throw PasskeyControllerError.of('AlreadyEnrolled');
      // Comes before the challenges are taken, so after a wrong password the same two responses
      // can be sent again with the right one.
      await this.#assertEnrollmentAllowed(password);
      const { id, response } = registrationResponse;
      const ceremony = this.#registrations.take(readClientData(response.clientDataJSON).challenge);
      if (!ceremony) throw PasskeyControllerError.of('NoRegistrationCeremony');
      const credential = (() => {
        try {
          const { publicKey } = readRegistration(registrationResponse, this.#party);
          return { id, publicKey, transports: response.transports ?? [] };
        } catch (error) {
          throw PasskeyControllerError.of('RegistrationVerificationFailed', error);
        }
      })();
      // The assertion is checked with the public key that the registration has just delivered,
      // which shows that the passkey can really sign before anything depends on it.
      const counter = this.#verify(authenticationResponse, credential);
      // Asking for PRF is not enough, as the authenticator may not support it. Only an actual
      // output selects it; otherwise the user handle is used, and the choice is stored because
      // each unlock must derive the key in the same way.
      const hasPrf = Boolean(ceremony.prfSalt && authenticationResponse.clientExtensionResults.prf?.results?.first);
      const keyDerivation: PasskeyRecord['keyDerivation'] = hasPrf
        ? { method: 'prf', prfSalt: ceremony.prfSalt ?? '' }
        : { method: 'userHandle' };
      const record = { credential: { ...credential, counter }, keyDerivation };
      const key = deriveKeyFromAuthenticationResponse(authenticationResponse, record);
      const vaultKey = await this.messenger.call('KeyringController:exportEncryptionKey');
      const encryptedVaultKey = await encryptWithKey(vaultKey, key, this.#options.crypto);
      // The state changes only as the last step, so a failure further up leaves the wallet without
      // a passkey and not with half a record.
      this.update((state) => {
        state.passkeyRecord = { ...record, encryptedVaultKey };
      });
    });
  }

  generateAuthenticationOptions(): AuthenticationOptions {
    // Throws `NotEnrolled` if there is no passkey. With PRF the stored salt is sent again, because
    // another salt would give another key.
    const { credential, keyDerivation } = this.#requireEnrolled();
    return this.#ask(credential, keyDerivation.method === 'prf' ? keyDerivation.prfSalt : undefined);
  }

  async unlockWithPasskey(authenticationResponse: AuthenticationResponse): Promise<void> {
    await this.#withVaultKey(authenticationResponse, (vaultKey) =>
      this.messenger.call('KeyringController:submitEncryptionKey', vaultKey),
    );
  }

  exportSeedPhraseWithPasskey(response: AuthenticationResponse, keyringId?: string): Promise<MnemonicBytes> {
    return this.#withVaultKey(response, (encryptionKey) =>
      this.messenger.call('KeyringController:exportSeedPhrase', { encryptionKey }, keyringId),
    );
  }

  exportAccountsWithPasskey(response: AuthenticationResponse, addresses: string[]): Promise<string[]> {
    return this.#withVaultKey(response, async (encryptionKey) => {
      // Created inside the callback, which may run a second time with the replaced vault key;
      // results of a failed first run must not remain. The keys come back in the order of
      // `addresses`, and one failure rejects the whole export.
      const keys: string[] = [];
      for (const address of addresses) {
        keys.push(await this.messenger.call('KeyringController:exportAccount', { encryptionKey }, address));
      }
      return keys;
    });
  }

  async changePasswordWithPasskeyVerification({
    authenticationResponse,
    newPassword,
    options: { renewVaultKeyProtection = true } = {},
  }: Parameters<PasskeyControllerMethods['changePasswordWithPasskeyVerification']>[0]): Promise<void> {
    await this.#withOperationLock(async () => {
      // `#requireEnrolled` runs before `#verify`, so without a passkey the challenge is not used
      // up.
      this.#noteCounter(this.#verify(authenticationResponse, this.#requireEnrolled().credential));
      if (!renewVaultKeyProtection) {
        await this.messenger.call('KeyringController:changePassword', newPassword);
        // The sealed key belongs to the vault before the change, so without a renewal the passkey
        // has to be enrolled again.
        this.clearState();
        return;
      }
      // Must be read before the change, since the keyring returns the new key afterwards. If the
      // change itself fails, the error passes through and the passkey stays as it was.
      const oldVaultKey = await this.messenger.call('KeyringController:exportEncryptionKey');
      await this.messenger.call('KeyringController:changePassword', newPassword);
      try {
        const newVaultKey = await this.messenger.call('KeyringController:exportEncryptionKey');
        await this.#renewVaultKeyProtection({ authenticationResponse, oldVaultKey, newVaultKey });
      } catch (error) {
        // The password has already changed at this point and is not changed back. The passkey is
        // dropped because its sealed key is out of date, and a caller that sees
        // `VaultKeyRenewalFailed` has to treat the new password as the valid one.
        this.clearState();
        throw PasskeyControllerError.of('VaultKeyRenewalFailed', error);
      }
    });
  }

  async removePasskeyWithPasskeyVerification(authenticationResponse: AuthenticationResponse): Promise<void> {
    await this.#withOperationLock(async () => {
      // The counter is not stored here, as the record that holds it is removed next.
      this.#verify(authenticationResponse, this.#requireEnrolled().credential);
      this.clearState();
    });
  }

  async removePasskeyWithPasswordVerification(password: string): Promise<void> {
    await this.#withOperationLock(async () => {
      // First, so that a wallet without a passkey reports that and not a wrong password.
      this.#requireEnrolled();
      await this.messenger.call('KeyringController:verifyPassword', password);
      this.clearState();
    });
  }

  /** Call it once the vault with the changed password is on disk. */
  forgetReplacedVaultKey(): void {
    // Returns without touching the state if there is no passkey or no replaced key, so it can be
    // called after any save.
    if (!this.state.passkeyRecord?.replacedVaultKey) return;
    this.#changeRecord((record) => {
      delete record.replacedVaultKey;
    });
  }

  clearState(): void {
    // The function ignores the current state and returns a new one, which replaces it. Both sealed
    // keys are gone then, and only the password opens the vault.
    this.update(getDefaultPasskeyControllerState);
  }

  /** Passes the vault's key to `use` after the passkey has been verified. */
  #withVaultKey<Result>(response: AuthenticationResponse, use: (vaultKey: string) => Promise<Result>): Promise<Result> {
    return this.#withOperationLock(async () => {
      this.#noteCounter(this.#verify(response, this.#requireEnrolled().credential));
      // Read after the counter was noted, so that the record is the updated one.
      const record = this.#requireEnrolled();
      const key = deriveKeyFromAuthenticationResponse(response, record);
      const open = (sealed: PasskeyRecord['encryptedVaultKey']) =>
        decryptWithKey(sealed, key, this.#options.crypto).catch((error) => {
          log('Error decrypting vault key with passkey', error);
          throw PasskeyControllerError.of('VaultKeyDecryptionFailed', error);
        });
      const vaultKey = await open(record.encryptedVaultKey);
      const { replacedVaultKey } = record;
      try {
        // `use` may run twice, first with the current key and then with the replaced one, so it
        // must not leave anything behind when it fails.
        return await use(vaultKey);
      } catch (error) {
        // Only a key that does not fit leads to the second attempt; other errors go to the caller.
        // `Object(error)` allows reading `code` even if `null` or `undefined` was thrown.
        if (!replacedVaultKey || Object(error).code !== 'wrong-password') throw error;
      }
      const result = await use(await open(replacedVaultKey));
      // The old key fitted, so the vault on disk is still the one before the change. The record
      // goes back to that state, and a later change of the password then finds the key it expects.
      this.#changeRecord((current) => {
        current.encryptedVaultKey = replacedVaultKey;
        delete current.replacedVaultKey;
      });
      return result;
    });
  }

  async #renewVaultKeyProtection({
    authenticationResponse,
    oldVaultKey,
    newVaultKey,
  }: {
    authenticationResponse: AuthenticationResponse;
    oldVaultKey: string;
    newVaultKey: string;
  }): Promise<void> {
    const record = this.#requireEnrolled();
    const { crypto } = this.#options;
    const key = deriveKeyFromAuthenticationResponse(authenticationResponse, record);
    const kept = await decryptWithKey(record.encryptedVaultKey, key, crypto).catch((error) => {
      log('Error decrypting vault key during passkey vault key renewal', error);
      throw PasskeyControllerError.of('VaultKeyDecryptionFailed', error);
    });
    // Shows that the response opens the seal and that the sealed key is the one the vault had.
    // After a mismatch the caller clears the record, so no key is sealed on top of a wrong one.
    if (kept !== oldVaultKey) {
      log('Passkey renewal rejected: decrypted vault key does not match oldVaultKey');
      throw PasskeyControllerError.of('VaultKeyMismatch');
    }
    const encryptedVaultKey = await encryptWithKey(newVaultKey, key, crypto);
    this.#changeRecord((current) => {
      // The order matters: with key A sealed and B new, A moves to `replacedVaultKey` before B
      // takes its place. The other way round both fields would hold B, and the old vault could not
      // be opened.
      current.replacedVaultKey = current.encryptedVaultKey;
      current.encryptedVaultKey = encryptedVaultKey;
    });
  }

  /** Returns the authenticator's new counter. Each challenge is valid for one response. */
  #verify(response: AuthenticationResponse, credential: { id: string; publicKey: string }): number {
    try {
      const { challenge } = readClientData(response.response.clientDataJSON);
      // The challenge is taken before the response is checked, so a refused response uses it up
      // too and the next attempt needs new options. An unknown, used or expired challenge fails in
      // the same way as a bad signature; the reason is passed along with the error.
      if (!this.#authentications.take(challenge)) throw new Error('Nobody has asked for this answer, or not now');
      return readAssertion(response, credential, this.#party);
    } catch (error) {
      throw PasskeyControllerError.of('AuthenticationVerificationFailed', error);
    }
  }

  #noteCounter(counter: number): void {
    this.#changeRecord(({ credential }) => {
      // The stored counter never goes down: with 5 stored, an answer carrying 1 leaves 5. This
      // only records the value and refuses nothing.
      credential.counter = Math.max(counter, credential.counter);
    });
  }

  #changeRecord(change: (record: PasskeyRecord) => void): void {
    this.update((state) => {
      // `clearState` does not wait for the lock, so the record can disappear while an operation is
      // running. The change then fails and does not bring it back.
      if (!state.passkeyRecord) throw PasskeyControllerError.of('NotEnrolled');
      change(state.passkeyRecord);
    });
  }

  #requireEnrolled(): PasskeyRecord {
    if (!this.state.passkeyRecord) throw PasskeyControllerError.of('NotEnrolled');
    return this.state.passkeyRecord;
  }

  async #assertEnrollmentAllowed(password: string | undefined): Promise<void> {
    // During onboarding no password is asked for. Afterwards a missing or empty one is refused
    // here, and a wrong one by the keyring, whose error is not wrapped.
    if (!this.#options.getIsOnboardingCompleted()) return;
    if (!password) throw PasskeyControllerError.of('EnrollmentPasswordRequired');
    await this.messenger.call('KeyringController:verifyPassword', password);
  }

  #ask({ id, transports }: { id: string; transports: string[] }, prfSalt: string | undefined): AuthenticationOptions {
    const challenge = this.#draw(32);
    // Each call opens one more challenge and leaves earlier ones valid, so several prompts can be
    // open at once. Beyond 20 the oldest is dropped.
    this.#authentications.save({ challenge, createdAt: Date.now() });
    return {
      challenge,
      rpId: this.#options.rpId,
      allowCredentials: [{ id, type: 'public-key', transports }],
      userVerification: 'required',
      hints: HINTS,
      timeout: WEBAUTHN_TIMEOUT_MS,
      extensions: prfSalt ? { prf: { eval: { first: prfSalt } } } : {},
    };
  }

  #draw(length: number): string {
    return base64urlnopad.encode(this.#options.crypto.randomBytes(length));
  }

  #withOperationLock<Result>(operation: () => Promise<Result>): Promise<Result> {
    // An operation must not call a public method that takes the lock itself, as it could end up
    // waiting for its own end. The shared steps, such as `#verify` and `#renewVaultKeyProtection`,
    // therefore take no lock.
    return this.#turns.run(operation);
  }
}
