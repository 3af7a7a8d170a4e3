/*
 * Runs the account service with a real keyring controller and real Moxel keyrings; the Moxel
 * itself is a table of answers by RPC method. With capabilities, a test calls ensureReady to get a
 * keyring and then has the wallet ask the Moxel for accounts. Without them, the Moxel follows the
 * older protocol and reports its accounts through messages to the service. The methods called on
 * the Moxel are recorded, so tests can also prove that it was left alone.
 */
import {
  AccountCreationType,
  createLocalKeyringBuilders,
  createLocalKeyringV2Builders,
  KeyringController,
  type KeyringControllerState,
  mnemonicPhraseToBytes,
} from '@nembra/keyring-controller';
import { KeyringEvent, KeyringRpcMethod } from '@nembra/keyring-records';
import {
  isMoxelKeyringV1Adapter,
  MoxelKeyring,
  type MoxelKeyringCallbacks,
  type MoxelKeyringMessenger,
  MoxelKeyringV1Adapter,
} from '@nembra/moxel-keyring';
import type { MoxelRecord, MoxelRpcRequest } from '@nembra/moxel-utils';
import {
  EthAccountType,
  EthMethod,
  type Json,
  type KeyringAccount,
  SolAccountType,
  SolScope,
} from '@nembra/primitives';
import { TEST_MNEMONIC, TestRootMessenger, type TestRootMessengerOf } from '@nembra/test-kit';
import { createEncryptor } from '@nembra/vault-encryptor';
import { expect, it, vi } from 'vitest';
import { crypto } from '~/platform/crypto';
import { MoxelAccountService, type MoxelAccountServiceMessenger } from './index';

const MOXEL = 'npm:keeper';
const PASSWORD = 'correct horse';
const SOL = `${SolScope.Mainnet}/slip44:501` as const;
/**
 * Gives a well-formed version 4 UUID for a single digit; a longer number would make the first
 * group too long.
 */
const uuid = (digit: number) => `0000000${digit}-1111-4111-8111-111111111111`;

/**
 * The digit sets both the id and the last character of the address. Only 0 to 7 have a letter, so
 * a higher digit would put "undefined" into the address.
 */
const solana = (digit: number): KeyringAccount => ({
  id: uuid(digit),
  type: SolAccountType.DataAccount,
  address: `7EcDhSYGxXyscszYEp35KHN8vvw3svAuLKTzXwCFLt${'ABCDEFGH'[digit]}`,
  scopes: [SolScope.Mainnet],
  methods: ['signMessage'],
  options: {},
});
/**
 * Takes its id from solana(7), so reports about it use uuid(7). The address is in mixed case on
 * purpose, as the keyring is expected to hold it in lower case.
 */
const ethereum: KeyringAccount = {
  ...solana(7),
  type: EthAccountType.Eoa,
  address: '0x90F79bf6EB2c4f870365E785982E1f101E93b906',
  methods: [EthMethod.PersonalSign],
};
/**
 * Both ends belong to the range: range(0) asks for index 0 alone, and range(1) for 0 and 1.
 */
const range = (to: number) => ({
  type: AccountCreationType.Bip44DeriveIndexRange,
  entropySource: 'phrase',
  range: { from: 0, to },
});

type Answer = (params: Record<string, Json>) => unknown;

async function startWallet({
  state,
  capabilities = { scopes: [SolScope.Mainnet], bip44: { deriveIndexRange: true } },
}: {
  state?: Partial<KeyringControllerState>;
  capabilities?: Json;
} = {}) {
  const root = new TestRootMessenger() as TestRootMessengerOf<MoxelAccountServiceMessenger>;
  const asked: string[] = [];
  // Other methods have no default answer, so a call that a test did not prepare for rejects.
  const answers: Record<string, Answer> = { [KeyringRpcMethod.ListAccounts]: () => [] };
  // Null capabilities leave the key out of the manifest, which makes this a Moxel of the older
  // protocol. Leaving the option out gives the default capabilities instead. The list can be
  // replaced later, so that a test can take the Moxel away.
  let moxels: MoxelRecord[] = [
    {
      id: MOXEL,
      manifest: {
        initialPermissions: {
          'endowment:keyring': { allowedOrigins: ['https://keeper.example'], ...(capabilities && { capabilities }) },
        },
      },
    } as unknown as MoxelRecord,
  ];
  root.answer({
    'AccountTreeController:getSelectedAccountGroup': () => '' as never,
    'MoxelController:getMoxel': (id) => moxels.find((moxel) => moxel.id === id),
    'MoxelController:getRunnableMoxels': () => moxels,
    'MoxelController:getState': () => ({ isReady: true }) as never,
    'MoxelController:isMinimumPlatformVersion': () => true,
    'MoxelController:handleRequest': async ({ request: { method, params } }: MoxelRpcRequest) => {
      // Recorded before the answer is looked up, so calls that fail or never finish are counted
      // too.
      asked.push(method);
      return answers[method]!((params ?? {}) as Record<string, Json>);
    },
    'PermissionController:getPermissions': () =>
      ({ 'endowment:assets': { caveats: [{ type: 'chainIds', value: [SolScope.Mainnet] }] } }) as never,
  });
  // Some callbacks use the controller that is declared further down. That works because they run
  // only after it has been created.
  const callbacks = {
    addAccount: vi.fn<MoxelKeyringCallbacks['addAccount']>(async ({ decide, created }) => {
      // The decision must come before the wait, since whether the account is created depends on
      // it.
      decide(true);
      await created;
    }),
    removeAccount: vi.fn<MoxelKeyringCallbacks['removeAccount']>(async ({ address }) =>
      controller.removeAccount(address),
    ),
    saveState: vi.fn(() => controller.persistAllKeyrings()),
    redirectUser: vi.fn(async () => {}),
    assertAccountCanBeUsed: vi.fn(async () => {}),
  };
  const messenger = root.createChild('MoxelKeyring', {
    actions: ['MoxelController:getMoxel', 'MoxelController:handleRequest', 'MoxelController:isMinimumPlatformVersion'],
  }) as unknown as MoxelKeyringMessenger;
  // The controller's older builder gets the keyring inside an adapter, and the V2 builder below
  // unwraps that same adapter, so both views work on one keyring.
  const build = () =>
    new MoxelKeyringV1Adapter(new MoxelKeyring({ messenger, callbacks }), { createRequestId: crypto.randomUuid });
  // The seed callback rejects, so a test that came to need a seed would fail with "unused". The
  // low iteration count keeps key derivation quick in tests.
  const controller: KeyringController = new KeyringController({
    messenger: root.createChild('KeyringController') as never,
    state,
    encryptor: createEncryptor({ crypto, derivationOptions: { algorithm: 'PBKDF2', params: { iterations: 2 } } }),
    crypto,
    keyringBuilders: [
      ...createLocalKeyringBuilders({ crypto, getSeed: () => Promise.reject(new Error('unused')) }),
      Object.assign(build, { type: 'moxel' }),
    ],
    keyringV2Builders: [
      ...createLocalKeyringV2Builders(),
      Object.assign(
        (keyring: unknown) => (isMoxelKeyringV1Adapter(keyring) ? keyring.unwrap() : (undefined as never)),
        {
          type: 'moxel',
        },
      ),
    ],
  });
  const service = new MoxelAccountService({
    messenger: root.createChild('MoxelAccountService', {
      actions: [
        'AccountTreeController:getSelectedAccountGroup',
        'KeyringController:getState',
        'KeyringController:withController',
        'KeyringController:withKeyringV2Unsafe',
        'MoxelController:getRunnableMoxels',
        'MoxelController:getState',
        'MoxelController:handleRequest',
        'PermissionController:getPermissions',
      ],
      events: [
        'AccountTreeController:selectedAccountGroupChange',
        'KeyringController:unlock',
        'MoxelController:moxelUninstalled',
      ],
    }),
    config: { moxelPlatformWatcher: { ensureOnboardingComplete: async () => {} } },
  });
  // A given state must hold a vault made with the same password; without one, a new vault is made
  // from the test phrase.
  if (state) await controller.submitPassword(PASSWORD);
  else await controller.createNewVaultAndRestore(PASSWORD, mnemonicPhraseToBytes(TEST_MNEMONIC));
  return {
    root,
    controller,
    service,
    asked,
    answers,
    callbacks,
    removeMoxel: () => {
      moxels = [];
    },
    // Goes straight to the controller and needs an existing Moxel keyring, so tests call
    // ensureReady first.
    create: (to = 0) => controller.withKeyringV2({ type: 'moxel' }, ({ keyring }) => keyring.createAccounts(range(to))),
    // Undefined means that there is no Moxel keyring, while an empty list means a keyring without
    // accounts.
    listHeld: () => controller.state.keyrings.find(({ type }) => type === 'moxel')?.accounts,
    tell: (method: string, params: Json) => service.handleKeyringMoxelMessage(MOXEL, { method, params }),
  };
}

it("creates a Moxel's keyring only once, and keeps its accounts when the Moxel is missing", async () => {
  const { controller, service, answers, create, listHeld } = await startWallet();
  // Both calls start before a keyring exists. If each checked and then created on its own, the
  // wallet would end up with two.
  await Promise.all([service.ensureReady(MOXEL), service.ensureReady(MOXEL)]);
  expect(controller.state.keyrings.map(({ type }) => type)).toEqual(['HD Key Tree', 'moxel']);
  // The answer is out of order on purpose: the accounts must be returned and held in the Moxel's
  // order, not sorted by index.
  answers[KeyringRpcMethod.CreateAccounts] = () => [solana(1), solana(0)];
  expect(await create(1)).toEqual([solana(1), solana(0)]);
  const { vault } = controller.state;
  const held = listHeld();
  expect(held).toEqual([solana(1).address, solana(0).address]);

  await controller.setLocked();
  // Only the encrypted vault is handed over, so the accounts of the second wallet must come from
  // what the first one stored.
  const restarted = await startWallet({ state: { vault } });
  restarted.removeMoxel();
  expect(restarted.listHeld()).toEqual(held);
  // Unlocking the wallet must not call the Moxel.
  expect(restarted.asked).toEqual([]);
});

it('removes the accounts of a removed Moxel without calling it', async () => {
  const { root, service, answers, asked, create, listHeld } = await startWallet();
  await service.ensureReady(MOXEL);
  answers[KeyringRpcMethod.CreateAccounts] = () => [solana(0)];
  await create();
  root.publishAs('MoxelController:moxelUninstalled', { id: MOXEL } as never);
  // The service reacts to the event asynchronously, hence the wait. The keyring itself stays, with
  // an empty list.
  await vi.waitFor(() => expect(listHeld()).toEqual([]));
  expect(asked).not.toContain(KeyringRpcMethod.DeleteAccount);
});

it('adds all accounts that a Moxel creates, or none', async () => {
  const { service, asked, answers, create, listHeld } = await startWallet();
  await service.ensureReady(MOXEL);
  answers[KeyringRpcMethod.CreateAccounts] = () => [solana(0)];
  await create();
  const deleted: Json[] = [];
  answers[KeyringRpcMethod.DeleteAccount] = ({ id }) => deleted.push(id!);
  // solana(0) is already held, solana(1) is new, and the third account has its own id but the
  // address of solana(1). That clash must fail the whole batch.
  answers[KeyringRpcMethod.CreateAccounts] = () => [solana(0), solana(1), { ...solana(2), address: solana(1).address }];
  await expect(create(2)).rejects.toThrow(`Account '${uuid(2)}' is already part of this batch`);
  expect(listHeld()).toEqual([solana(0).address]);
  // The Moxel must delete the two accounts that the wallet refused, but not uuid(0), which the
  // wallet held before this batch.
  expect(deleted).toEqual([uuid(1), uuid(2)]);
  expect(asked).toContain(KeyringRpcMethod.DeleteAccount);
});

it('locks while a Moxel is creating an account, and ignores its late answer', async () => {
  const { controller, service, answers, create, listHeld } = await startWallet();
  await service.ensureReady(MOXEL);
  let answer: (accounts: KeyringAccount[]) => void = () => {};
  answers[KeyringRpcMethod.CreateAccounts] = () => new Promise((resolve) => (answer = resolve));
  const creation = create();
  // The rejection can come while the test still awaits the lock. Without a handler by then, it
  // would count as unhandled.
  creation.catch(() => {});
  // The placeholder takes no parameter and a promise's resolve function takes one, so a length of
  // 1 shows that the request has reached the Moxel.
  await vi.waitFor(() => expect(answer.length).toBe(1));
  await controller.setLocked();
  // Locking must cut the creation short; waiting for the Moxel would let it keep the wallet open.
  await expect(creation).rejects.toThrow('no more time');
  answer([solana(0)]);
  await controller.submitPassword(PASSWORD);
  // The account from the late answer must show up neither in memory nor in the vault that was just
  // opened.
  expect(listHeld()).toEqual([]);
});

it('accepts from a Moxel only reports about its own accounts, on its own chains', async () => {
  const { root, controller, service, answers, create, tell } = await startWallet();
  await service.ensureReady(MOXEL);
  answers[KeyringRpcMethod.CreateAccounts] = () => [solana(0)];
  await create();
  const heard = vi.fn();
  root.subscribe('MoxelAccountService:accountBalancesUpdated', heard);
  const own = { amount: '2', unit: 'SOL' };
  // Three balances, of which one may pass: the held account's SOL. The second is on a chain
  // outside the Moxel's scopes, and the third is for an account that the wallet does not hold.
  const balances = { [uuid(0)]: { [SOL]: own, 'eip155:1/slip44:60': own }, [uuid(5)]: { [SOL]: own } } as Json;
  await tell(KeyringEvent.AccountBalancesUpdated, { balances });
  expect(heard).toHaveBeenCalledWith({ balances: { [uuid(0)]: { [SOL]: own } } });
  await controller.setLocked();
  // While the wallet is locked, the report gets a null answer instead of an error, and the count
  // below shows that nothing was published.
  expect(await tell(KeyringEvent.AccountBalancesUpdated, { balances })).toBeNull();
  expect(heard).toHaveBeenCalledTimes(1);
});

it('serves a Moxel that reports its accounts itself and answers later', async () => {
  const { controller, service, answers, callbacks, listHeld, tell } = await startWallet({ capabilities: null });
  await tell(KeyringEvent.AccountCreated, { account: ethereum as unknown as Json, accountNameSuggestion: 'Keeper' });
  // No ensureReady was needed: the report itself led to the keyring. The address is held in lower
  // case.
  expect(listHeld()).toEqual([ethereum.address.toLowerCase()]);
  // The account was reported before.
  await tell(KeyringEvent.AccountCreated, { account: ethereum as unknown as Json });
  expect(callbacks.addAccount).toHaveBeenCalledTimes(1);

  // Collects the request ids that the wallet sends, since the Moxel must name them when it
  // approves or rejects later.
  const ids: string[] = [];
  answers[KeyringRpcMethod.SubmitRequest] = ({ id }) => {
    ids.push(id as string);
    return { pending: true, redirect: { url: 'https://keeper.example/sign', message: 'Go on there' } };
  };
  // Not awaited here, because the Moxel answers "pending" and the signature settles only with the
  // approval below.
  const signature = controller.signPersonalMessage({ from: ethereum.address, data: '0x01' });
  await vi.waitFor(() => expect(callbacks.redirectUser).toHaveBeenCalled());
  await tell(KeyringEvent.RequestApproved, { id: ids[0]!, result: '0xabcd' });
  expect(await signature).toBe('0xabcd');
  // The first approval has used up the request, so the same id cannot settle anything again.
  await expect(tell(KeyringEvent.RequestApproved, { id: ids[0]!, result: '0xabcd' })).rejects.toThrow('not found');

  const refused = controller.signPersonalMessage({ from: ethereum.address, data: '0x01' });
  refused.catch(() => {});
  // The count includes the redirect of the first signature, so the second one makes two.
  await vi.waitFor(() => expect(callbacks.redirectUser).toHaveBeenCalledTimes(2));
  await tell(KeyringEvent.RequestRejected, { id: ids[1]! });
  await expect(refused).rejects.toThrow('Request rejected by user or moxel.');

  answers[KeyringRpcMethod.SubmitRequest] = () => ({ pending: true, redirect: { url: 'https://elsewhere.example' } });
  await expect(controller.signPersonalMessage({ from: ethereum.address, data: '0x01' })).rejects.toThrow(
    "Redirect URL domain 'https://elsewhere.example' is not an allowed origin",
  );

  // The Moxel reports the removal while the wallet's own request to delete the account is running.
  answers[KeyringRpcMethod.DeleteAccount] = ({ id }) => tell(KeyringEvent.AccountDeleted, { id: id! });
  // The removal waits for the Moxel's answer, and that answer waits for the report. If the report
  // had to wait for the removal, this line would never finish.
  await controller.removeAccount(ethereum.address);
  expect(listHeld()).toEqual([]);
  // The account is already gone; a report about an unknown account must resolve quietly.
  await service.handleKeyringMoxelMessage(MOXEL, { method: KeyringEvent.AccountDeleted, params: { id: uuid(7) } });
});

it('accepts an account that the Moxel reports again while the user is asked about it', async () => {
  const { callbacks, listHeld, tell } = await startWallet({ capabilities: null });
  const report = () => tell(KeyringEvent.AccountCreated, { account: ethereum as unknown as Json });
  // Fails once an account is held. The outer report must therefore recognise its own account
  // instead of taking it for a conflict.
  callbacks.assertAccountCanBeUsed.mockImplementation(async () => {
    if (listHeld()?.length) throw new Error('Already exists');
  });
  // Applies to the outer report only. The inner one uses the default callback, which accepts at
  // once, so the account is already stored when the outer decision is made.
  callbacks.addAccount.mockImplementationOnce(async ({ decide, created }) => {
    await report();
    decide(true);
    await created;
  });
  await report();
  expect(listHeld()).toHaveLength(1);
});

it('adds no account that could not be stored, that the user declined, or that was added elsewhere meanwhile', async () => {
  const { answers, callbacks, listHeld, tell } = await startWallet({ capabilities: null });
  const deleted = vi.fn(() => null);
  answers[KeyringRpcMethod.DeleteAccount] = deleted;
  const account = ethereum as unknown as Json;
  // A refusal is not an error: the message resolves and the keyring stays empty.
  callbacks.addAccount.mockImplementationOnce(async ({ decide }) => decide(false));
  await tell(KeyringEvent.AccountCreated, { account });
  expect(listHeld()).toEqual([]);
  // One report is checked twice. The first check passes and the second fails, as when the same
  // account was added elsewhere while the user was deciding.
  callbacks.assertAccountCanBeUsed.mockResolvedValueOnce().mockRejectedValueOnce(new Error('Already exists'));
  await expect(tell(KeyringEvent.AccountCreated, { account })).rejects.toThrow('Already exists');
  expect(listHeld()).toEqual([]);
  // Here the user accepts but saving fails, so the account must also be taken out of memory again.
  callbacks.saveState.mockRejectedValueOnce(new Error('The disk is full'));
  await expect(tell(KeyringEvent.AccountCreated, { account })).rejects.toThrow('The disk is full');
  // The Moxel is told to delete the account too; otherwise it would keep one that the wallet does
  // not hold.
  expect(deleted).toHaveBeenCalledWith({ id: ethereum.id });
  expect(listHeld()).toEqual([]);
});
