import { AccountImportStrategy } from '@nembra/keyring-controller';
import { TEST_MNEMONIC } from '@nembra/test-kit';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { addToHistory } from '~/actions/browser';
import { onNavigationReady } from '~/actions/navigation';
import { toggleBasicFunctionality } from '~/actions/settings';
import { AuthenticationType } from '~/constants/authentication';
import { Engine } from '~/core/Engine';
import { importNewSecretRecoveryPhrase } from '~/core/Wallets';
import { flushPersistence } from '~/store/persistence';
import { walletServices } from '~/store/sagas/services';
import { startStore } from '~/store/sagas/startStore';
import { clearPhone } from '~/test/clearPhone';
import { endEngine } from '~/test/endEngine';
import { failEachWrite } from '~/test/failWrites';
import { type PhoneSnapshot, restoreSnapshot, takeSnapshot } from '~/test/phoneSnapshot';
import { recordWrites } from '~/test/recordWrites';
import { startWallet } from '~/test/startWallet';
import { startWalletWithoutFile } from '~/test/startWalletWithoutFile';
import { Authentication } from './index';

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
});
afterEach(() => vi.restoreAllMocks());

/** Starts the app on what a killed process has left, and returns what opens and which accounts it has. */
async function openAgain(
  snapshot: PhoneSnapshot,
): Promise<{ hasWallet: boolean; isExpected: boolean; accounts: string[] }> {
  await restoreSnapshot(snapshot);
  const { store, stop } = await startWallet();
  const hasWallet = Boolean(Engine.context.KeyringController.state.vault);
  const isExpected = store.getState().user.existingUser;
  for (const password of hasWallet ? [OLD, NEW] : []) {
    await Authentication.unlockWallet({ password }).catch(() => undefined);
  }
  const accounts = await Engine.context.KeyringController.getAccounts();
  await stop();
  return { hasWallet, isExpected, accounts };
}

it('a first run killed between any two writes leaves no wallet and no trace of one, or one that opens', async () => {
  let accounts: string[] = [];
  const snapshots = await recordWrites(async () => {
    await Authentication.newWalletAndKeychain(OLD, { currentAuthType: BIOMETRIC });
    accounts = await Engine.context.KeyringController.getAccounts();
  });
  const outcomes = [];
  for (const snapshot of snapshots) {
    const { hasWallet, isExpected, accounts: found } = await openAgain(snapshot);
    // Without a vault, the user must not be asked for its password.
    expect(hasWallet || !isExpected, snapshot.after).toBe(true);
    expect(found, snapshot.after).toEqual(hasWallet ? accounts : []);
    outcomes.push(hasWallet);
  }
  expect(new Set(outcomes)).toEqual(new Set([false, true]));
});

it.each([
  {
    what: 'a password change',
    change: () => Authentication.changePassword({ oldPassword: OLD, newPassword: NEW, authType: BIOMETRIC }),
    added: 0,
  },
  {
    what: 'an import',
    change: async () => {
      const { KeyringController } = Engine.context;
      await KeyringController.importAccountWithStrategy(AccountImportStrategy.privateKey, ['01'.repeat(32)]);
      await flushPersistence('KeyringController');
    },
    added: 1,
  },
])('$what killed between any two writes leaves a wallet that opens, with every account', async ({ change, added }) => {
  const first = await startWallet();
  await Authentication.newWalletAndKeychain(OLD, { currentAuthType: BIOMETRIC });
  const before = await Engine.context.KeyringController.getAccounts();
  await first.stop();

  let after: string[] = [];
  const snapshots = await recordWrites(async () => {
    await Authentication.unlockWallet({ password: OLD });
    await change();
    after = await Engine.context.KeyringController.getAccounts();
  });
  expect(after).toHaveLength(before.length + added);
  for (const snapshot of snapshots) {
    const { accounts } = await openAgain(snapshot);
    expect([before, after], snapshot.after).toContainEqual(accounts);
  }
  expect((await openAgain(snapshots.at(-1)!)).accounts).toEqual(after);
  expect(snapshots.length).toBeGreaterThan(3);
});

it('a deletion killed between any two writes leaves the whole wallet, or a phone that begins anew', async () => {
  const first = await startWallet();
  await Authentication.newWalletAndKeychain(OLD, { currentAuthType: BIOMETRIC });
  await first.stop();
  const snapshots = await recordWrites(async () => {
    await Authentication.unlockWallet({ password: OLD });
    await Authentication.deleteWallet();
  });
  for (const snapshot of snapshots) {
    const { hasWallet, isExpected, accounts } = await openAgain(snapshot);
    expect([accounts.length, hasWallet || !isExpected], snapshot.after).toEqual([hasWallet ? 1 : 0, true]);
  }
  expect((await openAgain(snapshots.at(-1)!)).hasWallet).toBe(false);
});

it('a first run reports what is true after the next start, whichever write fails', async () => {
  let accounts: string[] = [];
  const runs = await failEachWrite(await takeSnapshot(), async () => {
    try {
      await Authentication.newWalletAndKeychain(OLD, { currentAuthType: BIOMETRIC });
      accounts = await Engine.context.KeyringController.getAccounts();
    } catch (error) {
      // The setup screen also does this.
      await Authentication.deleteWallet().catch(() => undefined);
      throw error;
    }
  });
  for (const { failed, isDone, phone } of runs) {
    const found = await openAgain(phone);
    expect([found.hasWallet, found.accounts.length], failed).toEqual([isDone, isDone ? 1 : 0]);
  }
  expect(accounts).toHaveLength(1);
  expect(new Set(runs.map(({ isDone }) => isDone))).toEqual(new Set([true, false]));
  // There is a run for each write, which takes a busy machine minutes.
}, 300_000);

it.each([
  { what: 'key', add: () => Authentication.importAccountFromPrivateKey('01'.repeat(32), {}) },
  { what: 'phrase', add: () => importNewSecretRecoveryPhrase(TEST_MNEMONIC) },
])('an imported $what is there after the next start, or the import has failed', async ({ add }) => {
  const first = await startWallet();
  await Authentication.newWalletAndKeychain(OLD, { currentAuthType: BIOMETRIC });
  await first.stop();
  const runs = await failEachWrite(await takeSnapshot(), async () => {
    await Authentication.unlockWallet({ password: OLD });
    await add();
  });
  for (const { failed, isDone, phone } of runs) {
    expect((await openAgain(phone)).accounts, failed).toHaveLength(isDone ? 2 : 1);
  }
  expect(new Set(runs.map(({ isDone }) => isDone))).toEqual(new Set([true, false]));
});

it('a password change reports what is true after the next start, whichever write fails', async () => {
  const first = await startWallet();
  await Authentication.newWalletAndKeychain(OLD, { currentAuthType: BIOMETRIC });
  await first.stop();
  const runs = await failEachWrite(await takeSnapshot(), async () => {
    await Authentication.unlockWallet({ password: OLD });
    await Authentication.changePassword({ oldPassword: OLD, newPassword: NEW, authType: BIOMETRIC });
  });
  for (const { failed, isDone, phone } of runs) {
    await restoreSnapshot(phone);
    const { stop } = await startWallet();
    const opens = (password: string) =>
      Authentication.unlockWallet({ password }).then(
        () => true,
        () => false,
      );
    expect([await opens(isDone ? OLD : NEW), await opens(isDone ? NEW : OLD)], failed).toEqual([false, true]);
    await stop();
  }
  expect(new Set(runs.map(({ isDone }) => isDone))).toEqual(new Set([true, false]));
});

describe('a forgotten password that is replaced after a fingerprint', () => {
  const replace = async () => {
    await Authentication.unlockWallet();
    await Authentication.changePassword({ oldPassword: OLD, newPassword: NEW, authType: BIOMETRIC });
  };

  beforeEach(async () => {
    const first = await startWallet();
    await Authentication.newWalletAndKeychain(OLD, { currentAuthType: BIOMETRIC });
    await first.stop();
  });

  /** Lists what opens the wallet after the next start, for users who do not know the old password. */
  async function listWaysIn(phone: PhoneSnapshot): Promise<string[]> {
    await restoreSnapshot(phone);
    const { stop } = await startWallet();
    const ways = [];
    for (const [name, options] of Object.entries({ fingerprint: {}, [NEW]: { password: NEW } })) {
      const opened = await Authentication.unlockWallet(options).then(
        () => [name],
        () => [],
      );
      ways.push(...opened);
      await Authentication.lockApp({ reset: false, navigateToLogin: false });
    }
    // A fingerprint that opens nothing is not offered again.
    expect((await Authentication.getType()).currentAuthType === BIOMETRIC).toBe(ways.includes('fingerprint'));
    await stop();
    return ways;
  }

  it('leaves a way in if the app is killed between any two writes', async () => {
    for (const snapshot of await recordWrites(replace)) {
      expect(await listWaysIn(snapshot), snapshot.after).not.toEqual([]);
    }
  });

  it('leaves the fingerprint if a write fails and the change is reported as failed', async () => {
    for (const { failed, isDone, phone } of await failEachWrite(await takeSnapshot(), replace)) {
      expect(await listWaysIn(phone), failed).toContain(isDone ? NEW : 'fingerprint');
    }
  });

  it('leaves the fingerprint if the wallet is locked meanwhile', async () => {
    const { stop } = await startWallet();
    await Authentication.unlockWallet();
    const change = Authentication.changePassword({ oldPassword: OLD, newPassword: NEW, authType: BIOMETRIC });
    await Authentication.lockApp({ reset: false, navigateToLogin: false });
    await expect(change).rejects.toThrow('locked');
    await stop();
    expect(await listWaysIn(await takeSnapshot())).toEqual(['fingerprint']);
  });
});

describe('an erasing', () => {
  const TRACE = 'Ada of the old wallet';
  const listTraces = ({ files }: PhoneSnapshot) =>
    files.flatMap(([name, text]) => (text.includes(TRACE) ? [name] : []));

  async function createWalletWithTraces(): Promise<PhoneSnapshot> {
    const { store, stop } = await startWallet();
    await Authentication.newWalletAndKeychain(OLD, { currentAuthType: BIOMETRIC });
    Engine.context.AddressBookController.set(`0x${'a1'.repeat(20)}`, TRACE, '0x1');
    store.dispatch(addToHistory({ url: 'https://example.com', name: TRACE }));
    store.dispatch(toggleBasicFunctionality(false));
    await stop();
    const phone = await takeSnapshot();
    expect(listTraces(phone)).toEqual(['persist-AddressBookController', 'persist-root']);
    return phone;
  }

  it('leaves nothing, or the whole wallet and reports that, whichever write fails', async () => {
    const runs = await failEachWrite(await createWalletWithTraces(), () => Authentication.deleteWallet());
    for (const { failed, isDone, phone } of runs) {
      const { hasWallet, isExpected } = await openAgain(phone);
      expect([hasWallet, isExpected], failed).toEqual(isDone ? [false, false] : [hasWallet, hasWallet]);
      if (isDone) expect(listTraces(phone), failed).toEqual([]);
    }
    expect(runs.some(({ isDone }) => isDone)).toBe(true);
  });

  it('that was cut off between any two writes is finished by the next start, or the whole wallet is there', async () => {
    vi.stubGlobal('requestAnimationFrame', (callback: () => void) => setTimeout(callback));
    const phone = await createWalletWithTraces();
    const snapshots = await recordWrites(() => Authentication.deleteWallet());
    const outcomes = new Set<boolean>();
    for (const snapshot of [{ ...phone, after: 'nothing' }, ...snapshots]) {
      await restoreSnapshot(snapshot);
      const { store, stop } = startStore(walletServices);
      store.dispatch(onNavigationReady());
      await vi.waitUntil(() => store.getState().user.appServicesReady, 10_000);
      const hasWallet = Boolean(Engine.context.KeyringController.state.vault);
      await endEngine();
      await stop();
      if (!hasWallet) expect(listTraces(await takeSnapshot()), snapshot.after).toEqual([]);
      outcomes.add(hasWallet);
    }
    expect(outcomes).toEqual(new Set([true, false]));
  });

  it.each(['persist-AddressBookController', 'persist-root'])(
    'in a run that could not read %s takes that file too',
    async (name) => {
      await createWalletWithTraces();
      const { store, stop } = await startWalletWithoutFile(name);
      // The owner may have switched outside services off.
      expect(store.getState().settings.basicFunctionalityEnabled).toBe(false);
      await Authentication.deleteWallet();
      await stop();
      expect(listTraces(await takeSnapshot())).toEqual([]);
      const next = await startWallet();
      expect(next.store.getState().user.existingUser).toBe(false);
      expect(next.store.getState().settings.basicFunctionalityEnabled).toBe(name === 'persist-root');
      await next.stop();
    },
  );
});
