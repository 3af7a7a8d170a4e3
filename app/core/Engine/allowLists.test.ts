import { type AnyMessenger, Messenger, type RootMessenger } from '@nembra/controller-host';
import { expect, it } from 'vitest';
import { MESSENGER_CLIENTS } from './messengerClients';
import { defaultConfigurations } from './walletClients';

type Factory = (parent: RootMessenger) => AnyMessenger;

const factories: [name: string, factory: Factory][] = [
  ...Object.values(defaultConfigurations).map(({ name, getMessenger }) => [name, getMessenger] as [string, Factory]),
  ...Object.entries(MESSENGER_CLIENTS).flatMap(([name, { getMessenger, getInitMessenger }]) => [
    [name, getMessenger] as [string, Factory],
    ...(getInitMessenger ? [[`${name} while it is built`, getInitMessenger] as [string, Factory]] : []),
  ]),
];

// The actions that would do the most harm, and one more that is foreign to the clients that own these.
const PRECIOUS = [
  'KeyringController:exportSeedPhrase',
  'KeyringController:exportAccount',
  'ApprovalController:acceptRequest',
];

class RecordingRoot extends Messenger<'Root'> {
  readonly given: string[] = [];

  override delegate(request: Parameters<RootMessenger['delegate']>[0]): void {
    this.given.push(...(request.actions ?? []));
    super.delegate(request);
  }
}

it.each(factories)('%s is refused what its allow-list does not name', (name, getMessenger) => {
  const root = new RecordingRoot({ namespace: 'Root' });
  const messenger = getMessenger(root);
  const foreign = PRECIOUS.filter((type) => !type.startsWith(`${name}:`) && !root.given.includes(type));
  expect(foreign).not.toEqual([]);
  for (const type of foreign) expect(() => messenger.call(type)).toThrow(`may not use the action ${type}`);
  // Allowed actions fail only because this test registers no handlers.
  for (const type of root.given) expect(() => messenger.call(type)).toThrow('has not been registered');
});
