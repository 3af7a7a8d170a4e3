import { webcrypto } from 'node:crypto';
import { Messenger } from '@nembra/controller-host';
import type { KeyringControllerActions } from '@nembra/keyring-controller';
import { TestRootMessenger } from '@nembra/test-kit';
import { verifyAuthenticationResponse, verifyRegistrationResponse } from '@simplewebauthn/server';
import { beforeEach, expect, it, vi } from 'vitest';
import {
  type AuthenticationOptions,
  PasskeyControllerErrorCode as Code,
  PasskeyController,
  type PasskeyControllerActions,
  type PasskeyControllerMessenger,
  type PasskeyCrypto,
} from './index';
import { playAuthenticator } from './playAuthenticator';

const [ORIGIN, RP_ID] = ['https://vornel.example', 'vornel.example'];

const importKey = (key: Uint8Array) =>
  webcrypto.subtle.importKey('raw', new Uint8Array(key), 'AES-GCM', false, ['encrypt', 'decrypt']);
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
  submitEncryptionKey.mockClear();
  const root = new TestRootMessenger<PasskeyControllerActions | KeyringControllerActions, never>();
  root.answer({
    'KeyringController:verifyPassword': async (password) => {
      if (password !== 'right') throw new Error('Wrong password');
    },
    'KeyringController:exportEncryptionKey': async () => vaultKey,
    'KeyringController:submitEncryptionKey': submitEncryptionKey,
    'KeyringController:changePassword': async (password) => {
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
    getIsOnboardingCompleted: () => true,
  });
});

type Authenticator = ReturnType<typeof playAuthenticator>;

async function enroll(authenticator: Authenticator, password: string | undefined = 'right'): Promise<void> {
  const registrationResponse = authenticator.create(passkeys.generateRegistrationOptions());
  const options = passkeys.generatePostRegistrationAuthenticationOptions({ registrationResponse });
  await passkeys.enrollPasskey({ registrationResponse, authenticationResponse: authenticator.get(options), password });
}

it.each([
  { algorithm: 'EdDSA', hasPrf: true },
  { algorithm: 'ES256', hasPrf: false },
  { algorithm: 'RS256', hasPrf: true },
] as const)('opens the vault with $algorithm (PRF: $hasPrf), also under the next password', async (kind) => {
  const authenticator = playAuthenticator(kind);
  await enroll(authenticator);
  expect(passkeys.state.passkeyRecord?.keyDerivation.method).toBe(kind.hasPrf ? 'prf' : 'userHandle');
  expect(JSON.stringify(passkeys.state)).not.toContain(vaultKey);
  const use = () => authenticator.get(passkeys.generateAuthenticationOptions());
  await passkeys.unlockWithPasskey(use());
  await passkeys.changePasswordWithPasskeyVerification({ authenticationResponse: use(), newPassword: 'next' });
  await passkeys.unlockWithPasskey(use());
  expect(submitEncryptionKey.mock.calls).toEqual([['the key of the vault'], ['the key behind next']]);
  expect(await passkeys.exportAccountsWithPasskey(use(), ['0x1', '0x2'])).toEqual(['true 0x1', 'true 0x2']);
  authenticator.setCounter(0);
  await passkeys.unlockWithPasskey(use());
  expect(passkeys.state.passkeyRecord?.credential.counter).toBe(5);
});

it('takes and refuses what another verifier does', async () => {
  const authenticator = playAuthenticator({ algorithm: 'RS256', hasPrf: true });
  const options = passkeys.generateRegistrationOptions();
  const expected = { expectedOrigin: ORIGIN, expectedRPID: RP_ID };
  const created = authenticator.create(options);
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
])('refuses an answer $what, and the right one still works', async ({ answer }) => {
  const authenticator = playAuthenticator({ algorithm: 'ES256', hasPrf: true });
  await enroll(authenticator);
  const forged = authenticator.get(passkeys.generateAuthenticationOptions(), answer);
  await expect(passkeys.unlockWithPasskey(forged)).rejects.toMatchObject({
    code: Code.AuthenticationVerificationFailed,
  });
  expect(submitEncryptionKey).not.toHaveBeenCalled();
  await passkeys.unlockWithPasskey(authenticator.get(passkeys.generateAuthenticationOptions()));
});

it('takes each answer once, in time, and from the enrolled passkey alone', async () => {
  const authenticator = playAuthenticator({ algorithm: 'EdDSA', hasPrf: true });
  await enroll(authenticator);
  const refused = { code: Code.AuthenticationVerificationFailed };
  const answer = authenticator.get(passkeys.generateAuthenticationOptions());
  await passkeys.unlockWithPasskey(answer);
  await expect(passkeys.unlockWithPasskey(answer)).rejects.toMatchObject(refused);

  const late = authenticator.get(passkeys.generateAuthenticationOptions());
  const now = vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 10 * 60_000);
  await expect(passkeys.unlockWithPasskey(late)).rejects.toMatchObject(refused);
  now.mockRestore();

  const asked: AuthenticationOptions = passkeys.generateAuthenticationOptions();
  const stranger = playAuthenticator({ algorithm: 'EdDSA', hasPrf: true });
  const id = passkeys.state.passkeyRecord?.credential.id;
  await expect(passkeys.unlockWithPasskey(stranger.get(asked, { id }))).rejects.toMatchObject(refused);
});

it('is enrolled and removed with the right password only', async () => {
  const authenticator = playAuthenticator({ algorithm: 'EdDSA', hasPrf: false });
  await expect(enroll(authenticator, '')).rejects.toMatchObject({ code: Code.EnrollmentPasswordRequired });
  await expect(enroll(authenticator, 'wrong')).rejects.toThrow('Wrong password');
  expect(passkeys.isPasskeyEnrolled()).toBe(false);
  await enroll(authenticator);
  await expect(passkeys.removePasskeyWithPasswordVerification('wrong')).rejects.toThrow('Wrong password');
  await passkeys.removePasskeyWithPasswordVerification('right');
  expect(() => passkeys.generateAuthenticationOptions()).toThrow(expect.objectContaining({ code: Code.NotEnrolled }));
});
