/*
 * Runs the passkey controller through whole registrations and unlocks, with a simulated
 * authenticator that signs with real keys and a stub in place of the keyring. `beforeEach` builds
 * a fresh controller, and the keyring stubs read the shared `vaultKey` variable at each call, so a
 * test can change the vault's key by assigning to it. A typical case enrols, asks the controller
 * for options, lets the authenticator answer them and passes the answer back. An accepted answer
 * needs options of its own, since a challenge is used up by the first response that carries it.
 */
import { createHash, createHmac, generateKeyPairSync, randomBytes, sign, webcrypto } from 'node:crypto';
import { Messenger } from '@nembra/controller-host';
import type { KeyringControllerActions } from '@nembra/keyring-controller';
import { TestRootMessenger } from '@nembra/test-kit';
import { verifyAuthenticationResponse, verifyRegistrationResponse } from '@simplewebauthn/server';
import { encode } from 'cborg';
import { beforeEach, expect, it, vi } from 'vitest';
import {
  PasskeyControllerErrorCode as Code,
  PasskeyController,
  type PasskeyControllerActions,
  type PasskeyControllerMessenger,
  type PasskeyCrypto,
} from './index';
import type { AuthenticationOptions, AuthenticationResponse, RegistrationOptions, RegistrationResponse } from './types';

const sha256 = (data: string | Uint8Array) => createHash('sha256').update(data).digest();
const text = (data: Uint8Array) => Buffer.from(data).toString('base64url');

/**
 * Each entry makes a new key pair and lists its public half as COSE pairs of label and value: 1 is
 * the key type, 3 the algorithm, and the negative labels hold the parameters of that key type. The
 * private key stays with the simulated authenticator, which signs with it.
 */
const KEYS = {
  EdDSA: () => {
    const { publicKey, privateKey } = generateKeyPairSync('ed25519');
    const { x = '' } = publicKey.export({ format: 'jwk' });
    return {
      privateKey,
      cose: [
        [1, 1],
        [3, -8],
        [-1, 6],
        [-2, Buffer.from(x, 'base64url')],
      ],
    };
  },
  ES256: () => {
    const { publicKey, privateKey } = generateKeyPairSync('ec', { namedCurve: 'P-256' });
    const { x = '', y = '' } = publicKey.export({ format: 'jwk' });
    const point = [
      [-2, Buffer.from(x, 'base64url')],
      [-3, Buffer.from(y, 'base64url')],
    ];
    return { privateKey, cose: [[1, 2], [3, -7], [-1, 1], ...point] };
  },
  RS256: () => {
    const { publicKey, privateKey } = generateKeyPairSync('rsa', { modulusLength: 2048 });
    const { n = '', e = '' } = publicKey.export({ format: 'jwk' });
    // RSA gives the negative labels another meaning: -1 is the modulus and -2 the exponent, where
    // the two curve types have the curve at -1 and the x coordinate at -2.
    const numbers = [
      [-1, Buffer.from(n, 'base64url')],
      [-2, Buffer.from(e, 'base64url')],
    ];
    return { privateKey, cose: [[1, 3], [3, -257], ...numbers] };
  },
};

/**
 * Overrides for a single response. A field that is left out keeps its correct value, so a refusal
 * test can spoil exactly one thing.
 */
type Wrong = { origin?: string; rpId?: string; flags?: number; id?: string; type?: string };

/** Simulates an authenticator with Node's own cryptography. `wrong` changes its next responses. */
function playAuthenticator({ algorithm, hasPrf }: { algorithm: keyof typeof KEYS; hasPrf: boolean }) {
  const { privateKey, cose } = KEYS[algorithm]();
  // Both stay the same for the life of the authenticator. With a constant `prfKey`, the same salt
  // gives the same output each time; otherwise the key from enrolment could not be derived again
  // to unlock.
  const [id, prfKey] = [randomBytes(16), randomBytes(32)];
  let userHandle = '';
  let counter = 0;

  const client = (type: string, challenge: string, { origin = 'https://vornel.example', type: other }: Wrong) =>
    Buffer.from(JSON.stringify({ type: other ?? type, challenge, origin, crossOrigin: false }));
  // Builds the 37 bytes that open the authenticator data: a 32-byte hash of the RP id, one byte of
  // flags and the counter as four big-endian bytes.
  const head = (rpId: string, flags: number, wrong: Wrong) => {
    const count = Buffer.alloc(4);
    count.writeUInt32BE(counter);
    return Buffer.concat([sha256(wrong.rpId ?? rpId), Buffer.of(wrong.flags ?? flags), count]);
  };

  return {
    setCounter(next: number) {
      counter = next;
    },
    create({ rp, user, challenge }: RegistrationOptions, wrong: Wrong = {}): RegistrationResponse {
      // Later answers return the handle that was given at registration, so it is the same value at
      // each unlock.
      userHandle = user.id;
      const key = encode(new Map(cose as [number, unknown][]));
      // The attested credential data: a 16-byte AAGUID, the length of the id in two bytes, the id
      // itself and the COSE key. The 0 is the high byte of the length, which is right as long as
      // the id is shorter than 256 bytes; here it has 16.
      const credential = Buffer.concat([Buffer.alloc(16), Buffer.of(0, id.length), id, key]);
      // 0x45 is 0x40 for attached credential data, 0x04 for a verified user and 0x01 for a present
      // user.
      const authData = Buffer.concat([head(rp.id, 0x45, wrong), credential]);
      return {
        id: text(id),
        response: {
          clientDataJSON: text(client('webauthn.create', challenge, wrong)),
          attestationObject: text(encode({ fmt: 'none', attStmt: {}, authData: new Uint8Array(authData) })),
          transports: ['internal'],
        },
        clientExtensionResults: {},
      };
    },
    get({ rpId, challenge, extensions }: AuthenticationOptions, wrong: Wrong = {}): AuthenticationResponse {
      // Counts before the data is built, so the first answer after creation carries 1, and the
      // next one after `setCounter(0)` carries 1 again.
      counter += 1;
      const clientData = client('webauthn.get', challenge, wrong);
      const data = head(rpId, 0x05, wrong);
      // The signature covers the authenticator data followed by the hash of the client data.
      // Values from `wrong` are already in both, so a spoiled response still has a matching
      // signature and has to be refused for its content.
      const signed = Buffer.concat([data, sha256(clientData)]);
      const salt = extensions.prf?.eval.first;
      // Without PRF support the salt is ignored and the extension results stay empty, which makes
      // the controller fall back to the user handle at enrolment.
      const first = hasPrf && salt ? text(createHmac('sha256', prfKey).update(salt).digest()) : undefined;
      // Ed25519 takes no separate digest, hence the `null` when signing; the other two algorithms
      // hash with SHA-256.
      return {
        id: wrong.id ?? text(id),
        response: {
          clientDataJSON: text(clientData),
          authenticatorData: text(data),
          signature: text(sign(algorithm === 'EdDSA' ? null : 'sha256', signed, privateKey)),
          userHandle,
        },
        clientExtensionResults: first ? { prf: { results: { first } } } : {},
      };
    },
  };
}

const [ORIGIN, RP_ID] = ['https://vornel.example', 'vornel.example'];

const importKey = (key: Uint8Array) =>
  webcrypto.subtle.importKey('raw', new Uint8Array(key), 'AES-GCM', false, ['encrypt', 'decrypt']);
/**
 * AES-GCM is authenticated, so decrypting with a wrong key rejects instead of returning useless
 * bytes.
 */
const crypto: PasskeyCrypto = {
  randomBytes: (length) => webcrypto.getRandomValues(new Uint8Array(length)),
  encryptAesGcm: async ({ key, iv, data }) =>
    new Uint8Array(
      await webcrypto.subtle.encrypt(
        { name: 'AES-GCM', iv: new Uint8Array(iv) },
        await importKey(key),
        new Uint8Array(data),
      ),
    ),
  decryptAesGcm: async ({ key, iv, data }) =>
    new Uint8Array(
      await webcrypto.subtle.decrypt(
        { name: 'AES-GCM', iv: new Uint8Array(iv) },
        await importKey(key),
        new Uint8Array(data),
      ),
    ),
};

const submitEncryptionKey = vi.fn(async (_: string) => {});
let vaultKey: string;
let passkeys: PasskeyController;

beforeEach(() => {
  vaultKey = 'the key of the vault';
  // The mock is shared by all tests here, so calls and an implementation left by an earlier one
  // have to go.
  submitEncryptionKey.mockReset();
  const root = new TestRootMessenger<PasskeyControllerActions | KeyringControllerActions, never>();
  root.answer({
    'KeyringController:verifyPassword': async (password) => {
      if (password !== 'right') throw new Error('Wrong password');
    },
    'KeyringController:exportEncryptionKey': async () => vaultKey,
    'KeyringController:submitEncryptionKey': submitEncryptionKey,
    'KeyringController:changePassword': async (password) => {
      // Each password leads to a key of its own: after a change to 'next', the vault's key is 'the
      // key behind next'.
      vaultKey = `the key behind ${password}`;
    },
    'KeyringController:exportAccount': async (credentials, address) =>
      `${'encryptionKey' in credentials && credentials.encryptionKey === vaultKey} ${address}`,
  });
  const messenger = new Messenger({ namespace: 'PasskeyController', parent: root }) as PasskeyControllerMessenger;
  root.delegate({
    messenger,
    actions: [
      'KeyringController:verifyPassword',
      'KeyringController:exportEncryptionKey',
      'KeyringController:submitEncryptionKey',
      'KeyringController:changePassword',
      'KeyringController:exportAccount',
    ],
  });
  passkeys = new PasskeyController({
    messenger,
    crypto,
    rpId: RP_ID,
    expectedRPID: RP_ID,
    rpName: 'Vornel',
    expectedOrigin: ORIGIN,
    // Once onboarding is completed, enrolment demands the password.
    getIsOnboardingCompleted: () => true,
  });
});

type Authenticator = ReturnType<typeof playAuthenticator>;

/**
 * Follows the order that the controller needs: the second set of options can be made only from the
 * registration response, and enrolment takes both responses together. Only `undefined` selects the
 * default password, so an empty string reaches the controller as it is.
 */
async function enroll(authenticator: Authenticator, password: string | undefined = 'right'): Promise<void> {
  const registrationResponse = authenticator.create(passkeys.generateRegistrationOptions());
  const options = passkeys.generatePostRegistrationAuthenticationOptions({ registrationResponse });
  await passkeys.enrollPasskey({ registrationResponse, authenticationResponse: authenticator.get(options), password });
}

it.each([
  { algorithm: 'EdDSA', hasPrf: true },
  { algorithm: 'ES256', hasPrf: false },
  { algorithm: 'RS256', hasPrf: true },
] as const)('unlocks the vault with $algorithm (PRF: $hasPrf), also after a change of the password', async (kind) => {
  const authenticator = playAuthenticator(kind);
  await enroll(authenticator);
  expect(passkeys.state.passkeyRecord?.keyDerivation.method).toBe(kind.hasPrf ? 'prf' : 'userHandle');
  expect(JSON.stringify(passkeys.state)).not.toContain(vaultKey);
  const use = () => authenticator.get(passkeys.generateAuthenticationOptions());
  await passkeys.unlockWithPasskey(use());
  await passkeys.changePasswordWithPasskeyVerification({ authenticationResponse: use(), newPassword: 'next' });
  await passkeys.unlockWithPasskey(use());
  // The change of the password sealed the new key for the same passkey, so the second unlock
  // submits the new key without another enrolment.
  expect(submitEncryptionKey.mock.calls).toEqual([['the key of the vault'], ['the key behind next']]);
  // The keyring stub writes `true` before an address only if it was given the vault's current key.
  expect(await passkeys.exportAccountsWithPasskey(use(), ['0x1', '0x2'])).toEqual(['true 0x1', 'true 0x2']);
  authenticator.setCounter(0);
  await passkeys.unlockWithPasskey(use());
  // Enrolment, unlock, change, unlock and export brought the counter to 5. The last answer carried
  // 1, which is accepted but does not lower the stored value.
  expect(passkeys.state.passkeyRecord?.credential.counter).toBe(5);
});

it('accepts and refuses the same signatures as another verifier', async () => {
  const authenticator = playAuthenticator({ algorithm: 'RS256', hasPrf: true });
  const options = passkeys.generateRegistrationOptions();
  const expected = { expectedOrigin: ORIGIN, expectedRPID: RP_ID };
  const created = authenticator.create(options);
  // The library also wants `rawId` and `type`, which the controller's own response type does not
  // have. It knows nothing of the controller's open challenges, so the same responses can still be
  // used for enrolment below.
  const { registrationInfo } = await verifyRegistrationResponse({
    response: { ...created, rawId: created.id, type: 'public-key' } as never,
    expectedChallenge: options.challenge,
    ...expected,
  });
  const asked = passkeys.generatePostRegistrationAuthenticationOptions({ registrationResponse: created });
  const answered = authenticator.get(asked);
  const { verified } = await verifyAuthenticationResponse({
    response: { ...answered, rawId: answered.id, type: 'public-key' } as never,
    expectedChallenge: asked.challenge,
    credential: registrationInfo!.credential,
    ...expected,
  });
  expect(verified).toBe(true);
  await passkeys.enrollPasskey({ registrationResponse: created, authenticationResponse: answered, password: 'right' });
  // Both sides must read the same COSE key out of the attestation, byte for byte; the controller
  // stores it as base64url.
  expect(passkeys.state.passkeyRecord?.credential.publicKey).toBe(
    Buffer.from(registrationInfo!.credential.publicKey).toString('base64url'),
  );
});

it.each([
  { what: 'from another origin', answer: { origin: 'https://thief.example' } },
  { what: 'for another party', answer: { rpId: 'thief.example' } },
  { what: 'that did not ask the owner', answer: { flags: 0x01 } },
  { what: 'of another credential', answer: { id: 'AAAA' } },
  { what: 'of another kind', answer: { type: 'webauthn.create' } },
])('refuses a response $what, and the correct one still works', async ({ answer }) => {
  const authenticator = playAuthenticator({ algorithm: 'ES256', hasPrf: true });
  await enroll(authenticator);
  const forged = authenticator.get(passkeys.generateAuthenticationOptions(), answer);
  await expect(passkeys.unlockWithPasskey(forged)).rejects.toMatchObject({
    code: Code.AuthenticationVerificationFailed,
  });
  // The refusal has to come before the keyring is given any key.
  expect(submitEncryptionKey).not.toHaveBeenCalled();
  await passkeys.unlockWithPasskey(authenticator.get(passkeys.generateAuthenticationOptions()));
});

it('accepts each response once, in time, and only from the registered passkey', async () => {
  const authenticator = playAuthenticator({ algorithm: 'EdDSA', hasPrf: true });
  await enroll(authenticator);
  const refused = { code: Code.AuthenticationVerificationFailed };
  const answer = authenticator.get(passkeys.generateAuthenticationOptions());
  await passkeys.unlockWithPasskey(answer);
  // The signature is as good as before, but the first use has removed the challenge.
  await expect(passkeys.unlockWithPasskey(answer)).rejects.toMatchObject(refused);

  const slow = authenticator.get(passkeys.generateAuthenticationOptions());
  const late = authenticator.get(passkeys.generateAuthenticationOptions());
  // Both answers were requested at about the same moment T. At T + 9 minutes the first is still
  // within the ten minutes that a challenge lives.
  const now = vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 9 * 60_000);
  await passkeys.unlockWithPasskey(slow);
  // `Date.now()` already returns T + 9 minutes here, so one more minute makes the second challenge
  // at least ten minutes old.
  now.mockReturnValue(Date.now() + 60_000);
  await expect(passkeys.unlockWithPasskey(late)).rejects.toMatchObject(refused);
  now.mockRestore();

  const asked: AuthenticationOptions = passkeys.generateAuthenticationOptions();
  const stranger = playAuthenticator({ algorithm: 'EdDSA', hasPrf: true });
  const id = passkeys.state.passkeyRecord?.credential.id;
  // The stranger answers an open challenge under the registered id, so what gives it away is the
  // signature by another key.
  await expect(passkeys.unlockWithPasskey(stranger.get(asked, { id }))).rejects.toMatchObject(refused);
});

it('is registered and removed only with the correct password', async () => {
  const authenticator = playAuthenticator({ algorithm: 'EdDSA', hasPrf: false });
  await expect(enroll(authenticator, '')).rejects.toMatchObject({ code: Code.EnrollmentPasswordRequired });
  // The password is checked before anything is stored, so a failed attempt leaves no record and
  // enrolment can start afresh.
  await expect(enroll(authenticator, 'wrong')).rejects.toThrow('Wrong password');
  expect(passkeys.isPasskeyEnrolled()).toBe(false);
  await enroll(authenticator);
  await expect(passkeys.removePasskeyWithPasswordVerification('wrong')).rejects.toThrow('Wrong password');
  await passkeys.removePasskeyWithPasswordVerification('right');
  expect(() => passkeys.generateAuthenticationOptions()).toThrow(expect.objectContaining({ code: Code.NotEnrolled }));
});

it('opens the old vault when the app ended during a change of the password, and continues with it', async () => {
  const authenticator = playAuthenticator({ algorithm: 'ES256', hasPrf: true });
  await enroll(authenticator);
  const kept = vaultKey;
  const use = () => authenticator.get(passkeys.generateAuthenticationOptions());
  await passkeys.changePasswordWithPasskeyVerification({ authenticationResponse: use(), newPassword: 'next' });
  // Puts the old key back, as if the app had ended before the vault with the changed password was
  // written. The passkey record already holds the new key by then.
  vaultKey = kept;
  // The code 'wrong-password' is what makes the controller try the replaced key; another error
  // would be passed on at once.
  submitEncryptionKey.mockImplementation(async (key) => {
    if (key !== vaultKey) throw Object.assign(new Error('Decrypt failed'), { code: 'wrong-password' });
  });
  await passkeys.unlockWithPasskey(use());
  // Works only because the unlock above made the old key the current one again. Otherwise the
  // renewal would find a key that differs from the keyring's.
  await passkeys.changePasswordWithPasskeyVerification({ authenticationResponse: use(), newPassword: 'another' });

  // From here on there is no old key to fall back to, so bringing the old vault back must end in
  // the keyring's error.
  passkeys.forgetReplacedVaultKey();
  await passkeys.unlockWithPasskey(use());
  vaultKey = kept;
  await expect(passkeys.unlockWithPasskey(use())).rejects.toThrow('Decrypt failed');
});
