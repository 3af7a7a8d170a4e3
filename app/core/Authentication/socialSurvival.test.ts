import { type LocalWorld, startLocalWorld } from 'local-world';
import { afterAll, afterEach, beforeAll, beforeEach, describe, expect, it, vi } from 'vitest';
import { AuthenticationType } from '~/constants/authentication';
import { Engine } from '~/core/Engine';
import { clearPhone } from '~/test/clearPhone';
import { type PhoneSnapshot, restoreSnapshot, takeSnapshot } from '~/test/phoneSnapshot';
import { recordWrites, type Snapshot } from '~/test/recordWrites';
import { logInSocially, pointSocialLoginsTo } from '~/test/socialLogin';
import { startWallet } from '~/test/startWallet';
import { Authentication } from './index';

vi.mock('~/core/Encryptor', async (importActual) => {
  const { encryptorFactory } = await importActual<typeof import('~/core/Encryptor')>();
  return { encryptorFactory: () => encryptorFactory(2) };
});

const [OLD, NEW] = ['correct horse', 'battery staple'];
const SOCIAL = { currentAuthType: AuthenticationType.PASSWORD, oauth2Login: true };
const CHANGE = { oldPassword: OLD, newPassword: NEW, authType: AuthenticationType.PASSWORD };
const NOBODY = 'http://127.0.0.1:9';

let world: LocalWorld;
let userId: string;
let people = 0;

beforeAll(async () => {
  world = await startLocalWorld();
});
afterAll(() => world.stop());
beforeEach(async () => {
  userId = `person ${++people}`;
  pointSocialLoginsTo(world.url);
  await clearPhone();
  for (const level of ['log', 'error'] as const) vi.spyOn(console, level).mockReturnValue();
});
afterEach(() => vi.restoreAllMocks());

/** Runs a function in a freshly started app, and returns what the phone has stored afterwards. */
async function inApp(run: () => Promise<unknown>, phone?: PhoneSnapshot): Promise<PhoneSnapshot> {
  if (phone) await restoreSnapshot(phone);
  const { stop } = await startWallet();
  try {
    await run();
  } finally {
    await stop();
  }
  return takeSnapshot();
}

/** Drops snapshots whose writes touch neither keys nor tokens: they cannot change what opens. */
function withoutIdleWrites(snapshots: Snapshot[]): Snapshot[] {
  const keysOf = ({ files, secrets }: Snapshot) => {
    const vaults = files.filter(([name]) => /Keyring|Seedless|VAULT/.test(name));
    return JSON.stringify([vaults.sort(), secrets.sort()]);
  };
  return snapshots.filter((snapshot, place) => place === 0 || keysOf(snapshot) !== keysOf(snapshots[place - 1]!));
}

const listAccounts = () => Engine.context.KeyringController.getAccounts();
const create = async (password: string) => {
  await logInSocially(world.url, userId);
  await Authentication.newWalletAndKeychain(password, SOCIAL);
};
const restore = async (password: string) => {
  await logInSocially(world.url, userId);
  await Authentication.newWalletAndRehydrate(password, SOCIAL);
};

/** Simulates so many password changes that no link leads back to the old password. */
function loseLinks(): void {
  const { fetch } = globalThis;
  vi.spyOn(globalThis, 'fetch').mockImplementation(async (url, init) =>
    String(url).endsWith('/list-links') ? Response.json({ links: [] }) : fetch(url, init),
  );
}

/** Tries the passwords on a phone in the given state, and returns the one that opens it and its accounts. */
async function open(phone: PhoneSnapshot, passwords: string[]): Promise<{ password?: string; accounts: string[] }> {
  const found: { password?: string; accounts: string[] } = { accounts: [] };
  await inApp(async () => {
    for (const password of Engine.context.KeyringController.state.vault ? passwords : []) {
      const isOpen = await Authentication.unlockWallet({ password }).then(
        () => true,
        () => false,
      );
      if (!isOpen) continue;
      Object.assign(found, { password, accounts: await listAccounts() });
      return;
    }
  }, phone);
  return found;
}

describe('ended between any two writes', () => {
  it('a creation leaves a wallet that opens, or none and the login brings it back', async () => {
    let accounts: string[] = [];
    const snapshots = await recordWrites(async () => {
      await create(OLD);
      accounts = await listAccounts();
    });
    const outcomes = new Set<string>();
    for (const snapshot of withoutIdleWrites(snapshots)) {
      const opened = await open(snapshot, [OLD]);
      outcomes.add(opened.password ?? 'none');
      if (opened.password) expect(opened.accounts, snapshot.after).toEqual(accounts);
      else {
        const again = async () => {
          // Another login also works.
          expect(Engine.context.SeedlessOnboardingController.state.vault).toBeUndefined();
          await restore(OLD);
          expect(await listAccounts(), snapshot.after).toEqual(accounts);
        };
        await inApp(again, snapshot);
      }
    }
    expect(outcomes).toEqual(new Set(['none', OLD]));
  });

  it.each([
    { what: 'a change of the password', isSync: false },
    { what: 'a sync of the password', isSync: true },
    { what: 'a rebuild after too many changes', isSync: true, isTooFar: true },
    { what: 'a rebuild after a change that was cut off', isSync: true, isCutOff: true },
  ])('$what leaves a password that opens', async ({ isSync, isTooFar, isCutOff }) => {
    let accounts: string[] = [];
    const phone = await inApp(async () => {
      await create(OLD);
      accounts = await listAccounts();
      // Simulates an app that is killed before the backup vault has the new key.
      if (isCutOff) await Engine.context.KeyringController.changePassword(OLD);
    });
    if (isSync) {
      await clearPhone();
      await inApp(async () => {
        await restore(OLD);
        await Authentication.changePassword(CHANGE);
      });
    }
    if (isTooFar) loseLinks();
    await restoreSnapshot(phone);
    const snapshots = await recordWrites(async () => {
      await Authentication.unlockWallet({ password: isSync ? NEW : OLD });
      if (!isSync) await Authentication.changePassword(CHANGE);
    });
    for (const snapshot of withoutIdleWrites(snapshots)) {
      pointSocialLoginsTo(NOBODY);
      expect((await open(snapshot, [OLD, NEW])).accounts, `offline after ${snapshot.after}`).toEqual(accounts);
      pointSocialLoginsTo(world.url);
      expect(await open(snapshot, [OLD, NEW]), snapshot.after).toEqual({ password: NEW, accounts });
    }
    pointSocialLoginsTo(NOBODY);
    expect(await open(snapshots.at(-1)!, [OLD])).toEqual({ accounts: [] });
  });
});

describe('cut off from the network', () => {
  /** The request with this number still arrives, but its answer and all later requests are lost. */
  function cutAt(request: number): { wasCut(): boolean; mend(): void } {
    let sent = 0;
    const { fetch } = globalThis;
    const spy = vi.spyOn(globalThis, 'fetch').mockImplementation(async (url, init) => {
      if (!/key-network|social-auth/.test(String(url)) || String(url).includes('/control/')) return fetch(url, init);
      sent += 1;
      if (sent === request) await (await fetch(url, init)).arrayBuffer();
      if (sent >= request) throw new TypeError('Network request failed');
      return fetch(url, init);
    });
    return { wasCut: () => sent >= request, mend: () => spy.mockRestore() };
  }

  it('during a change, a known password opens and the next attempt completes', async () => {
    for (let request = 1, isCut = true; isCut; request++) {
      userId = `person ${++people}`;
      await clearPhone();
      let accounts: string[] = [];
      const left = await inApp(async () => {
        await create(OLD);
        accounts = await listAccounts();
        const cut = cutAt(request);
        await Authentication.changePassword(CHANGE).catch(() => undefined);
        isCut = cut.wasCut();
        cut.mend();
      });
      const opened = await open(left, [OLD, NEW]);
      expect(opened.accounts, `cut at request ${request}`).toEqual(accounts);
      await inApp(async () => {
        const oldPassword = opened.password!;
        await Authentication.unlockWallet({ password: oldPassword });
        await Authentication.changePassword({ ...CHANGE, oldPassword, newPassword: 'the third' });
        expect(await listAccounts()).toEqual(accounts);
      }, left);
    }
  });

  it('during a creation, nothing is half made and the next attempt completes', async () => {
    for (let request = 1, isCut = true; isCut; request++) {
      userId = `person ${++people}`;
      await clearPhone();
      await inApp(async () => {
        await logInSocially(world.url, userId);
        const cut = cutAt(request);
        const isMade = await Authentication.newWalletAndKeychain(OLD, SOCIAL).then(
          () => true,
          () => false,
        );
        isCut = cut.wasCut();
        cut.mend();
        if (!isMade) {
          expect(Engine.context.KeyringController.state.vault, `cut at request ${request}`).toBeUndefined();
          await Authentication.newWalletAndKeychain(OLD, SOCIAL);
        }
        const phrase = await Authentication.revealSRP(OLD);
        await Authentication.lockApp();
        await Authentication.unlockWallet({ password: OLD });
        // The phone and the backup have the same phrase.
        const [primary] = await Engine.context.SeedlessOnboardingController.fetchAllSecretData();
        expect(primary?.data).toEqual(await Engine.context.KeyringController.exportSeedPhrase({ password: OLD }));
        expect(phrase.split(' ')).toHaveLength(12);
      });
    }
  });
});
