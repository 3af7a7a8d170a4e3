/*
 * Runs a `MultiMoxelKeyring` against a fake messenger and mocked app callbacks. Each test builds
 * its own set with `start`, feeds the keyring the messages that a Moxel would send, and then
 * checks which accounts and Moxels it still holds. Account records come from `account`, so that a
 * test can name the same account again by its digit alone.
 */
import { KeyringEvent, KeyringRpcMethod } from '@nembra/keyring-records';
import type { MoxelRecord, MoxelRpcRequest } from '@nembra/moxel-utils';
import { type Json, type KeyringAccount, SolAccountType, SolScope } from '@nembra/primitives';
import { TestRootMessenger, type TestRootMessengerOf } from '@nembra/test-kit';
import { expect, it, vi } from 'vitest';
import { type MoxelKeyringMessenger, MultiMoxelKeyring, type MultiMoxelKeyringCallbacks } from './index';

const [KEEPER, OTHER] = ['npm:keeper', 'npm:other'];
/**
 * The digit sets both the id and the last letter of the address: `account(1)` has the id
 * `00000001-…` and an address that ends in B. Only 0 to 7 have a letter.
 */
const account = (digit: number): KeyringAccount => ({
  id: `0000000${digit}-1111-4111-8111-111111111111`,
  type: SolAccountType.DataAccount,
  address: `7EcDhSYGxXyscszYEp35KHN8vvw3svAuLKTzXwCFLt${'ABCDEFGH'[digit]}`,
  scopes: [SolScope.Mainnet],
  methods: ['signMessage'],
  options: {},
});

/**
 * Each call makes a separate messenger, set of mocks and keyring, so two calls share nothing.
 */
function start() {
  const root = new TestRootMessenger() as TestRootMessengerOf<MoxelKeyringMessenger>;
  const asked: string[] = [];
  root.answer({
    'MoxelController:getMoxel': (id) =>
      ({
        id,
        manifest: { proposedName: id, initialPermissions: { 'endowment:keyring': {} } },
      }) as unknown as MoxelRecord,
    'MoxelController:isMinimumPlatformVersion': () => true,
    'MoxelController:handleRequest': async ({ moxelId, request: { method } }: MoxelRpcRequest) => {
      asked.push(`${moxelId} ${method}`);
      // The result of a submitted request is the id of the Moxel that got it, so the answer shows
      // where the request went.
      return method === KeyringRpcMethod.SubmitRequest ? { pending: false, result: moxelId } : null;
    },
  });
  const callbacks = {
    addAccount: vi.fn<MultiMoxelKeyringCallbacks['addAccount']>(async ({ decide, created }) => {
      // `decide` must come first: `created` resolves only after an acceptance, and waiting for it
      // before would never end.
      decide(true);
      await created;
    }),
    removeAccount: vi.fn(async () => {}),
    saveState: vi.fn(async () => {}),
    redirectUser: vi.fn(async () => {}),
    addressExists: vi.fn(async () => false),
  };
  const messenger = root.createChild('MoxelKeyring', {
    actions: ['MoxelController:getMoxel', 'MoxelController:handleRequest', 'MoxelController:isMinimumPlatformVersion'],
  }) as unknown as MoxelKeyringMessenger;
  const keyring = new MultiMoxelKeyring({ messenger, callbacks });
  const offer = (moxelId: string, offered: KeyringAccount) =>
    keyring.handleKeyringMoxelMessage(moxelId, {
      method: KeyringEvent.AccountCreated,
      params: { account: offered as unknown as Json },
    });
  return { keyring, callbacks, asked, offer };
}

it("sends requests, selections and removals to the account's Moxel, also after a restart", async () => {
  const first = start();
  await first.offer(KEEPER!, account(0));
  await first.offer(OTHER!, account(1));
  // The second set stands for the restarted app. It knows only what `serialize` hands over.
  const { keyring } = start();
  await keyring.deserialize(await first.keyring.serialize());
  // A missing state must leave the restored accounts as they are.
  await keyring.deserialize(undefined);
  expect((await keyring.getAccounts()).map(({ address, metadata }) => [address, metadata.moxel?.id])).toEqual([
    [account(0).address, KEEPER],
    [account(1).address, OTHER],
  ]);
  const request = { origin: 'https://dapp.example', method: 'signMessage', scope: SolScope.Mainnet };
  expect(await keyring.submitRequest({ ...request, account: account(1).id })).toBe(OTHER);
  await expect(keyring.submitRequest({ ...request, account: account(2).id })).rejects.toThrow('unknown account ID');

  // Nobody holds `account(2)`, so its id must reach neither Moxel.
  await keyring.setSelectedAccounts([account(1).id, account(2).id]);
  const readSelected = (moxelId: string) =>
    keyring.handleKeyringMoxelMessage(moxelId, { method: 'getSelectedAccounts', params: {} });
  expect([await readSelected(KEEPER!), await readSelected(OTHER!)]).toEqual([[], [account(1).id]]);

  // This was the only account of `KEEPER`, so its keyring goes too, while `OTHER` keeps its own.
  await keyring.removeAccount(account(0).address);
  expect([keyring.hasMoxelId(KEEPER!), keyring.hasMoxelId(OTHER!)]).toEqual([false, true]);
  await expect(keyring.resolveAccountAddress(KEEPER!, SolScope.Mainnet, {})).rejects.toThrow('unknown Moxel ID');
});

it('lists only Moxels with accounts, and refuses a duplicate account', async () => {
  const { keyring, callbacks, offer } = start();
  const update = { method: KeyringEvent.AccountDeleted, params: { id: account(0).id } };
  // Only an offer creates a keyring, so a deletion for a Moxel without one is refused.
  await expect(keyring.handleKeyringMoxelMessage(KEEPER!, update)).rejects.toThrow('unknown moxel keyring');
  // Only the next address check reports a duplicate. The same offer succeeds further down.
  callbacks.addressExists.mockResolvedValueOnce(true);
  await expect(offer(KEEPER!, account(0))).rejects.toThrow(`Account address '${account(0).address}' already exists`);
  expect(keyring.hasMoxelId(KEEPER!)).toBe(false);

  await offer(KEEPER!, account(0));
  // The address check passes here, so it is the id, already held for `KEEPER`, that stops the
  // second Moxel.
  await expect(offer(OTHER!, account(0))).rejects.toThrow(`Account '${account(0).id}' already exists`);
  expect(keyring.hasMoxelId(OTHER!)).toBe(false);
  // With other upper and lower case it is a different address, which may also be in this wallet.
  const changed = { ...account(0), address: account(0).address.replace('7Ec', '7EC') } as unknown as Json;
  const change = { method: KeyringEvent.AccountUpdated, params: { account: changed } };
  await expect(keyring.handleKeyringMoxelMessage(KEEPER!, change)).rejects.toThrow('Cannot change address');
});

it("never lets a Moxel add its account to the user's recovery phrase, at creation or later", async () => {
  const { keyring, offer } = start();
  const entropy = { type: 'mnemonic', id: 'phrase', derivationPath: "m/84'/0'/0'", groupIndex: 0 };
  // `color` is an ordinary option and must survive, which shows that the options are filtered and
  // not simply emptied.
  const options = { color: 'red', entropy, entropySource: 'phrase', index: 0, derivationPath: entropy.derivationPath };
  const readOptions = async () => (await keyring.getAccounts()).map((held) => held.options);
  await offer(KEEPER!, { ...account(0), options } as KeyringAccount);
  expect(await readOptions()).toEqual([{ color: 'red' }]);
  // An update takes another path than an offer, so the same options are sent again for the account
  // that is now held.
  const params = { account: { ...account(0), options } as unknown as Json };
  await keyring.handleKeyringMoxelMessage(KEEPER!, { method: KeyringEvent.AccountUpdated, params });
  expect(await readOptions()).toEqual([{ color: 'red' }]);
});

it('keeps an account that is accepted after another one of the same Moxel was refused', async () => {
  const { keyring, callbacks, offer } = start();
  // Replaced by the real resolver once the first offer reaches `addAccount`.
  let accept = () => {};
  callbacks.addAccount.mockImplementationOnce(async ({ decide, created }) => {
    await new Promise<void>((resolve) => (accept = resolve));
    decide(true);
    await created;
  });
  const slow = offer(KEEPER!, account(0));
  // Without this wait, `accept` could still be the empty function, and the first offer would never
  // go on.
  await vi.waitFor(() => expect(callbacks.addAccount).toHaveBeenCalled());
  callbacks.addAccount.mockImplementationOnce(async ({ decide }) => decide(false));
  // This offer ends while the first is undecided and the keyring is empty. Removing the keyring
  // now would lose the first account.
  await offer(KEEPER!, account(1));
  accept();
  await slow;
  expect((await keyring.getAccounts()).map(({ id }) => id)).toEqual([account(0).id]);
});
