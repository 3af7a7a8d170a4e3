import { createHash, generateKeyPairSync, randomBytes, sign } from 'node:crypto';
import { KeyringController } from '@nembra/keyring-controller';
import type { AuthenticationResponse, RegistrationOptions, RegistrationResponse } from '@nembra/passkey-controller';
import { encode } from 'cborg';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { AuthenticationType } from '~/constants/authentication';
import { Engine } from '~/core/Engine';
import { enrollPasskey, removePasskey } from '~/core/Passkeys';
import { fileStorage } from '~/platform/file-storage';
import { passkeys } from '~/platform/passkeys';
import { clearPhone } from '~/test/clearPhone';
import { failEachWrite } from '~/test/failWrites';
import { type PhoneSnapshot, restoreSnapshot, takeSnapshot } from '~/test/phoneSnapshot';
import { recordWrites } from '~/test/recordWrites';
import { startWallet } from '~/test/startWallet';
import { Authentication } from './index';

const ORIGIN = vi.hoisted(() => {
  process.env.EXPO_PUBLIC_PASSKEY_DOMAIN = 'vornel.example';
  process.env.EXPO_PUBLIC_PASSKEY_ORIGINS = 'https://vornel.example';
  return 'https://vornel.example';
});

vi.mock('~/core/Encryptor', async (importActual) => {
  const { encryptorFactory } = await importActual<typeof import('~/core/Encryptor')>();
  return { encryptorFactory: () => encryptorFactory(2) };
});

const OLD = 'old password';
const NEW = 'new password';
const { BIOMETRIC } = AuthenticationType;

beforeEach(async () => {
  await clearPhone();
  for (const level of ['log', 'error'] as const) vi.spyOn(console, level).mockReturnValue();
  vi.spyOn(passkeys, 'create').mockImplementation(async (options) => register(options));
  vi.spyOn(passkeys, 'get').mockImplementation(async (options) => answer(options));
});
afterEach(() => vi.restoreAllMocks());

const { publicKey, privateKey } = generateKeyPairSync('ed25519');
const passkeyId = randomBytes(16);
const toText = (data: Uint8Array) => Buffer.from(data).toString('base64url');
const hash = (data: string | Uint8Array) => createHash('sha256').update(data).digest();
const describeClient = (type: string, challenge: string) =>
  Buffer.from(JSON.stringify({ type, challenge, origin: ORIGIN }));

/** The phone's answer after its owner has agreed. */
function answer(
  { rpId, challenge } = Engine.context.PasskeyController.generateAuthenticationOptions(),
): AuthenticationResponse {
  const client = describeClient('webauthn.get', challenge);
  const data = Buffer.concat([hash(rpId), Buffer.of(0x05), Buffer.alloc(4)]);
  return {
    id: toText(passkeyId),
    response: {
      clientDataJSON: toText(client),
      authenticatorData: toText(data),
      signature: toText(sign(null, Buffer.concat([data, hash(client)]), privateKey)),
      userHandle: toText(Buffer.alloc(64, 7)),
    },
    clientExtensionResults: {},
  };
}

function register({ rp, challenge }: RegistrationOptions): RegistrationResponse {
  const point = Buffer.from(publicKey.export({ format: 'jwk' }).x ?? '', 'base64url');
  const key = encode(new Map(Object.entries({ 1: 1, 3: -8, [-1]: 6, [-2]: point }).map(([k, v]) => [Number(k), v])));
  const credential = [Buffer.alloc(16), Buffer.of(0, passkeyId.length), passkeyId, key];
  const authData = new Uint8Array(Buffer.concat([hash(rp.id), Buffer.of(0x45), Buffer.alloc(4), ...credential]));
  return {
    id: toText(passkeyId),
    response: {
      clientDataJSON: toText(describeClient('webauthn.create', challenge)),
      attestationObject: toText(encode({ fmt: 'none', attStmt: {}, authData })),
    },
    clientExtensionResults: {},
  };
}

async function createWallet(): Promise<void> {
  const { stop } = await startWallet();
  await Authentication.newWalletAndKeychain(OLD, { currentAuthType: BIOMETRIC });
  await stop();
}

async function createWalletWithPasskey(): Promise<void> {
  await createWallet();
  const { stop } = await startWallet();
  await Authentication.unlockWallet({ password: OLD });
  await enrollPasskey(OLD);
  await stop();
}

async function changePassword(): Promise<void> {
  await Authentication.unlockWithPasskey(answer());
  await Authentication.changePasswordWithPasskey({
    authenticationResponse: answer(),
    newPassword: NEW,
    authType: BIOMETRIC,
  });
}

/** Lists which of the passkey and the passwords open the wallet after the next start. */
async function listKeys(phone: PhoneSnapshot): Promise<string[]> {
  await restoreSnapshot(phone);
  const { stop } = await startWallet();
  const ways = {
    passkey: async () => Authentication.unlockWithPasskey(answer()),
    [OLD]: () => Authentication.unlockWallet({ password: OLD }),
    [NEW]: () => Authentication.unlockWallet({ password: NEW }),
  };
  const keys: string[] = [];
  for (const [name, open] of Object.entries(ways)) {
    await open().then(
      () => keys.push(name),
      () => undefined,
    );
    await Authentication.lockApp({ reset: false, navigateToLogin: false });
  }
  await stop();
  return keys;
}

it('a password that was changed with the passkey holds, and so does the passkey, whichever write fails', async () => {
  await createWalletWithPasskey();
  const runs = await failEachWrite(await takeSnapshot(), changePassword);
  for (const { failed, isDone, phone } of runs) {
    const keys = await listKeys(phone);
    // After a failure the screen says that either password may be valid.
    expect(keys, failed).toEqual(['passkey', isDone ? NEW : expect.any(String)]);
  }
  expect(new Set(runs.map(({ isDone }) => isDone))).toEqual(new Set([true, false]));
});

it('a change with the passkey that was killed between any two writes leaves the passkey and one password', async () => {
  await createWalletWithPasskey();
  // A slow phone needs longer for the passkey's new key than a changed state usually waits to be written.
  const { exportEncryptionKey } = KeyringController.prototype;
  vi.spyOn(KeyringController.prototype, 'exportEncryptionKey').mockImplementation(async function (this: never) {
    await new Promise((resolve) => setTimeout(resolve, 300));
    return exportEncryptionKey.call(this);
  });
  const outcomes = new Set<string | undefined>();
  for (const snapshot of await recordWrites(changePassword)) {
    const keys = await listKeys(snapshot);
    expect(keys, snapshot.after).toEqual(['passkey', expect.any(String)]);
    outcomes.add(keys[1]);
  }
  expect(outcomes).toEqual(new Set([OLD, NEW]));
});

it.each([
  { what: 'added', prepare: createWallet, change: () => enrollPasskey(OLD), opens: { done: true, failed: false } },
  {
    what: 'removed',
    prepare: createWalletWithPasskey,
    change: () => removePasskey(OLD),
    opens: { done: false, failed: true },
  },
  {
    what: 'removed with its password',
    prepare: createWalletWithPasskey,
    change: () => Authentication.changePassword({ oldPassword: OLD, newPassword: NEW, authType: BIOMETRIC }),
    opens: { done: false, failed: true },
  },
])('a passkey that was $what is so after the next start, whichever write fails', async ({ prepare, change, opens }) => {
  await prepare();
  const runs = await failEachWrite(await takeSnapshot(), async () => {
    await Authentication.unlockWallet({ password: OLD });
    await change();
  });
  for (const { failed, isDone, phone } of runs) {
    await restoreSnapshot(phone);
    const { stop } = await startWallet();
    expect(Engine.context.PasskeyController.isPasskeyEnrolled(), failed).toBe(opens[isDone ? 'done' : 'failed']);
    await stop();
  }
  expect(runs.some(({ isDone }) => isDone)).toBe(true);
});

async function damageKeys(member: string): Promise<void> {
  const file = 'persist-KeyringController';
  const vault = JSON.parse(JSON.parse((await fileStorage.read(file))!).vault);
  vault[member] = (vault[member][0] === 'A' ? 'B' : 'A') + vault[member].slice(1);
  await fileStorage.write(file, JSON.stringify({ vault: JSON.stringify(vault) }));
}

it.each(['cipher', 'salt'])(
  'a letter of the %s of the keys may be damaged: both passkey and password open',
  async (member) => {
    await createWalletWithPasskey();
    await damageKeys(member);
    expect(await listKeys(await takeSnapshot())).toEqual(['passkey', OLD]);
  },
);

it('a passkey that damaged keys refuse stays, and opens them once their backup can be read', async () => {
  await createWalletWithPasskey();
  await damageKeys('cipher');
  const { stop } = await startWallet();
  const read = vi.spyOn(fileStorage, 'read').mockRejectedValue(new Error('The disk is busy'));
  await expect(Authentication.unlockWithPasskey(answer())).rejects.toThrow('Decrypt failed');
  read.mockRestore();
  await Authentication.unlockWithPasskey(answer());
  await stop();
});
