/*
 * Tests the message bus: who may use which names, and how events reach their subscribers. `setUp`
 * joins a vault, which owns the names, and a guest, which owns none of them, to the bus of a root
 * messenger. The first tests follow delegation and its withdrawal, the others selectors, one-time
 * subscriptions, errors and order. Events are delivered synchronously, so most checks can follow
 * directly after `publish`.
 */
import { describe, expect, it, vi } from 'vitest';
import { type ActionsOf, type EventsOf, Messenger } from './index';

type VaultActions = ActionsOf<'Vault', { open(password: string): string; close(): void }>;
type VaultEvents = EventsOf<'Vault', { changed: [state: { count: number }]; moved: [id: string, place: number] }>;
type GuestMessenger = Messenger<'Guest', VaultActions, VaultEvents>;

function setUp() {
  const captureException = vi.fn();
  const root = new Messenger<'Root', VaultActions, VaultEvents>({ namespace: 'Root', captureException });
  const vault: Messenger<'Vault', VaultActions, VaultEvents> = new Messenger({ namespace: 'Vault', parent: root });
  const guest: GuestMessenger = new Messenger({ namespace: 'Guest', parent: root });
  return { root, vault, guest, captureException };
}

describe('Messenger', () => {
  it('reaches only delegated names, and owners that are created later', () => {
    const { root, vault, guest } = setUp();
    // Possible before the vault has a handler, because delegation checks only whether the root
    // reaches the name. The call below therefore fails on the missing handler, not on permission.
    root.delegate({ messenger: guest, actions: ['Vault:open'] });
    expect(() => guest.call('Vault:open', 'secret')).toThrow('A handler for Vault:open has not been registered');

    vault.registerMethodActionHandlers({ open: (password) => password.toUpperCase(), close: () => undefined }, [
      'open',
      'close',
    ]);
    expect(guest.call('Vault:open', 'secret')).toBe('SECRET');
    expect(() => guest.call('Vault:close')).toThrow('Guest may not use the action Vault:close');
    expect(() => guest.subscribe('Vault:changed', vi.fn())).toThrow('Guest may not use the event Vault:changed');
    // A messenger can pass on only what it reaches itself.
    expect(() => guest.delegate({ messenger: vault, actions: ['Vault:close'] })).toThrow('Guest may not use');
    // @ts-expect-error a guest cannot speak for the vault
    expect(() => guest.publish('Vault:moved', 'a', 1)).toThrow('Vault:moved does not belong to Guest');
  });

  it('revokes delegated names with their subscriptions, and delegates between separate buses', () => {
    const { root, vault } = setUp();
    // Has no parent and so its own bus; the delegated names lead from it to the root's bus.
    const route: Messenger<'Route', VaultActions, VaultEvents> = new Messenger({ namespace: 'Route' });
    const capabilities = { actions: ['Vault:close'], events: ['Vault:moved'] } as const;
    const handler = vi.fn();
    vault.registerActionHandler('Vault:close', vi.fn());
    root.delegate({ messenger: route, ...capabilities });
    route.subscribe('Vault:moved', handler);
    route.call('Vault:close');
    vault.publish('Vault:moved', 'a', 1);
    expect(handler).toHaveBeenCalledExactlyOnceWith('a', 1);

    root.revoke({ messenger: route, ...capabilities });
    vault.publish('Vault:moved', 'a', 2);
    expect(handler).toHaveBeenCalledOnce();
    // With the grant gone, the name is looked up on the route's own bus, which has no handler for
    // it.
    expect(() => route.call('Vault:close')).toThrow();
    expect(() => route.unsubscribe('Vault:moved', handler)).not.toThrow();
  });

  it('calls subscribers with a selector only when the selected value changes', () => {
    const { root, vault } = setUp();
    const handler = vi.fn();
    vault.registerInitialEventPayload('Vault:changed', () => [{ count: 1 }]);
    root.subscribe('Vault:changed', handler, (state) => state.count);
    // The initial payload sets the previous value to 1, so the first event changes nothing. Then 2
    // is reported with 1 before it, the repeated 2 is skipped, and 3 is reported with 2 before it.
    for (const count of [1, 2, 2, 3]) vault.publish('Vault:changed', { count });
    expect(handler.mock.calls).toEqual([
      [2, 1],
      [3, 2],
    ]);
    // Takes the original handler; the selector is not needed to find the subscription.
    root.unsubscribe('Vault:changed', handler);
    vault.publish('Vault:changed', { count: 4 });
    expect(handler).toHaveBeenCalledTimes(2);
  });

  it('runs a one-time subscription for the first payload that meets the criteria', async () => {
    const { root, vault } = setUp();
    const handler = vi.fn();
    // Subscribes at once, not when awaited, so it receives "a", the first event of the loop.
    const next = root.waitUntil('Vault:moved');
    root.subscribeOnceIf('Vault:moved', handler, (id) => id === 'b');
    // The second "b" finds no subscription, since the first one ended it before the handler ran.
    for (const id of ['a', 'b', 'b']) vault.publish('Vault:moved', id, 1);
    expect(handler).toHaveBeenCalledExactlyOnceWith('b', 1);
    expect(await next).toEqual(['a', 1]);
  });

  it('reports a subscriber that throws, and still calls the others', async () => {
    const { root, vault, captureException } = setUp();
    const other = vi.fn();
    root.subscribe('Vault:moved', () => {
      throw new Error('at once');
    });
    root.subscribe('Vault:moved', async () => {
      throw new Error('later');
    });
    root.subscribe('Vault:moved', other);
    vault.publish('Vault:moved', 'a', 1);
    // The rejection of the async subscriber is caught in a microtask, so its error is reported
    // only after this wait.
    await Promise.resolve();
    expect(other).toHaveBeenCalledOnce();
    expect(captureException.mock.calls.map(([error]) => error.message)).toEqual(['at once', 'later']);
  });

  it('delivers an event that a subscriber causes after the current one, to all in the same order', () => {
    const { root, vault } = setUp();
    const heard: number[] = [];
    root.subscribe('Vault:moved', (id, place) => {
      // Publishes while the first event is still being delivered. The new payload waits in the
      // queue; delivered at once, it would reach the second subscriber first, and `heard` would be
      // [2, 1].
      if (place === 1) vault.publish('Vault:moved', id, 2);
    });
    root.subscribe('Vault:moved', (_id, place) => heard.push(place));
    vault.publish('Vault:moved', 'a', 1);
    expect(heard).toEqual([1, 2]);
  });
});
