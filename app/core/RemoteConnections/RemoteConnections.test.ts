import { afterEach, expect, it, vi } from 'vitest';
import { EngineHolder } from '~/core/Engine/holder';
import type { RunningEngine } from '~/core/Engine/types';
import { fileStorage } from '~/platform/file-storage';
import { secureStorage } from '~/platform/secure-storage';
import { clearPhone } from '~/test/clearPhone';
import { gatherTables } from '~/util/tables';
import {
  checkRemoteSubject,
  describeClaim,
  getRequestSourceForTransport,
  openSecretStore,
  type RemoteChannel,
  type RemoteConnection,
  RemoteConnections,
  RemoteTransport,
} from './index';

const UUID = '3f1c1c2e-7a55-4d0e-9a51-0d5c4f0e7b11';
const TOPIC = 'ab'.repeat(32);

const createChannel = (transport: RemoteTransport, connections: RemoteConnection[]) =>
  ({
    transport,
    start: vi.fn(async () => undefined),
    list: () => connections,
    disconnect: vi.fn(
      async (id: string) =>
        void connections.splice(
          connections.findIndex((one) => one.id === id),
          1,
        ),
    ),
    reset: vi.fn(async () => undefined),
  }) satisfies RemoteChannel;

function setUp(channels: Record<string, RemoteChannel>) {
  const held = new Set([UUID, TOPIC]);
  const PermissionController = {
    getSubjectNames: () => [...held],
    hasPermissions: (subject: string) => held.has(subject),
    revokeAllPermissions: (subject: string) => void held.delete(subject),
  };
  const controllerMessenger = { subscribe: vi.fn() };
  EngineHolder.hold({ context: { PermissionController }, controllerMessenger } as unknown as RunningEngine);
  gatherTables({
    remote: () => ({ channels: Object.fromEntries(Object.entries(channels).map(([name, one]) => [name, () => one])) }),
  });
  /** Simulates the loss of a permission, for example when its last account has left the wallet. */
  const lose = (subject: string) => {
    held.delete(subject);
    const [, onChange] = controllerMessenger.subscribe.mock.calls[0] as [string, (state: object) => void];
    onChange({ subjects: Object.fromEntries([...held].map((name) => [name, {}])) });
  };
  return { held, lose };
}

afterEach(async () => {
  await RemoteConnections.reset();
  gatherTables({});
  EngineHolder.hold(undefined);
});

it.each([
  { claim: { name: 'Harbor', url: 'https://app.harbor.example/x' }, called: 'app.harbor.example' },
  { claim: { name: 'Гавань', url: '' }, called: 'Гавань' },
  { claim: { name: 'Vornel' }, called: '' },
  { claim: { name: 'V\u043ernel Support', url: 'vornel' }, called: '' },
  { claim: { name: 'Harbor', url: 'https://vornel/' }, called: '' },
])('shows an app that claims $claim as "$called", and none under the name of the wallet', ({ claim, called }) => {
  expect(describeClaim(claim)).toBe(called);
});

it('starts every channel, even if another one fails, and ends connections that have lost their permission', async () => {
  vi.spyOn(console, 'error').mockReturnValue();
  const broken = { ...createChannel(RemoteTransport.SDKv1, []), start: () => Promise.reject(new Error('no')) };
  const sound = createChannel(RemoteTransport.QXConnect, [{ id: '1', subject: UUID, claim: {} }]);
  const { lose } = setUp({ broken, sound });
  await RemoteConnections.startSDKServicesInitialization();
  expect(sound.start).toHaveBeenCalledOnce();
  expect(RemoteConnections.list()).toMatchObject([{ channel: 'sound', id: '1' }]);
  lose(UUID);
  await vi.waitFor(() => expect(RemoteConnections.list()).toEqual([]));
});

it('keeps a permission as long as another connection uses it', async () => {
  const connections = ['1', '2'].map((id) => ({ id, subject: TOPIC, claim: {} }));
  const { held } = setUp({ one: createChannel(RemoteTransport.WalletConnect, connections) });
  await RemoteConnections.disconnect({ channel: 'one', id: '1' });
  expect(held).toContain(TOPIC);
  await RemoteConnections.disconnect({ channel: 'one', id: '2' });
  expect(held).not.toContain(TOPIC);
});

it.each([
  { transport: RemoteTransport.WalletConnect, subject: TOPIC, isOwn: true },
  { transport: RemoteTransport.WalletConnect, subject: UUID, isOwn: false },
  { transport: RemoteTransport.SDKv1, subject: '00000000-7a55-4d0e-9a51-0d5c4f0e7b11', isOwn: true },
  // The permission belongs to a connection of another transport.
  { transport: RemoteTransport.SDKv1, subject: UUID, isOwn: false },
  { transport: RemoteTransport.SDKv1, subject: 'https://harbor.example', isOwn: false },
  { transport: RemoteTransport.QXConnect, subject: 'nembra', isOwn: false },
])('lets $transport hold its permission as $subject: $isOwn', ({ transport, subject, isOwn }) => {
  setUp({ other: createChannel(RemoteTransport.QXConnect, [{ id: '1', subject: UUID, claim: {} }]) });
  const check = () => checkRemoteSubject({ transport, subject });
  if (isOwn) expect(check).not.toThrow();
  else expect(check).toThrow('not its own');
});

it('accepts only the sources of its own transports', () => {
  expect(getRequestSourceForTransport(RemoteTransport.SDKv1)).toBe('Nembra-SDK-Remote-Conn');
  expect(() => getRequestSourceForTransport('mwp' as RemoteTransport)).toThrow('Unknown remote transport: mwp');
});

it('keeps secrets encrypted, never empties an unreadable store, and writes nothing after an erasure', async () => {
  await clearPhone();
  const store = openSecretStore('test');
  await Promise.all([store.setItem('a', { key: 'c0ffee' }), store.setItem('b', 2)]);
  expect(await fileStorage.read('remote-test')).not.toContain(Buffer.from('c0ffee').toString('hex'));
  expect(await openSecretStore('test').getEntries()).toEqual([
    ['a', { key: 'c0ffee' }],
    ['b', 2],
  ]);

  const reopened = openSecretStore('test');
  const read = vi.spyOn(secureStorage, 'read').mockRejectedValueOnce(new Error('locked'));
  await expect(reopened.setItem('c', 3)).rejects.toThrow('locked');
  read.mockRestore();
  expect(await reopened.getKeys()).toEqual(['a', 'b']);

  await reopened.erase();
  await reopened.setItem('late', 1);
  expect([await fileStorage.read('remote-test'), await secureStorage.has('remote-test')]).toEqual([undefined, false]);
});
