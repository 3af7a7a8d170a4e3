/*
 * Tests the insights controller and the routing service on a root messenger that answers for the
 * other controllers. In the insights tests, requests to Moxels stay pending until the test calls
 * the stored resolver, so it decides when and in which order answers arrive. The routing tests
 * replace the keyring and the Moxel with mocks and check which of them a dapp's request reaches.
 * Both helpers build a fresh set of objects, so no state passes from one test to the next.
 */
import { HandlerType, type MoxelRecord, type MoxelRpcRequest } from '@nembra/moxel-utils';
import type { Permission, Permissions } from '@nembra/permission-controller';
import { type InternalAccount, type Json, SolScope } from '@nembra/primitives';
import { sampleSolanaAccount, TestRootMessenger, type TestRootMessengerOf } from '@nembra/test-kit';
import type { TransactionMeta } from '@nembra/transaction-controller';
import { expect, it, vi } from 'vitest';
import {
  MoxelInsightsController,
  type MoxelInsightsControllerMessenger,
  MultichainRoutingService,
  type MultichainRoutingServiceMessenger,
} from './index';

const moxel = (id: string) => ({ id }) as MoxelRecord;
/**
 * Keyed by permission name, the way permissions are looked up, so the results of two calls can be
 * spread into one object.
 */
const holding = (name: string, caveats: Permission['caveats'] = null): Permissions => ({
  [name]: { id: '1', parentCapability: name, invoker: 'npm:a', caveats, date: 0 },
});

function startInsights() {
  const root = new TestRootMessenger() as TestRootMessengerOf<MoxelInsightsControllerMessenger>;
  const asked: MoxelRpcRequest[] = [];
  // Holds resolvers under keys such as "npm:a onTransaction". A second request with the same Moxel
  // and handler would replace the first resolver.
  const answers = new Map<string, (answer: unknown) => void>();
  const deleteInterface = vi.fn();
  root.answer({
    'MoxelController:getRunnableMoxels': () => [moxel('npm:a'), moxel('npm:b'), moxel('npm:idle')],
    'PermissionController:getPermissions': (id) => {
      // This Moxel can run but holds no permission, so it must not appear among the requests.
      if (id === 'npm:idle') return undefined;
      // Both other Moxels may see transactions and signatures, but only npm:a may learn the origin
      // of a transaction.
      const allowed = id === 'npm:a';
      return {
        ...holding('endowment:transaction-insight', [{ type: 'transactionOrigin', value: allowed }]),
        ...holding('endowment:signature-insight'),
      };
    },
    'MoxelController:handleRequest': (request) => {
      asked.push(request);
      return new Promise((resolve) => answers.set(`${request.moxelId} ${request.handler}`, resolve));
    },
    'MoxelInterfaceController:deleteInterface': deleteInterface,
  });
  const controller = new MoxelInsightsController({
    messenger: root.createChild('MoxelInsightsController', {
      actions: [
        'MoxelController:getRunnableMoxels',
        'MoxelController:handleRequest',
        'PermissionController:getPermissions',
        'MoxelInterfaceController:deleteInterface',
      ],
      events: [
        'TransactionController:unapprovedTransactionAdded',
        'TransactionController:transactionStatusUpdated',
        'SignatureController:stateChange',
      ],
    }),
  });
  const transaction = {
    id: 'tx',
    chainId: '0x89',
    txParams: { to: '0x1' },
    origin: 'https://site.example',
    status: 'unapproved',
  } as unknown as TransactionMeta;
  // Publishes the full set of open signature requests, not a difference. An id that is left out
  // counts as finished, and a call without ids ends them all.
  const changeSignatures = (...ids: string[]) => {
    const requests = ids.map((id) => ({ id, type: 'personal_sign', messageParams: { from: '0x1', data: '0x02' } }));
    root.publishAs(
      'SignatureController:stateChange',
      { signatureRequests: Object.fromEntries(requests.map((request) => [request.id, request])) } as never,
      [],
    );
  };
  return { root, controller, asked, answers, deleteInterface, transaction, changeSignatures };
}

it('asks every Moxel about a transaction, and sends each only what its permission allows', async () => {
  const { root, controller, asked, answers, transaction } = startInsights();
  root.publishAs('TransactionController:unapprovedTransactionAdded', transaction);
  // The chain id 0x89 is 137 in decimal, so the Moxels get it as eip155:137.
  const params = { transaction: { to: '0x1' }, chainId: 'eip155:137' };
  expect(asked.map(({ moxelId, origin, request }) => [moxelId, origin, request.params])).toEqual([
    ['npm:a', 'nembra', { ...params, transactionOrigin: 'https://site.example' }],
    ['npm:b', 'nembra', { ...params, transactionOrigin: null }],
  ]);
  // Only npm:a answers, so the entry of npm:b must stay as it was, still loading. The state
  // changes after the promise has resolved, hence the wait.
  answers.get('npm:a onTransaction')!({ id: 'warning', severity: 'critical' });
  await vi.waitFor(() => expect(controller.state.insights.tx!['npm:a']!.loading).toBe(false));
  expect(controller.state.insights.tx).toEqual({
    'npm:a': { moxelId: 'npm:a', loading: false, interfaceId: 'warning', severity: 'critical' },
    'npm:b': { moxelId: 'npm:b', loading: true },
  });
});

it('keeps the warning for an open transaction while signature requests come and go', async () => {
  const { root, controller, asked, answers, deleteInterface, transaction, changeSignatures } = startInsights();
  root.publishAs('TransactionController:unapprovedTransactionAdded', transaction);
  answers.get('npm:a onTransaction')!({ id: 'warning' });
  await vi.waitFor(() => expect(controller.state.insights.tx!['npm:a']!.interfaceId).toBe('warning'));
  changeSignatures('sign');
  changeSignatures('sign');
  // The same request is published twice, but npm:a and npm:b are asked once each. Asking again on
  // the second change would make four.
  expect(asked.filter(({ handler }) => handler === HandlerType.OnSignature)).toHaveLength(2);
  // The transaction's id is missing from the signature list as well, yet its entry must survive
  // the clean-up of "sign".
  changeSignatures();
  expect(Object.keys(controller.state.insights)).toEqual(['tx']);

  // Ends the transaction while npm:b is still loading; both entries must go, not just the answered
  // one.
  root.publishAs('TransactionController:transactionStatusUpdated', {
    transactionMeta: { ...transaction, status: 'rejected' } as TransactionMeta,
  });
  expect(controller.state.insights).toEqual({});
  // The interface of a late answer must be deleted, as nothing else would do so.
  answers.get('npm:b onTransaction')!({ id: 'late' });
  // "warning" was stored and goes when the transaction ends; "late" follows once its answer
  // arrives. The signature requests were never answered, so they add no call.
  await vi.waitFor(() => expect(deleteInterface.mock.calls).toEqual([['warning'], ['late']]));
  expect(controller.state.insights).toEqual({});
});

function startRouting() {
  const root = new TestRootMessenger() as TestRootMessengerOf<MultichainRoutingServiceMessenger>;
  // The id differs from the address, so the tests can tell that the service turns one into the
  // other.
  const account = (address: string, moxelId: string): InternalAccount => ({
    ...sampleSolanaAccount,
    id: `id of ${address}`,
    address,
    methods: ['signMessage'],
    metadata: { ...sampleSolanaAccount.metadata, moxel: { id: moxelId } },
  });
  const handleRequest = vi.fn(async (_request: MoxelRpcRequest) => 'from the chain');
  // The account "stopped" belongs to npm:blocked, which is not among the runnable Moxels. The
  // protocol permission covers the single method getBalance on Solana mainnet.
  root.answer({
    'AccountsController:listMultichainAccounts': () => [
      account('first', 'npm:a'),
      account('second', 'npm:a'),
      account('stopped', 'npm:blocked'),
    ],
    'MoxelController:getRunnableMoxels': () => [moxel('npm:a')],
    'PermissionController:getPermissions': () =>
      holding('endowment:protocol', [
        { type: 'protocolScopes', value: { [SolScope.Mainnet]: { methods: ['getBalance'] } } },
      ]),
    'MoxelController:handleRequest': handleRequest,
  });
  const submitRequest = vi.fn(async () => ({ pending: false, result: 'signed' }));
  new MultichainRoutingService({
    messenger: root.createChild('MultichainRoutingService', {
      actions: [
        'AccountsController:listMultichainAccounts',
        'MoxelController:getRunnableMoxels',
        'MoxelController:handleRequest',
        'PermissionController:getPermissions',
      ],
    }),
    withMoxelKeyring: (operation) => operation({ keyring: { submitRequest } }),
  });
  const claim = vi.fn();
  // A connected address is the scope and the address joined by a colon. By default the dapp is
  // connected to "second" alone.
  const ask = (method: string, params?: Json, connectedAddresses = [`${SolScope.Mainnet}:second`]) =>
    root.call('MultichainRoutingService:handleRequest', {
      claim,
      connectedAddresses,
      origin: 'https://site.example',
      scope: SolScope.Mainnet,
      request: { method, params },
    });
  return { root, ask, claim, submitRequest, handleRequest };
}

it('lets a dapp sign only with its connected accounts', async () => {
  const { ask, submitRequest } = startRouting();
  // The request names no account. "first" comes earlier in the list but is not connected, so the
  // service must pass it over and pick "second".
  expect(await ask('signMessage', { message: 'Hi' })).toBe('signed');
  expect(submitRequest).toHaveBeenCalledWith(expect.objectContaining({ account: 'id of second' }));
  // "first" could sign but is not connected; "stopped" is not connected either, and its Moxel
  // cannot run. Naming an account must not get round the connection.
  for (const address of ['first', 'stopped']) {
    await expect(ask('signMessage', { account: { address } })).rejects.toMatchObject({ code: 4100 });
  }
  await expect(ask('signMessage', {}, [])).rejects.toMatchObject({ code: 4100 });
  // The one call is the successful signature above, so the three refused requests never reached
  // the keyring.
  expect(submitRequest).toHaveBeenCalledTimes(1);
});

it('sends other requests to the Moxel that serves the chain', async () => {
  const { root, ask, claim, handleRequest } = startRouting();
  // The accounts list only signMessage among their methods, so getBalance goes to the Moxel
  // through its protocol permission.
  expect(await ask('getBalance')).toBe('from the chain');
  // Dialogs that the Moxel opens meanwhile belong to the dapp's request.
  expect(claim).toHaveBeenCalledWith('npm:a');
  expect(handleRequest.mock.calls[0]![0]).toMatchObject({ moxelId: 'npm:a', handler: HandlerType.OnProtocolRequest });
  // Neither an account nor the permission names this method, so the error is JSON-RPC's "method
  // not found".
  await expect(ask('sendEverything')).rejects.toMatchObject({ code: -32601 });
  // Lists "first" too, since this action is not tied to a dapp's connection. "stopped" is missing
  // because its Moxel cannot run.
  expect(root.call('MultichainRoutingService:getSupportedAccounts', SolScope.Mainnet)).toEqual(['first', 'second']);
  expect(root.call('MultichainRoutingService:isSupportedScope', 'bip122:000000000019d6689c085ae165831e93')).toBe(false);
});
