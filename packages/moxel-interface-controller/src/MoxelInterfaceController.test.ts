/*
 * Tests the interface controller through its methods, with a test messenger that answers in place
 * of the other controllers. Each call of setUp builds a new controller, so no interfaces carry
 * over, and returns helpers that create an interface or mark one as shown in a dialog. The cases
 * cover how input state is built and kept, which content is refused, what is deleted to make room,
 * who may reach an interface, and what is stored. Limits are reached with real sizes and counts,
 * so a changed limit in the controller also changes the numbers expected here.
 */
import {
  AccountSelector,
  AddressInput,
  AssetSelector,
  Box,
  Checkbox,
  Dropdown,
  Form,
  Input,
  type MoxelElement,
  Option,
  Text,
} from '@nembra/moxel-sdk';
import { type InternalAccount, SolScope } from '@nembra/primitives';
import {
  createSampleAccount,
  sampleAccount,
  sampleSolanaAccount,
  TestRootMessenger,
  type TestRootMessengerOf,
} from '@nembra/test-kit';
import { expect, it, vi } from 'vitest';
import { MoxelInterfaceController, type MoxelInterfaceControllerMessenger } from './index';

const MOXEL = 'npm:@maker/weather';
const STRANGER = 'npm:@maker/stranger';
const SOL = `${SolScope.Mainnet}/slip44:501` as const;
const COIN = `${SolScope.Mainnet}/token:EPjFWdd5AufqSSqeM2qN1xzybapC8G4wEGGkZwyTDt1v` as const;
/**
 * The metadata names MOXEL as the owner, which is what decides whether an account stays on offer
 * under `hideExternalAccounts`.
 */
const ownAccount = createSampleAccount({ id: 'own', metadata: { moxel: { id: MOXEL } } });

/**
 * COIN stands before SOL, so a test can tell a choice of the native asset from a choice of the
 * first one.
 */
function setUp({
  accounts = [sampleAccount, sampleSolanaAccount] as InternalAccount[],
  assets = [COIN, SOL] as const,
} = {}) {
  const root = new TestRootMessenger() as TestRootMessengerOf<MoxelInterfaceControllerMessenger>;
  const acceptRequest = vi.fn(async () => ({}));
  root.answer({
    'PhishingController:testOrigin': () => false,
    'PermissionController:hasPermission': () => false,
    'AccountsController:getAccountByAddress': (address) => accounts.find((account) => account.address === address),
    'AccountsController:getSelectedMultichainAccount': () => accounts[0],
    'AccountsController:listMultichainAccounts': (chainId) =>
      accounts.filter(({ scopes }) => !chainId || scopes.includes(chainId)),
    'MultichainAssetsController:getState': () => ({
      accountsAssets: { [sampleSolanaAccount.id]: [...assets] },
      assetsMetadata: {
        [SOL]: { name: 'Solana', symbol: 'SOL', fungible: true, units: [] },
        [COIN]: { name: 'Dollar', symbol: 'USDC', fungible: true, units: [] },
      },
      allIgnoredAssets: {},
    }),
    'ApprovalController:hasRequest': ({ id, origin }) => id === shown && origin === MOXEL,
    'ApprovalController:acceptRequest': acceptRequest,
  });
  // Read by the `hasRequest` answer above when that is called, not when it is defined. While this
  // is undefined, no interface counts as shown in a dialog, so none can be resolved.
  let shown: string | undefined;
  const controller = new MoxelInterfaceController({
    messenger: root.createChild('MoxelInterfaceController', {
      actions: [
        'PhishingController:testOrigin',
        'PermissionController:hasPermission',
        'AccountsController:getAccountByAddress',
        'AccountsController:getSelectedMultichainAccount',
        'AccountsController:listMultichainAccounts',
        'MultichainAssetsController:getState',
        'ApprovalController:hasRequest',
        'ApprovalController:acceptRequest',
      ],
      events: ['NotificationServicesController:notificationsListUpdated'],
    }),
  });
  // Reads the state back through getInterface, so the tests see what was stored.
  const stateOf = (content: MoxelElement) =>
    controller.getInterface(MOXEL, controller.createInterface(MOXEL, content)).state;
  const show = (id: string) => {
    shown = id;
  };
  return { root, controller, acceptRequest, stateOf, show };
}

// 'city' occurs twice without a clash, because a form has its own set of names.
it('builds the state of the inputs', () => {
  const { stateOf } = setUp();
  const state = stateOf(
    Box({
      children: [
        Form({
          name: 'trip',
          children: Box({ children: [Input({ name: 'city', value: 'Bern' }), Checkbox({ name: '__proto__' })] }),
        }),
        Input({ name: 'city' }),
        Dropdown({
          name: 'unit',
          children: [Option({ value: 'c', children: 'Celsius' }), Option({ value: 'f', children: 'F' })],
        }),
        AddressInput({ name: 'to', chainId: 'eip155:1', value: sampleAccount.address }),
        AccountSelector({ name: 'account', chainIds: [SolScope.Mainnet] }),
        AccountSelector({ name: 'mine', hideExternalAccounts: true }),
        AssetSelector({ name: 'asset', addresses: [`${SolScope.Mainnet}:${sampleSolanaAccount.address}`] }),
      ],
    }),
  );
  // The selected account is the first one, which does not serve Solana, so `account` falls to the
  // Solana account. `mine` is null because MOXEL owns neither account, and `asset` is SOL although
  // COIN is listed first. The form's fields need Object.fromEntries, because `__proto__: false` in
  // an object literal would not create a property.
  expect(state).toEqual({
    trip: Object.fromEntries([
      ['city', 'Bern'],
      ['__proto__', false],
    ]),
    city: null,
    unit: 'c',
    to: `eip155:1:${sampleAccount.address}`,
    account: {
      accountId: sampleSolanaAccount.id,
      addresses: [`${SolScope.Mainnet}:${sampleSolanaAccount.address}`],
    },
    mine: null,
    asset: { asset: SOL, name: 'Solana', symbol: 'SOL' },
  });
  // The selected account is again the first one. MOXEL does not own it, so the selector takes the
  // first owned account from the list.
  const { stateOf: withOwn } = setUp({ accounts: [sampleAccount, ownAccount], assets: [] as never });
  expect(withOwn(AccountSelector({ name: 'mine', hideExternalAccounts: true }))).toMatchObject({
    mine: { accountId: 'own' },
  });
});

// 'é' takes two bytes in UTF-8, so the text alone has 10,000,000 bytes and the JSON around it
// exceeds the limit, although it has only 5,000,000 characters.
it.each<[MoxelElement, string]>([
  [Box({ children: [Input({ name: 'a' }), Checkbox({ name: 'a' })] }), 'Duplicate input or form name: "a".'],
  [Box({ children: [Input({ name: 'a' }), Form({ name: 'a' })] }), 'Duplicate input or form name: "a".'],
  [
    Form({ name: 'a', children: Box({ children: Form({ name: 'b' }) }) }),
    'A form may not stand inside another form: "b".',
  ],
  [AssetSelector({ name: 'a', addresses: ['eip155:1:0x1'] }), 'Could not find account for address: eip155:1:0x1'],
  [Text({ children: 'é'.repeat(5_000_000) }), 'A Moxel UI may not be larger than 10 MB.'],
])('stores nothing for invalid content', (content, reason) => {
  const { controller } = setUp();
  expect(() => controller.createInterface(MOXEL, content)).toThrow(reason);
  // Stays empty because createInterface checks the content and builds its state before it stores
  // anything.
  expect(controller.state.interfaces).toEqual({});
});

it('never deletes a dialog while it waits for the user', () => {
  const { controller, show } = setUp();
  const asked = controller.createInterface(MOXEL, Text({ children: 'Sure?' }));
  show(asked);
  // The waiting dialog is the oldest interface, so it would be the first to go if it counted. Of
  // these 60 the last 50 remain, which makes 51 with the dialog.
  for (let count = 0; count < 60; count++) controller.createInterface(MOXEL, Text({ children: 'Another' }));
  expect(controller.getInterface(MOXEL, asked)).toMatchObject({ moxelId: MOXEL });
  expect(Object.keys(controller.state.interfaces).length).toBeLessThan(60);
});

it("limits each Moxel's storage without affecting other Moxels", () => {
  const { controller } = setUp();
  // One such content is below the limit for a single interface. Two take about 18 MB of the 20 MB
  // that a Moxel may use, and a third would make it 27 MB, so the first is deleted. The 9 MB of
  // the other Moxel are not counted.
  const long = Text({ children: 'x'.repeat(9_000_000) });
  const other = controller.createInterface('npm:other', long);
  const ids = [1, 2, 3].map(() => controller.createInterface(MOXEL, long));
  expect(Object.keys(controller.state.interfaces)).toEqual([other, ...ids.slice(1)]);
});

it("keeps the user's input when the Moxel updates the content, unless that sets another value", () => {
  const { controller } = setUp();
  const id = controller.createInterface(MOXEL, Box({ children: [Input({ name: 'a' }), Input({ name: 'b' })] }), {
    step: 1,
  });
  // After the update below, `a` keeps the typed text because the new content sets no value, `b`
  // becomes 'set', and the new checkbox starts as false. No context is passed, so the first one
  // stays.
  controller.updateInterfaceState(id, { a: 'typed', b: 'typed' });
  controller.updateInterface(
    MOXEL,
    id,
    Box({ children: [Input({ name: 'a' }), Input({ name: 'b', value: 'set' }), Checkbox({ name: 'c' })] }),
  );
  expect(controller.getInterface(MOXEL, id)).toMatchObject({
    state: { a: 'typed', b: 'set', c: false },
    context: { step: 1 },
  });
  // The name is the same but the kind is not. Text does not fit a checkbox, so the default is
  // used, and `b` disappears together with its input.
  controller.updateInterface(MOXEL, id, Checkbox({ name: 'a' }));
  expect(controller.getInterface(MOXEL, id).state).toEqual({ a: false });
});

it("refuses access to another Moxel's interfaces", async () => {
  const { controller, show, acceptRequest } = setUp();
  const id = controller.createInterface(MOXEL, Text({ children: 'Hi' }));
  const refusal = `Interface with id '${id}' not found.`;
  expect(() => controller.getInterface(STRANGER, id)).toThrow(refusal);
  expect(() => controller.updateInterface(STRANGER, id, Text({}))).toThrow(refusal);
  // Objects inherit a property of this name, so a plain lookup by key would find something.
  expect(() => controller.getInterface(MOXEL, 'constructor')).toThrow('not found');
  await expect(controller.resolveInterface(MOXEL, id, true)).rejects.toThrow('No dialog');
  show(id);
  // The dialog is open now, but ownership is checked first, so the stranger gets the same text as
  // for an unknown id.
  await expect(controller.resolveInterface(STRANGER, id, true)).rejects.toThrow(refusal);
  await controller.resolveInterface(MOXEL, id, 'yes');
  expect(acceptRequest).toHaveBeenCalledExactlyOnceWith(id, 'yes');
});

it('stores only the interfaces of notifications, and only while those exist', () => {
  const { root, controller } = setUp();
  // An undefined type gives the default, a dialog.
  const create = (type?: 'Notification') => controller.createInterface(MOXEL, Text({}), undefined, type);
  const [dialog, listed, gone] = [create(), create('Notification'), create('Notification')];
  const { toStored, includeInStateLogs } = controller.metadata.interfaces;
  expect(includeInStateLogs).toBe(false);
  expect(Object.keys(toStored!(controller.state.interfaces) as object)).toEqual([listed, gone]);
  // The second entry names `gone` but has another type, so it does not keep that interface. The
  // dialog is missing from the list and still stays, since the list decides only about interfaces
  // of notifications.
  root.publishAs('NotificationServicesController:notificationsListUpdated', [
    { type: 'moxel', data: { detailedView: { interfaceId: listed } } },
    { type: 'other', data: { detailedView: { interfaceId: gone } } },
  ]);
  expect(Object.keys(controller.state.interfaces)).toEqual([dialog, listed]);
  // Of the 61 dialogs the last 50 remain. `listed` is older than those but does not count towards
  // the limit, which makes 51.
  for (let count = 0; count < 60; count += 1) create();
  expect(Object.keys(controller.state.interfaces)).toHaveLength(51);
  expect(controller.state.interfaces[listed]).toBeDefined();
});
