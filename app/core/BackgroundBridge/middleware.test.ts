import { JsonRpcEngine, ObjectStream } from '@nembra/json-rpc-engine';
import { providerErrors } from '@nembra/primitives';
import { stopClock } from '@nembra/test-kit';
import { expect, it, vi } from 'vitest';
import { onRPCRequestRejectedByUser, resetOriginSpamState } from '~/actions/originThrottling';
import { selectIsOriginBlockedForRPCRequests } from '~/selectors/originThrottling';
import { createStore } from '~/store/createStore';
import { AppLogger, DevLogger } from '~/util/logger';
import {
  containsUserRejectedError,
  createDupeReqFilterStream,
  createLoggerMiddleware,
  WalletConnectPort,
} from './index';

const clock = stopClock();
const SITE = 'https://harbor.example';

it('lets a request through once in three minutes, and one without an id always', async () => {
  const filter = createDupeReqFilterStream();
  const passed: unknown[] = [];
  filter.onData((message) => passed.push((message as { id?: number }).id));
  const write = (...ids: (number | undefined)[]) => {
    for (const id of ids) filter.write({ id });
  };
  write(7, 7, undefined, undefined);
  await clock.advance(60_000);
  write(7, 8);
  await clock.advance(9 * 60_000);
  write(7);
  expect(passed).toEqual([7, undefined, undefined, 8, 7]);
  filter.destroy();
  expect(vi.getTimerCount()).toBe(0);
});

it('answers an app that was reloaded and counts its ids from one again, but signs nothing twice', () => {
  const answers = new ObjectStream();
  let chainId = '0x1';
  const filter = createDupeReqFilterStream(answers, () => chainId);
  const passed: unknown[] = [];
  filter.onData((message) => passed.push(Object(message).method));
  const ask = (id: number, method: string, ...params: string[]) => filter.write({ id, method, params });
  const invoke = (id: number, method: string) =>
    filter.write({ id, method: 'wallet_invokeMethod', params: { scope: 'eip155:1', request: { method } } });
  const load = () => {
    ask(1, 'eth_requestAccounts');
    ask(2, 'personal_sign', '0x01');
    invoke(3, 'eth_chainId');
    invoke(4, 'eth_sendTransaction');
  };
  load();
  load();
  ask(2, 'personal_sign', '0x02');
  expect(passed.splice(0)).toEqual([
    'eth_requestAccounts',
    'personal_sign',
    'wallet_invokeMethod',
    'wallet_invokeMethod',
  ]);
  answers.push({ id: 1, result: [] });
  answers.push({ id: 2, result: '0x5163' });
  answers.push({ id: 3, result: '0x1' });
  answers.push({ id: 4, error: { code: 4001 } });
  const repeated: unknown[] = [];
  answers.onData((answer) => repeated.push(answer));
  load();
  expect(repeated).toEqual([{ id: 2, result: '0x5163' }]);
  expect(passed.splice(0)).toEqual(['eth_requestAccounts', 'wallet_invokeMethod', 'wallet_invokeMethod']);
  ask(2, 'personal_sign', '0x02');
  expect(passed.splice(0)).toEqual(['personal_sign']);

  const pay = () => ask(5, 'eth_sendTransaction', '0x03');
  pay();
  answers.push({ id: 5, result: '0x5164' });
  pay();
  expect(passed).toEqual(['eth_sendTransaction']);
  // On another chain, the same words ask for another payment.
  chainId = '0x89';
  pay();
  expect(passed).toEqual(['eth_sendTransaction', 'eth_sendTransaction']);
  filter.destroy();
});

it.each([
  'nembra_getProviderState',
  'wallet_switchEthereumChain',
  'wallet_addEthereumChain',
  'wallet_watchAsset',
  'wallet_revokePermissions',
])('answers %s again after the app was reloaded', (method) => {
  const answers = new ObjectStream();
  const filter = createDupeReqFilterStream(answers);
  const passed = vi.fn();
  filter.onData(passed);
  filter.write({ id: 1, method });
  answers.push({ id: 1, result: null });
  filter.write({ id: 1, method });
  expect(passed).toHaveBeenCalledTimes(2);
  filter.destroy();
});

it.each([
  { rejectedAt: [0, 20, 45], blockedUntil: 105 },
  { rejectedAt: [0, 35, 50], blockedUntil: undefined },
])('blocks a site refused at $rejectedAt until $blockedUntil', async ({ rejectedAt, blockedUntil }) => {
  const store = createStore();
  const isBlocked = () => selectIsOriginBlockedForRPCRequests(store.getState(), SITE);
  let now = 0;
  const goTo = async (seconds: number) => {
    await clock.advance((seconds - now) * 1000);
    now = seconds;
  };
  for (const seconds of rejectedAt) {
    await goTo(seconds);
    store.dispatch(onRPCRequestRejectedByUser(SITE));
  }
  expect(isBlocked()).toBe(blockedUntil !== undefined);
  if (blockedUntil === undefined) return;
  await goTo(blockedUntil);
  expect(isBlocked()).toBe(true);
  await clock.advance(1);
  expect(isBlocked()).toBe(false);
  store.dispatch(resetOriginSpamState(SITE));
  expect(store.getState().originThrottling.origins).toEqual({});
});

it.each([
  ['User Denied Transaction Signature', undefined, true],
  ['No', 4001, true],
  ['', 4001, false],
  [undefined, 4001, false],
  ['No', -32603, false],
])('counts "%s" with code %s as a refusal: %s', (message, code, isRefusal) => {
  expect(containsUserRejectedError(message, code)).toBe(isRefusal);
});

it('logs neither what a request holds nor its answer, and still gives the answer', async () => {
  const logged = vi.spyOn(AppLogger, 'log').mockReturnValue();
  vi.spyOn(DevLogger, 'log').mockReturnValue();
  const engine = new JsonRpcEngine();
  engine.push(createLoggerMiddleware({ origin: SITE }), () => {
    throw providerErrors.userRejectedRequest('User rejected the private words');
  });
  const answer = await engine.respond({ id: 1, jsonrpc: '2.0', method: 'personal_sign', params: ['private words'] });
  expect(answer.error).toMatchObject({ code: 4001 });
  expect(JSON.stringify(logged.mock.calls)).toContain('personal_sign');
  expect(JSON.stringify(logged.mock.calls)).not.toContain('private');
  vi.restoreAllMocks();
});

it('passes answers to a WalletConnect session, and with a new chain only the accounts that it may see', () => {
  const actions = {
    approveRequest: vi.fn(),
    rejectRequest: vi.fn(),
    updateSession: vi.fn(() => {
      throw new Error('The session is gone');
    }),
  };
  const port = new WalletConnectPort(actions, () => ['0xaa']);
  const post = (data: object) => port.postMessage({ name: 'nembra-provider', data });
  post({ method: 'chainChanged', params: { chainId: '0x89' } });
  post({ method: 'unlockStateChanged', params: {} });
  post({ id: 1, result: '0x1' });
  post({ id: 2, error: { code: 4001, message: 'No' } });
  expect(actions.updateSession.mock.calls).toEqual([[{ chainId: 137, accounts: ['0xaa'] }]]);
  expect(actions.approveRequest.mock.calls).toEqual([[{ id: 1, result: '0x1' }]]);
  expect(actions.rejectRequest.mock.calls).toEqual([[{ id: 2, error: { code: 4001, message: 'No' } }]]);
});
