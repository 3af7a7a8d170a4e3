import type { RampsOrder } from '@nembra/ramps-controller';
import { beforeEach, expect, it, onTestFinished, vi } from 'vitest';
import { EngineHolder } from '~/core/Engine/holder';
import { getHeadlessOrderContext } from '~/core/Ramps';
import { ReduxService } from '~/core/redux/ReduxService';
import { RouteNames } from '~/navigation/routes';
import { createStore } from '~/store/createStore';
import { analytics } from '~/util/analytics';
import { checkUserLimits } from '../native/checkUserLimits';
import { placeNativeOrder } from '../native/placeNativeOrder';
import { type NativeBuyFlow, routeNativeProviderBuy } from '../native/routeNativeProviderBuy';
import { createHeadlessCheckoutFailure, handleHeadlessCheckoutCallback } from './checkout';
import { closeLeftSession, dismissHeadlessEntryFromRoot, dismissHeadlessFlow } from './navigation';
import { getSession, openSession } from './sessions';

const track = vi.spyOn(analytics, 'trackEvent').mockReturnValue();
vi.spyOn(console, 'error').mockReturnValue();
const quote = { provider: '/providers/a', quote: { paymentMethod: '/card', amountIn: 100, amountOut: 97 } };
const params = { quote, assetId: 'eip155:1/slip44:60', amount: 100, rampSurface: 'money_account' };
const order = { providerOrderId: 'a-1', status: 'PENDING', cryptoAmount: 97, fiatAmount: 100, totalFeesFiat: 3 };

/** Starts a purchase that records the calls of its callbacks. */
function start() {
  const heard: unknown[] = [];
  const { sessionId } = openSession(params, {
    onOrderCreated: (id) => heard.push(id),
    onError: ({ code, message }) => heard.push(`${code}: ${message}`),
    onClose: ({ reason }) => heard.push(reason),
  });
  return { heard, sessionId };
}

function returnToWallet(sessionId: string, getOrderFromCallback: () => Promise<RampsOrder | undefined>) {
  return handleHeadlessCheckoutCallback({
    sessionId,
    session: getSession(sessionId)!,
    providerCode: 'a',
    callbackUrl: 'https://back.example/?orderId=a-1',
    walletAddress: '0x1',
    headlessRampSurface: 'money_account',
    regionCode: 'us-ny',
    getOrderFromCallback,
    addOrder: () => undefined,
    dispatch: (action) => ReduxService.store.dispatch(action),
    dismissActiveHeadlessFlow: () => undefined,
  });
}

beforeEach(() => {
  ReduxService.store = createStore();
  track.mockClear();
});

it('passes on the order, but no cancellation if the user leaves while it is looked up', async () => {
  const { heard, sessionId } = start();
  await returnToWallet(sessionId, async () => {
    closeLeftSession({ getState: () => ({ routes: [] }) }, sessionId);
    return order as RampsOrder;
  });
  expect(heard).toEqual(['a-1', 'completed']);
  expect(getHeadlessOrderContext('a-1')).toEqual({ rampSurface: 'money_account', region: 'us-ny' });
  expect(ReduxService.store.getState().user.protectWalletModalVisible).toBe(true);
});

it('passes on no earlier order when an old return link is opened again', async () => {
  const engine = {
    backgroundState: {
      RampsController: { orders: [order, { ...order, providerOrderId: 'left', status: 'PRECREATED' }] },
    },
  };
  ReduxService.store = createStore({ preloadedState: { engine } as never });
  const { heard, sessionId } = start();
  await expect(returnToWallet(sessionId, async () => order as RampsOrder)).rejects.toThrow('could not be retrieved');
  expect(heard).toEqual([]);
  await returnToWallet(sessionId, async () => ({ ...order, providerOrderId: 'left' }) as RampsOrder);
  expect(heard).toEqual(['left', 'completed']);
});

it('reports a failure to the caller once', async () => {
  const { heard, sessionId } = start();
  const fail = createHeadlessCheckoutFailure(() => ({ sessionId, dismissActiveHeadlessFlow: () => undefined }));
  const error = await returnToWallet(sessionId, async () => undefined).catch((failure) => failure);
  expect([fail(error), fail(error)]).toEqual([true, false]);
  closeLeftSession({}, sessionId);
  expect(heard).toEqual(['UNKNOWN: Order could not be retrieved from callback']);
  expect(track.mock.calls.map(([{ name }]) => name)).toEqual(['Ramps Order Failed']);
});

it('leaves request and response data out of the error report', () => {
  const { sessionId } = start();
  const fail = createHeadlessCheckoutFailure(() => ({ sessionId, dismissActiveHeadlessFlow: () => undefined }));
  fail(new Error(`Fetching 'https://a.example/b?apiKey=key' failed with status '400': {"dob":"10-12-1990"}`));
  const [event] = track.mock.calls[0]!;
  expect(event.properties?.error_message).toBe("Fetching 'https://a.example/b' failed with status '400'");
});

it('treats leaving all screens as a cancellation, unless the host screen is still open', () => {
  const { heard, sessionId } = start();
  const host = { name: RouteNames.RAMP.HEADLESS_HOST };
  closeLeftSession({ getState: () => ({ routes: [{ name: 'a', state: { routes: [host] } }] }) }, sessionId);
  expect(heard).toEqual([]);
  closeLeftSession({ getState: () => ({ routes: [{ name: 'a' }] }) }, sessionId);
  expect(heard).toEqual(['user_dismissed']);
});

it.each([
  { wanted: 'mine', open: 'mine', isLeft: true },
  { wanted: 'mine', open: 'other', isLeft: false },
  { wanted: 'mine', open: undefined, isLeft: true },
])('for session $wanted, leaves the host screen of $open: $isLeft', ({ wanted, open, isLeft }) => {
  const goBack = vi.fn();
  const host = { name: RouteNames.RAMP.HEADLESS_HOST, params: { headlessSessionId: open } };
  const getState = () => ({ index: 0, routes: [{ name: 'a', state: { routes: [host] } }, { name: 'b' }] });
  expect(dismissHeadlessEntryFromRoot({ getState, goBack }, wanted)).toBe(isLeft);
  expect(goBack).toHaveBeenCalledTimes(isLeft ? 1 : 0);
});

it('closes the outermost screen of a flow, or else its own', () => {
  const [goBack, leaveAll] = [vi.fn(), vi.fn()];
  dismissHeadlessFlow({ goBack, getParent: () => ({ getParent: () => ({ goBack: leaveAll }) }) });
  dismissHeadlessFlow({ goBack });
  expect([leaveAll.mock.calls.length, goBack.mock.calls.length]).toEqual([1, 1]);
});

it.each([
  { amount: 500, remaining: { 1: 500, 30: 2000, 365: 10_000 }, refusal: undefined },
  { amount: 501, remaining: { 1: 500, 30: 2000, 365: 10_000 }, refusal: '500 USD' },
  { amount: 3000, remaining: { 1: 5000, 30: 2000, 365: 10_000 }, refusal: 'monthly' },
  { amount: 9999, remaining: { 1: 5, 30: 20 }, refusal: undefined },
])('refuses $amount with $remaining left because of: $refusal', async ({ amount, remaining, refusal }) => {
  const check = checkUserLimits({ fiatAmount: amount } as never, 'STANDARD', {
    currency: 'USD',
    getUserLimits: async () => ({ remaining }) as never,
    onError: () => undefined,
  });
  await (refusal ? expect(check).rejects.toThrow(refusal) : check);
});

it('ends a purchase without its own screens if the limits cannot be read, and no other', async () => {
  const { heard, sessionId } = start();
  const step = { currency: 'USD', getUserLimits: () => Promise.reject(new Error('Offline')), onError: () => undefined };
  await checkUserLimits({ fiatAmount: 1 } as never, 'STANDARD', step);
  await expect(
    checkUserLimits({ fiatAmount: 1 } as never, 'STANDARD', { ...step, headlessSessionId: sessionId }),
  ).rejects.toThrow('Offline');
  expect(heard).toEqual(['UNKNOWN: Offline']);
});

it.each([
  { isSignedIn: true, hasAgreedToPolicy: true, leadsTo: 'order' },
  { isSignedIn: false, hasAgreedToPolicy: true, leadsTo: 'e-mail' },
  { isSignedIn: false, hasAgreedToPolicy: false, leadsTo: 'identity' },
])('continues with the native provider at the step: $leadsTo', async ({ isSignedIn, hasAgreedToPolicy, leadsTo }) => {
  const ways: string[] = [];
  const flow: NativeBuyFlow = {
    currency: 'USD',
    hasAgreedToPolicy,
    checkExistingToken: async () => isSignedIn,
    getBuyQuote: async (...given) => {
      expect(given).toEqual(['USD', params.assetId, '', '', '100']);
      return {} as never;
    },
    routeAfterAuthentication: () => void ways.push('order'),
    openEnterEmail: ({ amount }) => void ways.push(amount === '100' ? 'e-mail' : amount),
    openVerifyIdentity: () => void ways.push('identity'),
  };
  await routeNativeProviderBuy(quote, { amount: 100, assetId: params.assetId }, flow);
  expect(ways).toEqual([leadsTo]);
  const headless = { amount: 100, assetId: params.assetId, headlessSessionId: 'a' };
  await expect(routeNativeProviderBuy(quote, headless, flow)).rejects.toThrow('requires a payment method');
  expect(ways).toEqual([leadsTo]);
});

it('closes all screens of a purchase that fails before its order, and reports the reason as text', async () => {
  const { heard, sessionId } = start();
  const failure = new Error("Fetching 'https://a.example/b?apiKey=key' failed with status '500'");
  const RampsController = { transakGetUserLimits: () => Promise.reject(failure) };
  const context = vi.spyOn(EngineHolder, 'context', 'get').mockReturnValue({ RampsController } as never);
  onTestFinished(() => context.mockRestore());
  const dismissFlow = vi.fn();
  const purchase = {
    amount: '100',
    currency: 'usd',
    assetId: params.assetId,
    chainId: 'eip155:1',
    paymentMethodId: '/card',
    walletAddress: '0x1',
    headlessSessionId: sessionId,
  };
  await expect(placeNativeOrder(purchase, {} as never, 'STANDARD', { dismissFlow } as never)).rejects.toThrow();
  expect(dismissFlow).toHaveBeenCalledOnce();
  expect(heard).toEqual([expect.not.stringContaining('a.example')]);
});
