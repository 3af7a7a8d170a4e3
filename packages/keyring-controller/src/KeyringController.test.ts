/*
 * Tests the keyring controller with real encryption and key derivation, from creating and opening
 * a wallet to changing, finding and signing with its keyrings. `setUp` builds a controller around
 * an optional stored state, and `setUpWallet` fills one with the test phrase; a restart is
 * imitated by handing the vault of one controller to another. The checks compare the public state,
 * the events heard and what the keyrings can still sign for, since a failed change has to leave
 * all three as they were. Many tests lock and unlock before the last check, because only that
 * shows what was really stored.
 */
import {
  sampleAccount,
  secondSampleAccount,
  TEST_MNEMONIC,
  TestRootMessenger,
  thirdSampleAccount,
} from '@nembra/test-kit';
import { createEncryptor, EncryptorErrorMessage } from '@nembra/vault-encryptor';
import { bytesToHex } from '@noble/hashes/utils';
import { mnemonicToAccount, privateKeyToAddress } from 'viem/accounts';
import { describe, expect, it, vi } from 'vitest';
import { crypto } from '~/platform/crypto';
import {
  AccountCreationType,
  AccountImportStrategy,
  createLocalKeyringBuilders,
  createLocalKeyringV2Builders,
  type HdKeyring,
  type HdKeyringV2,
  isKeyringNotFoundError,
  isMoneyKeyring,
  type Keyring,
  KeyringController,
  type KeyringControllerActions,
  type KeyringControllerEvents,
  type KeyringControllerState,
  KeyringType,
  KeyringTypes,
  MONEY_DERIVATION_PATH,
  mnemonicPhraseToBytes,
  uint8ArrayToMnemonic,
} from './index';

const PASSWORD = 'correct horse';
const PHRASE = mnemonicPhraseToBytes(TEST_MNEMONIC);
/**
 * Eleven times `abandon` and then `about` make twelve words with a valid checksum, so this is
 * accepted as a second phrase.
 */
const OTHER_PHRASE = mnemonicPhraseToBytes(`${'abandon '.repeat(11)}about`);
// The first account of the test phrase.
const IMPORTED_KEY = 'ac0974bec39a17e36ba4a6b4d238ff944bacb478cbed5efcae784d7bf4f2ff80';
/**
 * The tests rely on these being the accounts at indices 0, 1 and 2 of the test phrase, in this
 * order.
 */
const [FIRST, SECOND, THIRD] = [sampleAccount, secondSampleAccount, thirdSampleAccount].map(({ address }) => address);

/**
 * Two iterations keep the key derivation cheap, as the tests encrypt and unlock many times. The
 * test of damaged vaults also needs this number to be a single digit.
 */
const encryptor = createEncryptor({
  crypto,
  derivationOptions: { algorithm: 'PBKDF2', params: { iterations: 2 } },
});

/**
 * Builds a locked controller. `state` is what an earlier session stored, `types` limits the
 * keyring types that it can rebuild, and `backup` is what `readBackup` resolves to. The result
 * also holds what tests alter or inspect: the encryptor, the keyrings built and the events heard.
 */
function setUp({
  state,
  types,
  backup,
}: {
  state?: Partial<KeyringControllerState>;
  types?: string[];
  backup?: string;
} = {}) {
  const root = new TestRootMessenger<KeyringControllerActions, KeyringControllerEvents>();
  const heard: string[] = [];
  for (const event of ['unlock', 'lock', 'accountRemoved'] as const) {
    // Records `isUnlocked()` at the moment of the event, so `lock: false` shows that the
    // controller had already changed when its listeners ran.
    root.subscribe(`KeyringController:${event}`, () => heard.push(`${event}: ${controller.isUnlocked()}`));
  }
  const onUnreadableKeyring = vi.fn();
  // A copy, so that a test can break `encryptWithKey` for one controller while the shared
  // `encryptor` keeps the working function.
  const failing = { ...encryptor };
  const built: Keyring[] = [];
  const controller: KeyringController = new KeyringController({
    messenger: root.createChild('KeyringController'),
    state,
    encryptor: failing,
    crypto,
    keyringBuilders: createLocalKeyringBuilders({
      crypto,
      // Refers to the controller that is still being constructed. This works because the function
      // runs later, when a keyring asks for a seed.
      getSeed: (id) => controller.withKeyringV2Unsafe({ id }, async ({ keyring }) => (keyring as HdKeyringV2).seed),
    })
      .filter(({ type }) => !types || types.includes(type))
      .map((builder) => {
        // `push` returns the new length, so the first keyring gives 1 and is read back from index
        // 0. This way `built` keeps each keyring, even after the controller has discarded it.
        const build = () => built[built.push(builder()) - 1]!;
        return Object.assign(build, { type: builder.type });
      }),
    keyringV2Builders: createLocalKeyringV2Builders(),
    readBackup: async () => backup,
    onUnreadableKeyring,
  });
  return { root, built, controller, heard, encryptor: failing, onUnreadableKeyring };
}

/**
 * Creating the wallet also unlocks it, so `heard` already contains `unlock: true` when a test
 * begins.
 */
async function setUpWallet() {
  const wallet = setUp();
  await wallet.controller.createNewVaultAndRestore(PASSWORD, PHRASE);
  const [primary] = wallet.controller.state.keyrings;
  return { ...wallet, primaryId: primary!.metadata.id };
}

/** The addresses that any keyring, even a discarded one, can still sign for, once for each keyring. */
async function listSigners(built: Keyring[]): Promise<string[]> {
  const signers: string[] = [];
  for (const keyring of built) {
    for (const address of await keyring.getAccounts()) {
      // A wiped keyring rejects, which here just means that it cannot sign. Without the second
      // handler, the first such keyring would end the whole search.
      await keyring.signPersonalMessage!(address, 'hi').then(
        () => signers.push(address),
        () => {},
      );
    }
  }
  return signers;
}

const listAccounts = ({ state }: KeyringController) => state.keyrings.map(({ accounts }) => accounts);

describe('opening and closing', () => {
  it('keeps all keyrings, accounts and ids in order through locks, restarts and both ways to unlock', async () => {
    const { controller, heard } = await setUpWallet();
    await controller.addNewKeyring(KeyringTypes.hd, { mnemonic: OTHER_PHRASE, numberOfAccounts: 2 });
    await controller.importAccountWithStrategy(AccountImportStrategy.privateKey, ['01'.repeat(32)]);
    // A type without an index selects the first match, so the two accounts go to the primary
    // keyring and not to the one added above.
    await controller.withKeyring({ type: KeyringTypes.hd }, ({ keyring }) => keyring.addAccounts!(2));
    const { vault, keyrings } = controller.state;
    const key = await controller.exportEncryptionKey();

    await controller.setLocked();
    expect(controller.state).toEqual({ vault, keyrings: [], isUnlocked: false });
    // The stored `isUnlocked: true` must not be believed: a new controller has no keys in memory
    // until somebody unlocks it.
    const restarted = setUp({ state: { vault, isUnlocked: true } });
    expect(restarted.controller.isUnlocked()).toBe(false);
    await restarted.controller.submitPassword(PASSWORD);
    expect(restarted.controller.state).toEqual({ vault, keyrings, isUnlocked: true });
    await controller.submitEncryptionKey(key);
    expect(controller.state.keyrings).toEqual(keyrings);
    // Creation, lock and the unlock by key. The restarted controller has a list of its own, so its
    // unlock does not appear here.
    expect(heard).toEqual(['unlock: true', 'lock: false', 'unlock: true']);
  });

  it('stays locked and publishes nothing after a wrong password, a wrong key or without a vault', async () => {
    const { controller, heard } = await setUpWallet();
    await controller.setLocked();
    // Kept for a comparison by identity below, which would fail even if the state were replaced by
    // an equal copy.
    const locked = controller.state;
    heard.length = 0;
    // A well-formed key of another password, so that the attempt fails at decryption and not
    // because the key cannot be read.
    const { exportedKeyString } = await encryptor.encryptWithDetail('another', []);
    await expect(controller.submitPassword('wrong')).rejects.toThrow(EncryptorErrorMessage.WrongPassword);
    await expect(controller.submitEncryptionKey(exportedKeyString)).rejects.toThrow('Decrypt failed');
    await expect(controller.verifyPassword('wrong')).rejects.toThrow('Decrypt failed');
    expect(controller.state).toBe(locked);
    expect(heard).toEqual([]);
    await expect(setUp().controller.submitPassword(PASSWORD)).rejects.toThrow(
      'Cannot unlock without a previous vault.',
    );
  });

  // Nine cases: six members of the new format, and three of the old one, which is the same vault
  // without its `checksum`.
  it.each([
    ...['cipher', 'iv', 'salt', 'lib', 'keyMetadata', 'checksum'].map((member) => ({ member, age: 'new' })),
    ...['cipher', 'iv', 'lib'].map((member) => ({ member, age: 'old' })),
  ])(
    'opens from the backup if one letter of the $member of a vault in the $age format is damaged, with the same password or key only',
    async ({ member, age }) => {
      const { controller } = await setUpWallet();
      const readVault = () => {
        const { checksum, ...vault } = JSON.parse(controller.state.vault!);
        return JSON.stringify(age === 'old' ? vault : { ...vault, checksum });
      };
      // The backup and `key` belong to the old password, `newerKey` and each later `readVault()`
      // to the new one. The rest of the test crosses these two sets.
      const backup = readVault();
      const key = await controller.exportEncryptionKey();
      await controller.changePassword('newer');
      const newerKey = await controller.exportEncryptionKey();
      // The letter is the first of the member's text, or the digit of the number of iterations.
      const damage = (text: string) =>
        text.replace(new RegExp(`("${member}":("|.*"iterations":))(.)`), (_, start, _quote, letter) => {
          // The new letter must differ from the old one: `3` becomes `4`, and anything else
          // becomes `3`, so the two iterations turn into three. For `keyMetadata`, whose value
          // does not start with a quote, the pattern runs on to the number after `iterations`.
          return start + (letter === '3' ? '4' : '3');
        });

      for (const open of [
        (one: KeyringController) => one.submitPassword(PASSWORD),
        (one: KeyringController) => one.submitEncryptionKey(key),
      ]) {
        const { controller: damaged } = setUp({ state: { vault: damage(backup) }, backup });
        // The damage must not let a wrong password or key in, and these failed attempts must not
        // prevent the right one from opening the wallet afterwards.
        await expect(damaged.submitPassword('newer')).rejects.toThrow('Decrypt failed');
        await expect(damaged.submitEncryptionKey(newerKey)).rejects.toThrow('Decrypt failed');
        await open(damaged);
        // Compares only the members that the backup has, so a vault of the old format may gain
        // others when it is opened.
        expect(JSON.parse(damaged.state.vault!)).toMatchObject(JSON.parse(backup));
        // After a change of the password, an older backup must not let the old one in.
        const { controller: changed } = setUp({ state: { vault: readVault() }, backup });
        // The stored vault is intact here, so the old password and the old key have to fail like
        // any other wrong one.
        await expect(open(changed)).rejects.toThrow('Decrypt failed');
      }
    },
  );

  it.each(['salt', 'lib', 'checksum'])(
    'keeps a key that an older backup lacks if one letter of the %s of its vault is damaged',
    async (member) => {
      const { controller } = await setUpWallet();
      // Taken before the import, so this backup does not contain the imported key.
      const backup = controller.state.vault!;
      await controller.importAccountWithStrategy(AccountImportStrategy.privateKey, ['01'.repeat(32)]);
      const { vault, keyrings } = controller.state;
      // `$1` puts back the member's name and its opening quote, and `!` takes the place of the
      // first letter of the text.
      const damaged = vault!.replace(new RegExp(`("${member}":").`), '$1!');
      for (const open of [
        (one: KeyringController) => one.submitPassword(PASSWORD),
        async (one: KeyringController) => one.submitEncryptionKey(await controller.exportEncryptionKey()),
      ]) {
        const { controller: opened } = setUp({ state: { vault: damaged }, backup });
        await open(opened);
        // Opening the older backup would lose the imported key. The damaged vault itself has to be
        // used, and its text has to be repaired so that it equals the one before the damage.
        expect(opened.state).toEqual({ vault, keyrings, isUnlocked: true });
      }
    },
  );

  it.each(['setLocked', 'deleteVault', 'destroy'] as const)(
    'leaves no secret after %s in a keyring that a caller has kept',
    async (end) => {
      const { controller } = await setUpWallet();
      const imported = await controller.importAccountWithStrategy(AccountImportStrategy.privateKey, ['01'.repeat(32)]);
      // Both references are taken while the wallet is open. Dropping the keyrings from the state
      // would not be enough, as these objects live on with whoever holds them, so they must be
      // wiped themselves.
      const hd = (await controller.getKeyringForAccount(FIRST!)) as HdKeyring;
      const simple = await controller.getKeyringForAccount(imported);
      await controller[end]();
      await expect(hd.signPersonalMessage(FIRST!, 'hi')).rejects.toThrow();
      await expect(simple.exportAccount!(imported)).rejects.toThrow();
      // A wiped seed consists of zeros, which everybody knows, so no address may be derived from it.
      for (const read of [() => hd.mnemonic, () => hd.seed, () => hd.getAddressAt(1)]) expect(read).toThrow('locked');
    },
  );

  it('locks while several operations wait for a device', async () => {
    const { controller, built, primaryId } = await setUpWallet();
    let giveUp = (_error: Error) => {};
    const waitForDevice = () =>
      new Promise<void>((_resolve, reject) => {
        giveUp = reject;
      });
    // `giveUp` belongs to the operation that started last. The second operation starts only when
    // the first has ended, so the lock has to interrupt again for it; a single call would leave
    // the lock waiting forever.
    built[0]!.interrupt = () => giveUp(new Error('Interrupted'));
    // `catch(String)` turns each failure into text, so that both can be compared at the end and
    // neither rejects while nobody listens.
    const waiting = [1, 2].map(() => controller.withKeyring({ id: primaryId }, waitForDevice).catch(String));
    await controller.setLocked();
    expect(controller.isUnlocked()).toBe(false);
    expect(await Promise.all(waiting)).toEqual(['Error: Interrupted', 'Error: Interrupted']);
  });

  it('deletes a wallet, unlocked or locked', async () => {
    const { controller, heard } = await setUpWallet();
    await controller.deleteVault();
    expect(controller.state).toEqual({ isUnlocked: false, keyrings: [] });
    expect(heard).toEqual(['unlock: true', 'lock: false']);
    await expect(controller.submitPassword(PASSWORD)).rejects.toThrow('without a previous vault');
    await controller.createNewVaultAndKeychain(PASSWORD);
    // The second round deletes a locked wallet, when there are no keyrings in memory and only the
    // stored vault is left to remove.
    await controller.setLocked();
    await controller.deleteVault();
    expect(controller.state.vault).toBeUndefined();
  });

  it('changes the password together with the key, and encrypts later changes with the new one', async () => {
    const { controller } = await setUpWallet();
    const oldKey = await controller.exportEncryptionKey();
    await controller.changePassword('new');
    const newKey = await controller.exportEncryptionKey();
    // Writes the vault once more after the change of password. If the controller still encrypted
    // with the old key here, `oldKey` would open the vault below.
    await controller.importAccountWithStrategy(AccountImportStrategy.privateKey, ['01'.repeat(32)]);
    const { keyrings } = controller.state;
    await controller.setLocked();
    await expect(controller.submitEncryptionKey(oldKey)).rejects.toThrow('Decrypt failed');
    await expect(controller.submitPassword(PASSWORD)).rejects.toThrow('Decrypt failed');
    await controller.submitEncryptionKey(newKey);
    // This second unlock happens while the wallet is already open, and must leave the same
    // keyrings.
    await controller.submitPassword('new');
    expect(controller.state.keyrings).toEqual(keyrings);
  });

  it('keeps a stored keyring that it cannot rebuild, unchanged and in its place', async () => {
    const { controller } = await setUpWallet();
    await controller.importAccountWithStrategy(AccountImportStrategy.privateKey, ['01'.repeat(32)]);
    await controller.addNewKeyring(KeyringTypes.hd, { mnemonic: OTHER_PHRASE, numberOfAccounts: 1 });
    const { vault, keyrings } = controller.state;

    // Only the HD type can be rebuilt here, so the imported key, which is stored between the two
    // phrases, is unreadable.
    const older = setUp({ state: { vault }, types: [KeyringTypes.hd] });
    await older.controller.submitPassword(PASSWORD);
    expect(older.onUnreadableKeyring).toHaveBeenCalledExactlyOnceWith(KeyringTypes.simple);
    // Makes the controller write the vault while one keyring is unreadable. If it stored just the
    // keyrings that it had rebuilt, the imported key would be lost at this point.
    await older.controller.withKeyring({ type: KeyringTypes.hd }, ({ keyring }) => keyring.addAccounts!(1));

    await controller.setLocked();
    const newer = setUp({ state: { vault: older.controller.state.vault } });
    await newer.controller.submitPassword(PASSWORD);
    expect(newer.controller.state.keyrings.map(({ metadata }) => metadata)).toEqual(
      keyrings.map(({ metadata }) => metadata),
    );
    // The primary keyring has gained `SECOND` in the meantime. The imported key is back in the
    // middle, and the second phrase is still last.
    expect(listAccounts(newer.controller)).toEqual([[FIRST, SECOND], keyrings[1]!.accounts, keyrings[2]!.accounts]);
  });

  it('refuses every change while locked, so that an empty wallet cannot replace the real one', async () => {
    const { controller } = await setUpWallet();
    await controller.setLocked();
    const locked = controller.state;
    // All of these start before the first is awaited. The last one passes the right password,
    // which must not bring out the phrase of a locked wallet either.
    const attempts = [
      controller.persistAllKeyrings(),
      controller.changePassword('new'),
      controller.addNewKeyring(KeyringTypes.hd, { mnemonic: OTHER_PHRASE }),
      controller.importAccountWithStrategy(AccountImportStrategy.privateKey, [IMPORTED_KEY]),
      controller.removeAccount(FIRST!),
      controller.withKeyring({ type: KeyringTypes.hd }, async () => undefined),
      controller.signPersonalMessage({ from: FIRST!, data: 'hi' }),
      controller.exportSeedPhrase({ password: PASSWORD }),
    ];
    for (const attempt of attempts) await expect(attempt).rejects.toThrow('The wallet is locked');
    expect(controller.state).toBe(locked);
  });
});

describe('creating a wallet', () => {
  it('restores exactly the given phrase, with its first account', async () => {
    const { controller, primaryId } = await setUpWallet();
    expect(listAccounts(controller)).toEqual([[FIRST]]);
    expect(await controller.exportSeedPhrase({ password: PASSWORD })).toEqual(PHRASE);
    const encryptionKey = await controller.exportEncryptionKey();
    expect(await controller.exportSeedPhrase({ encryptionKey }, primaryId)).toEqual(PHRASE);
    await expect(controller.exportSeedPhrase({ password: PASSWORD }, 'other')).rejects.toThrow('no recovery phrase');
    await expect(controller.exportSeedPhrase({ password: 'wrong' })).rejects.toThrow('Decrypt failed');
    // `FIRST` comes from the phrase and was never imported, so this shows that its derived key is
    // the constant above, given without `0x`.
    expect(await controller.exportAccount({ password: PASSWORD }, FIRST!)).toBe(IMPORTED_KEY);
  });

  it('creates a new phrase each time and removes the old wallet', async () => {
    const { controller, primaryId } = await setUpWallet();
    await controller.createNewVaultAndKeychain('first');
    const phrase = await controller.exportSeedPhrase({ password: 'first' });
    expect(uint8ArrayToMnemonic(phrase).split(' ')).toHaveLength(12);
    await controller.createNewVaultAndKeychain('second');
    expect(await controller.exportSeedPhrase({ password: 'second' })).not.toEqual(phrase);
    expect(controller.state.keyrings).toHaveLength(1);
    // A new id shows that the primary keyring was replaced, and not just given another phrase.
    expect(controller.state.keyrings[0]!.metadata.id).not.toBe(primaryId);
  });

  // Each case has one fault only: the bad phrases come with a good password, and the empty
  // password with a good phrase. `with` returns a copy, so `PHRASE` stays intact for the other
  // tests.
  it.each([
    { what: 'a word that does not exist', mnemonic: PHRASE.with(1, 255), password: 'new' },
    { what: 'a wrong checksum', mnemonic: PHRASE.with(22, 1), password: 'new' },
    { what: 'no words', mnemonic: new Uint8Array(), password: 'new' },
    { what: 'no password', mnemonic: PHRASE, password: '' },
  ])('does not change the existing wallet when it gets $what', async ({ mnemonic, password }) => {
    const { controller } = await setUpWallet();
    const before = controller.state;
    await expect(controller.createNewVaultAndRestore(password, mnemonic)).rejects.toThrow();
    expect(controller.state).toBe(before);
    // The old password still brings out the old phrase, so the vault and the keyrings were not
    // touched.
    expect(await controller.exportSeedPhrase({ password: PASSWORD })).toEqual(PHRASE);
  });
});

describe('changing keyrings', () => {
  it.each([
    {
      what: 'an operation fails half-way',
      change: (controller: KeyringController) =>
        controller.withController(async ({ keyrings, addNewKeyring }) => {
          // The operation changes a keyring that exists and also adds a new one before it throws,
          // so the first change has to be undone and the new keyring discarded.
          await keyrings[0]!.keyring.addAccounts!(2);
          await addNewKeyring(KeyringTypes.hd, { mnemonic: OTHER_PHRASE, numberOfAccounts: 1 });
          throw new Error('half way');
        }),
      message: 'half way',
    },
    {
      what: 'the vault cannot be written',
      change: (controller: KeyringController, { encryptor }: ReturnType<typeof setUp>) => {
        // Accounts can still be added in memory, and only the encryption of the vault fails. The
        // controller must then take back a change that had already succeeded.
        encryptor.encryptWithKey = () => Promise.reject(new Error('no memory'));
        return controller.withKeyring({ type: KeyringTypes.hd }, ({ keyring }) => keyring.addAccounts!(1));
      },
      message: 'no memory',
    },
    {
      what: 'an account is there already',
      // The key belongs to `FIRST`, which the primary keyring already holds.
      change: (controller: KeyringController) =>
        controller.importAccountWithStrategy(AccountImportStrategy.privateKey, [IMPORTED_KEY]),
      message: 'KeyringController - The account you are trying to import is a duplicate',
    },
    {
      what: 'a private key is malformed',
      // The text has the right length, but as a number it is larger than the order of the
      // secp256k1 curve, so it cannot be a private key.
      change: (controller: KeyringController) =>
        controller.importAccountWithStrategy(AccountImportStrategy.privateKey, ['ff'.repeat(32)]),
      message: 'not a valid private key',
    },
    {
      what: 'a new wallet has no password',
      change: (controller: KeyringController) => controller.createNewVaultAndRestore('', OTHER_PHRASE),
      message: 'needs a password',
    },
    {
      what: 'nobody holds the address to remove',
      // This is the third account of the phrase, but only the first has been created, so no
      // keyring lists it.
      change: (controller: KeyringController) => controller.removeAccount(THIRD!),
      message: 'No keyring holds this address',
    },
  ])('changes nothing when $what', async ({ change, message }) => {
    const wallet = await setUpWallet();
    const { controller, heard } = wallet;
    const before = controller.state;
    await expect(change(controller, wallet)).rejects.toThrow(message);
    expect(controller.state).toBe(before);
    expect(heard).toEqual(['unlock: true']);
    // Asks every keyring that was ever built, also those discarded after the failure. `FIRST`
    // appearing once means that no leftover copy can sign any more.
    expect(await listSigners(wallet.built)).toEqual([FIRST]);

    // The failed change must not be stored with the next one.
    wallet.encryptor.encryptWithKey = encryptor.encryptWithKey;
    await controller.withKeyring({ type: KeyringTypes.hd }, ({ keyring }) => keyring.addAccounts!(1));
    await controller.setLocked();
    await controller.submitPassword(PASSWORD);
    // One added account gives two in all. If the two accounts from the first case had survived
    // their failure, there would be four.
    expect(listAccounts(controller)).toEqual([[FIRST, SECOND]]);
  });

  it('refuses a phrase whose first account was imported before, unless it may replace the key', async () => {
    const { controller } = setUp();
    // Starts from a random phrase, so that the test phrase is not in the wallet yet and its first
    // key can be imported on its own.
    await controller.createNewVaultAndKeychain(PASSWORD);
    await controller.importAccountWithStrategy(AccountImportStrategy.privateKey, [IMPORTED_KEY]);
    const add = (mayCoverImportedKeys?: boolean) =>
      controller.addNewKeyring(KeyringTypes.hd, { mnemonic: PHRASE, numberOfAccounts: 1 }, { mayCoverImportedKeys });
    await expect(add()).rejects.toThrow('is a duplicate');
    await add(true);
    // Three keyrings: the random phrase, the imported key and the test phrase. The imported key
    // stays beside the phrase that now covers it.
    expect(listAccounts(controller)).toHaveLength(3);
    // The option allows only an overlap with imported keys. Now a phrase holds the address too, so
    // adding it again is refused.
    await expect(add(true)).rejects.toThrow('is a duplicate');
  });

  it('removes an account from its phrase, but not from an imported key with the same address', async () => {
    const { controller } = setUp();
    await controller.createNewVaultAndKeychain(PASSWORD);
    // Index 1 of the test phrase is `SECOND`. Its key is imported before the phrase is added, so
    // that both end up holding the same address.
    const key = mnemonicToAccount(TEST_MNEMONIC, { addressIndex: 1 }).getHdKey().privateKey!;
    await controller.importAccountWithStrategy(AccountImportStrategy.privateKey, [bytesToHex(key)]);
    const { id } = await controller.addNewKeyring(KeyringTypes.hd, { mnemonic: PHRASE, numberOfAccounts: 1 });
    await controller.withKeyring({ id }, ({ keyring }) => keyring.addAccounts!(1));
    await controller.removeAccount(SECOND!);
    // `slice(1)` skips the random primary keyring. The imported key keeps `SECOND`, while the
    // phrase goes from `FIRST` and `SECOND` back to `FIRST` alone.
    expect(listAccounts(controller).slice(1)).toEqual([[SECOND], [FIRST]]);
  });

  it('keeps the derivation index of the other accounts when one in the middle is removed', async () => {
    const { controller, root } = await setUpWallet();
    const removed = vi.fn();
    root.subscribe('KeyringController:accountRemoved', removed);
    await controller.withKeyring({ type: KeyringTypes.hd }, ({ keyring }) => keyring.addAccounts!(2));
    // The address is accepted in lower case, although the state lists it with mixed case. The
    // event repeats it as it was passed.
    await controller.removeAccount(SECOND!.toLowerCase());
    await controller.setLocked();
    await controller.submitPassword(PASSWORD);
    expect(removed).toHaveBeenCalledExactlyOnceWith(SECOND!.toLowerCase());
    // The indices have to be stored, not just the number of accounts: two accounts counted from
    // zero would bring `SECOND` back and lose `THIRD`.
    expect(controller.state.keyrings).toMatchObject([{ accounts: [FIRST, THIRD], groupIndices: [0, 2] }]);
    const range = { type: AccountCreationType.Bip44DeriveIndexRange, entropySource: '', range: { from: 0, to: 2 } };
    const accounts = await controller.withKeyringV2({ type: KeyringType.Hd }, ({ keyring }) =>
      keyring.createAccounts(range),
    );
    // Indices 0 and 2 exist already and must not appear twice. Only index 1 is missing, and its
    // account returns to its place between the others.
    expect(accounts.map(({ address }) => address)).toEqual([FIRST, SECOND, THIRD]);
    expect(listAccounts(controller)).toEqual([[FIRST, SECOND, THIRD]]);
  });

  it('removes a keyring with its last account, and its money account too, but never the primary one', async () => {
    const { controller } = await setUpWallet();
    const { id } = await controller.addNewKeyring(KeyringTypes.hd, { mnemonic: OTHER_PHRASE, numberOfAccounts: 1 });
    await controller.addNewKeyring(KeyringTypes.money, { entropySource: id });
    // Skips the primary keyring and takes the first account of the second one.
    const [, [other] = []] = listAccounts(controller);
    const removed = (await controller.getKeyringForAccount(other!)) as HdKeyring;
    await controller.removeAccount(other!);
    expect(() => removed.mnemonic).toThrow('locked');
    // One removal takes away two keyrings: the phrase, whose only account it was, and the money
    // keyring that depends on this phrase.
    expect(listAccounts(controller)).toEqual([[FIRST]]);
    // A new keyring that has no accounts yet must stay.
    await controller.addNewKeyring(KeyringTypes.hd, { mnemonic: OTHER_PHRASE });
    await controller.removeAccount(FIRST!);
    await controller.setLocked();
    await controller.submitPassword(PASSWORD);
    // Both keyrings are empty but still there: the primary one, which has lost its only account,
    // and the one that was added without any.
    expect(listAccounts(controller)).toEqual([[], []]);
    expect(await controller.exportSeedPhrase({ password: PASSWORD })).toEqual(PHRASE);
  });

  it('runs changes one after another, while reading and signing continue', async () => {
    const { controller } = await setUpWallet();
    const steps: string[] = [];
    let release = () => {};
    // Holds the first operation open until `release` is called, so that the second one and the
    // lock have to queue behind it.
    const held = new Promise<void>((resolve) => {
      release = resolve;
    });
    const first = controller.withKeyring({ type: KeyringTypes.hd }, async ({ keyring }) => {
      await held;
      steps.push(`first: ${(await keyring.addAccounts!(1)).length}`);
    });
    const second = controller.withController(async ({ keyrings }) => {
      steps.push(`second: ${(await keyrings[0]!.keyring.getAccounts()).length}`);
    });
    const locking = controller.setLocked().then(() => steps.push('locked'));
    // Signing and the unsafe read must finish while the first operation is still held. If they
    // waited for their turn, `release` would never be reached and the test would hang.
    await controller.signPersonalMessage({ from: FIRST!, data: 'hi' });
    await controller.withKeyringUnsafe({ type: KeyringTypes.hd }, async () => steps.push('read'));
    release();
    await Promise.all([first, second, locking]);
    // The first operation returns the one account that it added, the second already sees two, and
    // the lock comes after both.
    expect(steps).toEqual(['read', 'first: 1', 'second: 2', 'locked']);
  });
});

it.each(Array.from({ length: 12 }, (_, seed) => seed))(
  'lists, signs for and stores the same keys whatever runs at once (order %i)',
  async (seed) => {
    const { controller } = await setUpWallet();
    // The expected addresses. An operation updates this set only after the controller has
    // confirmed it, so one that is refused during a lock does not count.
    const present = new Set([FIRST]);
    const importKey = (digit: string) => async () => {
      present.add(await controller.importAccountWithStrategy(AccountImportStrategy.privateKey, [digit.repeat(64)]));
    };
    const removeKey = async () => {
      // The address of the second key that is imported. If the removal runs before that import it
      // fails, and the address rightly stays expected.
      const address = privateKeyToAddress(`0x${'2'.repeat(64)}`);
      await controller.removeAccount(address);
      present.delete(address);
    };
    // The failure of the device must not undo the imports around it. The password is changed to
    // the same one, so that each later unlock can use it in any order.
    const operations = [
      ...['1', '2', '3', '4'].map(importKey),
      removeKey,
      () => controller.withKeyring({ type: KeyringTypes.simple }, () => Promise.reject(new Error('a device fails'))),
      () => controller.persistAllKeyrings(),
      () => controller.changePassword(PASSWORD),
      () => controller.submitPassword(PASSWORD),
      // Every change after a lock is refused, so half of the sequences contain no lock.
      ...(seed % 2 ? [() => controller.setLocked(), () => controller.submitPassword(PASSWORD)] : []),
    ];
    // Starts at 1 or more, because a generator of this kind would stay at zero forever.
    let random = seed + 1;
    const rank = () => {
      // The product stays far below the largest exact integer, so the numbers are the same on
      // every run, and a failing order can be repeated by its seed.
      random = (random * 48_271) % 2_147_483_647;
      return random;
    };
    // Gives each operation a random rank and sorts by it, which shuffles the list.
    const order = operations.map((run) => ({ run, at: rank() })).sort((left, right) => left.at - right.at);
    // Starts all operations without waiting in between. Some are expected to fail, so the test
    // waits until each has settled, whatever its outcome.
    await Promise.allSettled(order.map(({ run }) => run()));

    if (!controller.isUnlocked()) await controller.submitPassword(PASSWORD);
    const expected = [...present].sort();
    expect(listAccounts(controller).flat().sort()).toEqual(expected);
    // A listed address is not enough: signing shows that the controller really holds its key.
    for (const from of expected) await controller.signPersonalMessage({ from: from!, data: 'hi' });
    const restarted = setUp({ state: { vault: controller.state.vault } }).controller;
    await restarted.submitPassword(PASSWORD);
    // A fresh controller reads only the vault, so this compares what was stored with what was in
    // memory.
    expect(listAccounts(restarted).flat().sort()).toEqual(expected);
  },
);

describe('finding keyrings', () => {
  it('by type, index, id and filter, in both interfaces', async () => {
    const { controller, root, primaryId } = await setUpWallet();
    const { id } = await controller.addNewKeyring(KeyringTypes.hd, { mnemonic: OTHER_PHRASE, numberOfAccounts: 1 });
    const idOf = ({ metadata }: { metadata: { id: string } }) => Promise.resolve(metadata.id);
    expect(await controller.withKeyring({ type: KeyringTypes.hd }, idOf)).toBe(primaryId);
    expect(await controller.withKeyring({ type: KeyringTypes.hd, index: 1 }, idOf)).toBe(id);
    expect(await controller.withKeyringV2({ type: KeyringType.Hd, index: 1 }, idOf)).toBe(id);
    expect(await controller.withKeyringV2Unsafe({ id }, idOf)).toBe(id);
    expect(await controller.withKeyring({ filter: (_, metadata) => metadata.id === id }, idOf)).toBe(id);
    expect(root.call('KeyringController:getKeyringsByType', KeyringTypes.hd)).toHaveLength(2);
    expect(controller.getKeyringsByType(KeyringTypes.ledger)).toEqual([]);
  });

  it('distinguishes a missing keyring from the errors of an operation', async () => {
    const { controller } = await setUpWallet();
    const missing = await controller.withKeyring({ filter: isMoneyKeyring }, async () => 1).catch((error) => error);
    // The operation's own error also speaks of a missing keyring, but it must reach the caller
    // without being taken for one.
    const thrown = await controller
      .withKeyring({ type: KeyringTypes.hd }, () => Promise.reject(new Error('There is no such keyring')))
      .catch((error) => error);
    expect([missing, thrown].map(isKeyringNotFoundError)).toEqual([true, false]);
  });
});

it('always derives the same money account from a phrase', async () => {
  const { controller, primaryId } = await setUpWallet();
  await controller.addNewKeyring(KeyringTypes.money, { entropySource: primaryId });
  const [, [address] = []] = listAccounts(controller);
  // Users keep money at this address. If this test fails, the change that broke it must not be released.
  expect(address).toBe('0x99ab33B6D7A1bb4E203b38372de9c4988405aAfb');
  // Derives the address a second time with viem alone, so that the fixed address, the path and the
  // keyring are checked against each other.
  expect(mnemonicToAccount(TEST_MNEMONIC, { path: MONEY_DERIVATION_PATH as never }).address).toBe(address);
  await controller.setLocked();
  await controller.submitPassword(PASSWORD);
  // Signs after a lock and an unlock, which shows that the money keyring was rebuilt from the
  // vault. The signature has 65 bytes, hence 130 digits.
  expect(await controller.signPersonalMessage({ from: address!, data: 'hi' })).toMatch(/^0x[0-9a-f]{130}$/);
});

it('signs typed data the same way as an object and as JSON text', async () => {
  const { controller } = await setUpWallet();
  const data = {
    types: { Note: [{ name: 'text', type: 'string' }] },
    primaryType: 'Note',
    domain: {},
    message: { text: 'hi' },
  };
  const [fromRecord, fromText] = await Promise.all(
    [data, JSON.stringify(data)].map((form) => controller.signTypedMessage({ from: FIRST!, data: form }, 'V4')),
  );
  // The same key signs both, so equal signatures mean that the text was parsed into the same typed
  // data before it was hashed.
  expect(fromRecord).toBe(fromText);
});
