import { AccountImportStrategy } from '@nembra/keyring-controller';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { AuthenticationType } from '~/constants/authentication';
import { Engine } from '~/core/Engine';
import { flushPersistence } from '~/store/persistence';
import { clearPhone } from '~/test/clearPhone';
import { failEachWrite } from '~/test/failWrites';
import { type PhoneSnapshot, restoreSnapshot, takeSnapshot } from '~/test/phoneSnapshot';
import { recordWrites } from '~/test/recordWrites';
import { startWallet } from '~/test/startWallet';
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

/** Starts on what a killed process has left, and tells what opens and what is inside. */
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
    // Without a vault, nobody may be asked for its password.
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

it('a password change says what holds after the next start, whichever write fails', async () => {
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
