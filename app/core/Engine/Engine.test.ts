import type { AnyMessenger } from '@nembra/controller-host';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { simulatedPhone } from '~/platform/simulated-phone';
import { AppLogger } from '~/util/logger';
import { AppStateWebSocketManager, Engine } from './index';
import { type AnyMessengerClient, initMessengerClients } from './initMessengerClients';

beforeEach(() => simulatedPhone.restoreDefaults());
afterEach(async () => {
  vi.restoreAllMocks();
  await Engine.destroyEngine();
});

const request = { id: '1', origin: 'https://dapp.test', type: 'transaction' };

it('notifies the clients when the app comes to the front and leaves it, until the Engine ends', async () => {
  const { context } = Engine.init('id');
  const isUiOpen = () => context.ClientController.state.isUiOpen;
  expect(isUiOpen()).toBe(true);
  simulatedPhone.set({ appPhase: 'inactive' });
  expect(isUiOpen()).toBe(true);
  simulatedPhone.set({ appPhase: 'background' });
  expect(isUiOpen()).toBe(false);
  await Engine.destroyEngine();
  simulatedPhone.set({ appPhase: 'active' });
  expect(isUiOpen()).toBe(false);
});

it('has no client whose constructor starts a request or a timer', () => {
  const starters: string[] = [];
  const note = () => {
    const stack = { stack: '' };
    const { stackTraceLimit } = Error;
    Error.stackTraceLimit = Number.POSITIVE_INFINITY;
    Error.captureStackTrace(stack);
    Error.stackTraceLimit = stackTraceLimit;
    starters.push(...(stack.stack.match(/(?<=at new )(?!Engine |Wallet |Promise )\w+/g) ?? []));
    return new Promise(() => {}) as never;
  };
  for (const name of ['fetch', 'setTimeout', 'setInterval'] as const)
    vi.spyOn(globalThis, name).mockImplementation(note);
  Engine.init('id');
  vi.restoreAllMocks();
  expect(starters).toEqual([]);
});

it('never logs the vault from which it is built', () => {
  const log = vi.spyOn(AppLogger, 'log').mockReturnValue();
  Engine.init('id', {}, { vault: 'all the money', keyrings: [], isUnlocked: false });
  expect(log).toHaveBeenLastCalledWith('Engine initialized with empty state', { keyringStateFromBackup: true });
  expect(JSON.stringify(log.mock.calls)).not.toContain('all the money');
});

describe('pending approvals', () => {
  it.each([
    { options: undefined, outcome: undefined },
    { options: { waitForResult: true }, outcome: undefined },
    { options: { handleErrors: false }, outcome: 'fails' },
  ])('accepting a missing one, with $options', async ({ options, outcome }) => {
    Engine.init('id');
    const answer = await Engine.acceptPendingApproval('gone', undefined, options).catch(() => 'fails');
    expect(answer).toBe(outcome);
  });

  it("rejects with the user's error, and never fails", async () => {
    const reported = vi.spyOn(AppLogger, 'error').mockReturnValue();
    const answer = Engine.init('id').context.ApprovalController.addRequest(request, true);
    Engine.rejectPendingApproval('1');
    await expect(answer).rejects.toMatchObject({ code: 4001 });
    Engine.rejectPendingApproval('1', undefined, { ignoreMissing: true });
    Engine.rejectPendingApproval('1', undefined, { logErrors: false });
    expect(reported).not.toHaveBeenCalled();
    Engine.rejectPendingApproval('1');
    expect(reported).toHaveBeenCalledOnce();
  });
});

describe('the building of clients', () => {
  const shared = {
    persistedState: {},
    getState: vi.fn(),
    analyticsId: 'id',
    baseControllerMessenger: {} as AnyMessenger,
  };
  const clientOf = (init: AnyMessengerClient['init']): AnyMessengerClient => ({ getMessenger: vi.fn(), init });

  it('passes each client the ones before it, the core clients first, and throws for a later one', () => {
    const found: unknown[] = [];
    const build = (wanted: string) =>
      initMessengerClients({
        ...shared,
        wallet: { getInstance: (name) => (name === 'Keys' ? 'of the wallet' : undefined) },
        clients: {
          Keys: clientOf(() => ({ controller: 'of the table' })),
          Early: clientOf(() => ({ controller: 'early' })),
          Late: clientOf(({ getMessengerClient }) => {
            found.push(getMessengerClient(wanted as never));
            return { controller: 'late' };
          }),
        },
      });
    expect(build('Early').messengerClientsByName).toEqual({ Keys: 'of the table', Early: 'early', Late: 'late' });
    build('Keys');
    expect(found).toEqual(['early', 'of the wallet']);
    expect(() => build('Late')).toThrow('Messenger client requested before it was initialized: Late');
  });
});

it("leaves the socket in the app's last state, however quickly that changes", async () => {
  vi.spyOn(AppLogger, 'log').mockReturnValue();
  let isConnected = true;
  const after = (outcome: boolean) => async () => {
    await Promise.resolve();
    isConnected = outcome;
  };
  const service = { connect: vi.fn(after(true)), disconnect: vi.fn(after(false)), destroy: vi.fn() };
  const manager = new AppStateWebSocketManager(service);
  for (const appPhase of ['background', 'active', 'inactive', 'background'] as const) simulatedPhone.set({ appPhase });
  await manager.handleAppStateChange('background');
  expect(isConnected).toBe(false);
  simulatedPhone.set({ appPhase: 'active' });
  await manager.handleAppStateChange('active');
  expect(isConnected).toBe(true);
  manager.cleanup();
  simulatedPhone.set({ appPhase: 'background' });
  expect(service.destroy).toHaveBeenCalledOnce();
  expect(isConnected).toBe(true);
});
