/*
 * Runs a keyring controller in Node and times it against the plain cryptography beneath it. A
 * single vault with 100 accounts is created first. Then each round locks it, times the unlock, and
 * times one key derivation with the same number of iterations. A second comparison restores an HD
 * keyring and sets that against deriving the same number of child nodes directly. Both comparisons
 * return medians, which become the value and the bare figure of a measure.
 */
import { createCipheriv, createDecipheriv, pbkdf2, randomBytes, randomUUID } from 'node:crypto';
import { promisify } from 'node:util';
import { Messenger } from '@nembra/controller-host';
import {
  createLocalKeyringBuilders,
  createLocalKeyringV2Builders,
  HdKeyring,
  KeyringController,
  type KeyringControllerMessenger,
  KeyringTypes,
  mnemonicPhraseToBytes,
} from '@nembra/keyring-controller';
import { createEncryptor } from '@nembra/vault-encryptor';
import { HDKey } from '@scure/bip32';
import type { Measure } from './measure';

/**
 * An odd number gives a true middle: of nine sorted times, index 9 >> 1 = 4 has four on either
 * side.
 */
const ROUNDS = 9;
const ACCOUNTS = 100;
const ITERATIONS = 600_000;
const PASSWORD = 'correct horse battery staple';
const PHRASE = mnemonicPhraseToBytes('test test test test test test test test test test test junk');
/**
 * Encrypting appends the tag and decrypting cuts it off again, so both must agree on this length.
 * 100 bytes of data become 116.
 */
const TAG_BYTES = 16;

const derive = promisify(pbkdf2);

// The phone derives and encrypts in native code as well.
const crypto = {
  randomBytes: (length: number) => new Uint8Array(randomBytes(length)),
  randomUuid: () => randomUUID(),
  async deriveKeyPbkdf2(input: {
    password: string;
    salt: Uint8Array;
    iterations: number;
    hash: string;
    lengthBytes: number;
  }) {
    const { password, salt, iterations, hash, lengthBytes } = input;
    // Node knows the digest without the hyphen, so 'SHA-256' becomes 'SHA256'.
    return new Uint8Array(await derive(password, salt, iterations, lengthBytes, hash.replace('-', '')));
  },
  async encryptAesGcm({ key, iv, data }: { key: Uint8Array; iv: Uint8Array; data: Uint8Array }) {
    const cipher = createCipheriv('aes-256-gcm', key, iv);
    return new Uint8Array(Buffer.concat([cipher.update(data), cipher.final(), cipher.getAuthTag()]));
  },
  async decryptAesGcm({ key, iv, data }: { key: Uint8Array; iv: Uint8Array; data: Uint8Array }) {
    // The tag has to be set before `final`, which throws if the data or the key does not match it.
    const decipher = createDecipheriv('aes-256-gcm', key, iv).setAuthTag(data.subarray(-TAG_BYTES));
    return new Uint8Array(Buffer.concat([decipher.update(data.subarray(0, -TAG_BYTES)), decipher.final()]));
  },
};

/** Compares unlocking the wallet and deriving accounts with the bare cryptography that both need. */
export async function measureKeys(): Promise<Measure[]> {
  const messenger: KeyringControllerMessenger = new Messenger({ namespace: 'KeyringController' });
  const controller = new KeyringController({
    messenger,
    crypto,
    encryptor: createEncryptor({
      crypto,
      derivationOptions: { algorithm: 'PBKDF2', params: { iterations: ITERATIONS } },
    }),
    keyringBuilders: createLocalKeyringBuilders({ crypto, getSeed: () => Promise.reject(new Error('not used')) }),
    keyringV2Builders: createLocalKeyringV2Builders(),
  });
  await controller.createNewVaultAndRestore(PASSWORD, PHRASE);
  // The restored wallet already has its first account, so 99 more make 100.
  await controller.withKeyring({ type: KeyringTypes.hd }, ({ keyring }) => keyring.addAccounts!(ACCOUNTS - 1));

  // Locking happens before the clock starts, so only the unlock is timed.
  const unlock = async () => {
    await controller.setLocked();
    return time(() => controller.submitPassword(PASSWORD));
  };
  const salt = crypto.randomBytes(32);
  // Uses the same iterations as the encryptor above. With another number the ratio of the two
  // times would say nothing.
  const deriveKey = () =>
    time(() =>
      crypto.deriveKeyPbkdf2({ password: PASSWORD, salt, iterations: ITERATIONS, hash: 'SHA-256', lengthBytes: 32 }),
    );

  const keyring = new HdKeyring({ crypto });
  const deriveAccounts = () => time(() => keyring.deserialize({ mnemonic: PHRASE, numberOfAccounts: ACCOUNTS }));
  // Fills the keyring so that its seed can be read below. The time of this first run is dropped.
  await deriveAccounts();
  const { seed } = keyring;
  const deriveNodes = () =>
    time(async () => {
      // The shared part of the path is derived once, then one child for each account. The nodes
      // are thrown away, since only the time matters.
      const node = HDKey.fromMasterSeed(seed).derive("m/44'/60'/0'/0");
      for (let index = 0; index < ACCOUNTS; index++) node.deriveChild(index);
    });

  const [unlocked, key] = await compare(unlock, deriveKey);
  const [accounts, nodes] = await compare(deriveAccounts, deriveNodes);
  return [
    { name: `unlock with ${ACCOUNTS} accounts`, unit: 'ms', value: unlocked, bare: key, aim: 1.2 },
    { name: `derive ${ACCOUNTS} accounts`, unit: 'ms', value: accounts, bare: nodes },
  ];
}

/** The medians of both, measured in turn so that a busy machine slows them alike. */
async function compare(value: () => Promise<number>, bare: () => Promise<number>): Promise<[number, number]> {
  const rounds: [number, number][] = [];
  // The elements are evaluated in order, so the bare run starts only after the other has ended.
  for (let round = 0; round < ROUNDS; round++) rounds.push([await value(), await bare()]);
  // Sorting needs the numeric comparison, because the default one compares text and puts 100
  // before 20.
  const median = (side: 0 | 1) => rounds.map((round) => round[side]).sort((a, b) => a - b)[ROUNDS >> 1]!;
  return [median(0), median(1)];
}

async function time(run: () => Promise<unknown>): Promise<number> {
  const start = performance.now();
  await run();
  return performance.now() - start;
}
