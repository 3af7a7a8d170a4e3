import { sampleAccount, TestRootMessenger, type TestRootMessengerOf } from '@nembra/test-kit';
import { describe, expect, it, vi } from 'vitest';
import { CardController } from './CardController';
import { createCardOnboardingStore, createCardTokenStore } from './createSecretStore';
import { CardApiError, CardProviderError, CardProviderErrorCode } from './errors';
import type { CardProvider } from './provider';
import {
  type CardCapabilities,
  type CardDetails,
  type CardHomeData,
  CardProviderIds,
  CardStatus,
  type CardTokenSet,
  CardType,
  emptyCardHomeData,
  type FundingAsset,
} from './records';
import type { CardControllerMessenger, CardControllerState } from './types';

const { InvalidCredentials, Network, Conflict } = CardProviderErrorCode;
const refused = () => new CardProviderError(InvalidCredentials, 'refused', 401);
const offline = () => new CardProviderError(Network, 'offline', 0);
const signature = { type: 'siwe', signature: '0x' } as const;

const card: CardDetails = {
  id: 'card-1',
  status: CardStatus.ACTIVE,
  type: CardType.VIRTUAL,
  lastFour: '4242',
  holderName: 'Ada Lovelace',
  isFreezable: true,
};
const home = (change: Partial<CardHomeData> = {}): CardHomeData => ({ ...emptyCardHomeData(), card, ...change });

/** Tokens that are valid until `refresh` is called with them. */
const tokens = (name: string): CardTokenSet => ({
  accessToken: name,
  refreshToken: `${name}-refresh`,
  accessTokenExpiresAt: 0,
  location: 'international',
  providerUserId: 'ada',
});

function createIssuer(id: CardProvider['id'], change: Partial<CardProvider> = {}): CardProvider {
  return {
    id,
    capabilities: {} as CardCapabilities,
    initiateAuth: async () => ({ id: 'session', currentStep: { type: 'siwe', message: '' }, _metadata: {} }),
    submitCredentials: async () => ({ done: true, tokenSet: tokens(`${id}-1`) }),
    refreshTokens: async () => tokens(`${id}-2`),
    validateTokens: () => 'valid',
    logout: async () => {},
    getCardHomeData: async () => home(),
    getCardDetails: async () => card,
    freezeCard: async () => {},
    unfreezeCard: async () => {},
    getOnChainAssets: async () => emptyCardHomeData(),
    ...change,
  };
}

function start({
  baanx,
  immersve,
  state,
  disk = new Map<string, string>(),
  mayAskUnbidden = true,
}: {
  baanx?: Partial<CardProvider>;
  immersve?: Partial<CardProvider>;
  state?: Partial<CardControllerState>;
  disk?: Map<string, string>;
  mayAskUnbidden?: boolean;
} = {}) {
  const root: TestRootMessengerOf<CardControllerMessenger> = new TestRootMessenger();
  root.answer({
    'AccountsController:getState': () => ({
      accountIdByAddress: {},
      internalAccounts: { accounts: { [sampleAccount.id]: sampleAccount }, selectedAccount: sampleAccount.id },
    }),
    'AccountTreeController:getAccountsFromSelectedAccountGroup': () => [sampleAccount],
    'RemoteFeatureFlagController:getState': () => ({ remoteFeatureFlags: {}, cacheTimestamp: 0 }),
  });
  const messenger = root.createChild('CardController', {
    actions: [
      'AccountsController:getState',
      'AccountTreeController:getAccountsFromSelectedAccountGroup',
      'RemoteFeatureFlagController:getState',
    ],
    events: [
      'AccountTreeController:stateChange',
      'RemoteFeatureFlagController:stateChange',
      'KeyringController:unlock',
    ],
  });
  const storage = {
    read: async (key: string) => disk.get(key),
    write: async (key: string, secret: string) => void disk.set(key, secret),
    remove: async (key: string) => void disk.delete(key),
  };
  const controller = new CardController({
    messenger,
    state,
    platform: {
      mayAskUnbidden: () => mayAskUnbidden,
      reportError: () => {},
      traceHomeFetch: (_isAuthenticated, read) => read(),
      forgetServerData: () => {},
      resetCardState: () => {},
    },
    createProvider: {
      baanx: () => createIssuer(CardProviderIds.Baanx, baanx),
      immersve: () => createIssuer(CardProviderIds.Immersve, immersve),
    },
    createCardService: () => {
      throw offline();
    },
    tokenStore: createCardTokenStore(storage),
    onboardingStore: createCardOnboardingStore(storage),
  });
  const signIn = async () => {
    await controller.initiateAuth({ country: 'DE' });
    await controller.submitCredentials(signature);
    await controller.fetchCardHomeData();
  };
  return { controller, root, disk, signIn };
}

/** An answer that the test releases when it wants. */
function hold<Value>() {
  let settle: (value: Value) => void = () => {};
  const promise = new Promise<Value>((resolve) => {
    settle = resolve;
  });
  const ask = vi.fn(() => promise);
  return { ask, settle };
}

describe('answers that arrive after the session has ended', () => {
  it.each([
    ['a sign-out', (controller: CardController) => controller.logout()],
    ['a reset of the wallet', (controller: CardController) => controller.resetAll()],
  ])('restores no tokens and no card after %s', async (_name, end) => {
    const refresh = hold<CardTokenSet>();
    const reading = hold<CardHomeData>();
    const { controller, disk, signIn } = start({
      baanx: { validateTokens: ({ accessToken }) => (accessToken === 'baanx-1' ? 'needs_refresh' : 'valid') },
    });
    await signIn();
    expect(controller.state.isAuthenticated).toBe(true);
    const late = start({
      disk,
      state: controller.state,
      baanx: { validateTokens: () => 'needs_refresh', refreshTokens: refresh.ask, getCardHomeData: reading.ask },
    });
    const fetching = late.controller.fetchCardHomeData({ force: true });
    await vi.waitFor(() => expect(refresh.ask).toHaveBeenCalled());
    await end(late.controller);
    refresh.settle(tokens('late'));
    await fetching;
    expect(disk.size).toBe(0);
    expect(late.controller.state).toMatchObject({ isAuthenticated: false, cardHomeData: null, providerUserId: null });
  });

  it.each(['logout', 'resetAll'] as const)(
    'reads no card with the old tokens when a screen hears of %s',
    async (end) => {
      const getCardHomeData = vi.fn(async () => home());
      const { controller, root, signIn } = start({ baanx: { getCardHomeData } });
      await signIn();
      getCardHomeData.mockClear();
      root.subscribe('CardController:stateChange', ({ isAuthenticated, cardHomeDataStatus }) => {
        if (!isAuthenticated && cardHomeDataStatus === 'idle') void controller.fetchCardHomeData();
      });
      await controller[end]();
      await vi.waitFor(() => expect(controller.state.cardHomeDataStatus).toBe('success'));
      expect([getCardHomeData.mock.calls, controller.state.isAuthenticated]).toEqual([[], false]);
    },
  );

  it('opens no session for a user who has left the sign-in, and logs out at the issuer', async () => {
    const answer = hold<{ done: true; tokenSet: CardTokenSet }>();
    const logout = vi.fn(async () => {});
    const { controller, disk } = start({ baanx: { submitCredentials: answer.ask, logout } });
    await controller.initiateAuth({ country: 'DE' });
    const submitting = controller.submitCredentials(signature);
    await controller.resetAll();
    answer.settle({ done: true, tokenSet: tokens('late') });
    await expect(submitting).rejects.toThrow('The sign-in has ended');
    expect([disk.size, controller.state.isAuthenticated]).toEqual([0, false]);
    expect(logout).toHaveBeenCalledWith(tokens('late'));
  });
});

it.each([
  // Without tokens on the disk, the session has ended.
  { end: 'validateAndRefreshSession', user: 'ada', kept: ['5', 'metal', '0x01'] },
  { end: 'logout', user: 'ada', kept: ['5', 'metal', '0x01'] },
  { end: 'logout', user: 'bob', kept: [undefined, undefined, undefined] },
] as const)('keeps an open payout and order after $end for its own user only ($user signs in)', async (next) => {
  const { controller, signIn } = start();
  await signIn();
  controller.setOpenPayout('credit', { amount: '5', requestedAt: 1 });
  controller.setOpenOrder({ orderId: 'metal', status: 'PENDING' });
  const later = start({
    state: controller.state,
    baanx: {
      submitCredentials: async () => ({ done: true, tokenSet: { ...tokens('new'), providerUserId: next.user } }),
    },
  });
  const readOpen = () => {
    const { openOrder, openPayouts } = later.controller;
    return [openPayouts?.credit?.amount, openOrder?.orderId, openOrder?.receivers?.[0]?.address];
  };
  expect(readOpen()).toEqual(['5', 'metal', undefined]);
  await later.controller[next.end]();
  expect(readOpen()).toEqual([undefined, undefined, undefined]);
  // The user copies the address from the payment page, which is still open.
  later.controller.noteOrderReceiver('0x01');
  await later.signIn();
  expect(readOpen()).toEqual(next.kept);
});

it('sends the tokens of one issuer to no other issuer', async () => {
  const seen = vi.fn(async () => home());
  const { controller, disk, signIn } = start({ immersve: { getCardHomeData: seen } });
  await signIn();
  const other = start({
    disk,
    state: { ...controller.state, activeProviderId: 'immersve' },
    immersve: { getCardHomeData: seen },
  });
  await other.controller.fetchCardHomeData({ force: true });
  expect(seen).not.toHaveBeenCalled();
  expect(other.controller.state).toMatchObject({ isAuthenticated: false, cardHomeData: null });
});

it('renews tokens once for all waiting calls, and retries a refused call once', async () => {
  const refreshTokens = vi.fn(async () => tokens('new'));
  const listTransactions = vi.fn(async (_query: unknown, { accessToken }: CardTokenSet) => {
    if (accessToken !== 'new') throw refused();
    return { items: [] };
  });
  const { controller, signIn } = start({ baanx: { refreshTokens, listTransactions } });
  await signIn();
  await Promise.all([controller.listTransactions(), controller.listTransactions()]);
  expect([refreshTokens.mock.calls.length, listTransactions.mock.calls.length]).toEqual([1, 4]);
});

it('ends a session whose new tokens are refused as well', async () => {
  const { controller, disk, signIn } = start({ baanx: { listTransactions: () => Promise.reject(refused()) } });
  await signIn();
  await expect(controller.listTransactions()).rejects.toThrow('refused');
  expect(disk.size).toBe(0);
  expect(controller.state).toMatchObject({ isAuthenticated: false, cardHomeData: null, cardHomeDataStatus: 'idle' });
});

it('keeps the card of a user who is offline, and shows when it was read', async () => {
  const { controller, disk, signIn } = start();
  await signIn();
  const before = controller.state;
  const later = start({
    disk,
    state: { ...before, cardHomeDataFetchedThisSession: false },
    baanx: { validateTokens: () => 'needs_refresh', refreshTokens: () => Promise.reject(offline()) },
  });
  await later.controller.fetchCardHomeData();
  const { isAuthenticated, cardHomeData, cardHomeDataStatus, cardHomeDataReadAt } = later.controller.state;
  expect({ isAuthenticated, card: cardHomeData?.card, cardHomeDataStatus, cardHomeDataReadAt }).toEqual({
    isAuthenticated: true,
    card,
    cardHomeDataStatus: 'success',
    cardHomeDataReadAt: before.cardHomeDataReadAt,
  });
  await later.controller.fetchCardHomeData({ force: true });
  expect(later.controller.state).toMatchObject({ cardHomeDataStatus: 'error', cardHomeData: { card } });
});

it('knows after a restart that there was no card, even if the nulls were not stored', () => {
  const { card: _card, account: _account, ...stored } = home({ card: null });
  const { controller } = start({ state: { cardHomeData: stored as CardHomeData } });
  expect(controller.state.cardHomeData).toEqual(home({ card: null }));
});

it('ignores an answer requested before a change, and does not fetch twice within a minute', async () => {
  const first = hold<CardHomeData>();
  const answers = [first.ask, async () => home({ card: null })];
  const getCardHomeData = vi.fn(() => answers.shift()?.() ?? Promise.resolve(home()));
  const { controller } = start({ baanx: { getCardHomeData } });
  await controller.initiateAuth({ country: 'DE' });
  await controller.submitCredentials(signature);
  await vi.waitFor(() => expect(getCardHomeData).toHaveBeenCalledTimes(1));
  controller.invalidateFetch();
  await controller.fetchCardHomeData({ force: true });
  first.settle(home());
  await controller.fetchCardHomeData();
  expect(getCardHomeData).toHaveBeenCalledTimes(2);
  expect(controller.state.cardHomeData?.card).toBeNull();

  // The phone's clock is set back by an hour.
  vi.useFakeTimers({ now: Date.now() - 3_600_000, toFake: ['Date'] });
  await controller.fetchCardHomeData().finally(() => vi.useRealTimers());
  expect(getCardHomeData).toHaveBeenCalledTimes(3);
});

it("leaves only the user's name and address out of the stored data", async () => {
  const account = {
    verificationStatus: 'VERIFIED',
    provisioningEligible: true,
    countryOfResidence: 'DE',
    usState: null,
    createdAt: null,
  };
  const shippingAddress = { line1: '1 Harbour Road', city: 'Hamburg', postalCode: '20095', country: 'DE' };
  const known = home({ account: { ...account, holderName: 'Ada Lovelace', shippingAddress } });
  const { controller, signIn } = start({ baanx: { getCardHomeData: async () => known } });
  await signIn();
  expect(controller.state.cardHomeData).toEqual(known);
  const { toStored } = controller.metadata.cardHomeData;
  expect(toStored?.(controller.state.cardHomeData)).toEqual({ ...known, card: { ...card, holderName: '' }, account });
});

it.each([true, false])(
  'checks the session at an unlock only if outside services may be called: %s',
  (mayAskUnbidden) => {
    const { controller, root } = start({ mayAskUnbidden });
    const look = vi.spyOn(controller, 'validateAndRefreshSession');
    root.publishAs('KeyringController:unlock');
    expect(look).toHaveBeenCalledTimes(mayAskUnbidden ? 1 : 0);
  },
);

it('restores only the status when a freeze is refused', async () => {
  const freezing = hold<void>();
  const { controller, signIn } = start({
    baanx: {
      freezeCard: async () => {
        await freezing.ask();
        throw new CardProviderError(Conflict, 'no', 409);
      },
    },
  });
  await signIn();
  const freeze = controller.freezeCard(card.id);
  expect(controller.state.cardHomeData?.card?.status).toBe(CardStatus.FROZEN);
  freezing.settle();
  await expect(freeze).rejects.toThrow('no');
  expect(controller.state.cardHomeData?.card).toEqual(card);
});

it('asks whether the card is frozen when a server before the issuer has answered in its place', async () => {
  const { controller, signIn } = start({
    baanx: {
      getCardDetails: async () => ({ ...card, status: CardStatus.FROZEN }),
      freezeCard: async () => {
        throw new CardApiError(504, '/v1/card/freeze');
      },
    },
  });
  await signIn();
  await controller.freezeCard(card.id);
  expect(controller.state.cardHomeData?.card?.status).toBe(CardStatus.FROZEN);
});

it.each(['the next visit', 'the open page'])(
  'shows on %s a change that reached the issuer only after the wallet had given up',
  async (place) => {
    let status: CardStatus = CardStatus.FROZEN;
    const read = async () => ({ ...card, status });
    const { controller, signIn } = start({
      baanx: {
        getCardHomeData: async () => home({ card: await read() }),
        getCardDetails: read,
        unfreezeCard: () => Promise.reject(offline()),
      },
    });
    await signIn();
    vi.useFakeTimers();
    await expect(controller.unfreezeCard(card.id)).rejects.toThrow('offline');
    status = CardStatus.ACTIVE;
    if (place === 'the open page') await vi.advanceTimersByTimeAsync(60_000);
    else await controller.fetchCardHomeData();
    vi.useRealTimers();
    expect(controller.state.cardHomeData?.card?.status).toBe(CardStatus.ACTIVE);
  },
);

it('shows a card as frozen even if an older request ends late', async () => {
  const late = hold<CardHomeData>();
  let status: CardStatus = CardStatus.ACTIVE;
  const read = async () => ({ ...card, status });
  const getCardHomeData = vi.fn(async () => home({ card: await read() }));
  const { controller, signIn } = start({
    baanx: {
      getCardHomeData,
      getCardDetails: read,
      freezeCard: async () => {
        status = CardStatus.FROZEN;
      },
    },
  });
  await signIn();
  getCardHomeData.mockImplementationOnce(late.ask);
  const reading = controller.fetchCardHomeData({ force: true });
  await vi.waitFor(() => expect(late.ask).toHaveBeenCalled());
  await controller.freezeCard(card.id);
  late.settle(home());
  await reading;
  await controller.fetchCardHomeData();
  expect(controller.state).toMatchObject({ cardHomeDataStatus: 'success', cardHomeData: { card: { status } } });
});

const asset = (symbol: string, priority: number): FundingAsset => ({
  symbol,
  name: symbol,
  address: '0x1',
  walletAddress: sampleAccount.address,
  decimals: 6,
  chainId: 'eip155:59144',
  spendableBalance: '5',
  spendingCap: '5',
  priority,
  status: 'limited',
});

it('keeps the new funding order even if an older request ends late', async () => {
  let order = [asset('USDC', 1), asset('USDT', 2)];
  const read = async () => home({ fundingAssets: order, primaryFundingAsset: order[0] });
  const late = hold<CardHomeData>();
  const getCardHomeData = vi.fn(read);
  const { controller, signIn } = start({
    baanx: {
      getCardHomeData,
      updateAssetPriority: async () => {
        order = [asset('USDT', 1), asset('USDC', 2)];
      },
    },
  });
  await signIn();
  const before = await read();
  getCardHomeData.mockImplementationOnce(late.ask);
  const reading = controller.fetchCardHomeData({ force: true });
  await controller.updateAssetPriority(asset('USDT', 2), order);
  late.settle(before);
  await reading;
  await controller.fetchCardHomeData();
  expect(controller.state.cardHomeData?.primaryFundingAsset?.symbol).toBe('USDT');
});

it.each([
  { allowance: '0', left: { status: 'inactive', spendingCap: '0', spendableBalance: '0' }, first: 'USDT' },
  { allowance: '2', left: { status: 'limited', spendingCap: '2', spendableBalance: '2' }, first: 'USDC' },
  { allowance: '9', left: { status: 'limited', spendingCap: '5', spendableBalance: '5' }, first: 'USDC' },
])('promises no more than an allowance of $allowance while the issuer does not answer', async (given) => {
  const { allowance, left, first } = given;
  const fundingAssets = [asset('USDC', 1), asset('USDT', 2)];
  const getCardHomeData = vi.fn(async () => home({ fundingAssets, primaryFundingAsset: fundingAssets[0] }));
  const { controller, signIn } = start({ baanx: { getCardHomeData } });
  await signIn();
  await controller.fetchCardHomeData();
  getCardHomeData.mockRejectedValue(offline());
  controller.noteAllowance(asset('usdc', 1), allowance);
  await controller.fetchCardHomeData({ force: true });
  const { cardHomeData } = controller.state;
  expect(cardHomeData?.fundingAssets).toMatchObject([left, asset('USDT', 2)]);
  expect(cardHomeData?.primaryFundingAsset?.symbol).toBe(first);
});

it.each([
  { hasReached: true, first: 'USDT' },
  { hasReached: false, first: 'USDC' },
])('asks for the funding order when the answer to a change was lost: $first', async ({ hasReached, first }) => {
  let order = [asset('USDC', 1), asset('USDT', 2)];
  const { controller, signIn } = start({
    baanx: {
      getCardHomeData: async () => home({ fundingAssets: order, primaryFundingAsset: order[0] }),
      updateAssetPriority: async () => {
        if (hasReached) order = [asset('USDT', 1), asset('USDC', 2)];
        throw offline();
      },
    },
  });
  await signIn();
  const change = controller.updateAssetPriority(asset('USDT', 2), order);
  if (hasReached) await change;
  else await expect(change).rejects.toThrow('offline');
  expect(controller.state.cardHomeData?.primaryFundingAsset?.symbol).toBe(first);
});

it('reads the tokens again when their order was refused, because a retry may lack an id', async () => {
  const fundingAssets = [asset('USDC', 1), asset('USDT', 2)];
  const named = fundingAssets.map((one, externalId) => ({ ...one, externalId }));
  const getCardHomeData = vi.fn(async () => home({ fundingAssets: named }));
  getCardHomeData.mockResolvedValueOnce(home({ fundingAssets }));
  const updateAssetPriority = async () => Promise.reject(new Error('No wallet IDs'));
  const { controller, signIn } = start({ baanx: { getCardHomeData, updateAssetPriority } });
  await signIn();
  await controller.fetchCardHomeData();
  await expect(controller.updateAssetPriority(fundingAssets[1]!, fundingAssets)).rejects.toThrow('No wallet IDs');
  await vi.waitFor(() => expect(controller.state.cardHomeData?.fundingAssets).toMatchObject(named));
});

it('picks the issuer that serves a country, and reports none as unserved while the other issuer does not answer', async () => {
  const servesCountry = async (country: string) => country === 'DE';
  const { controller } = start({ baanx: { servesCountry } });
  expect(await controller.resolveProviderIdForCountry('DE')).toBe('baanx');
  await expect(controller.resolveProviderIdForCountry('CH')).rejects.toThrow('offline');
});

it('refuses an operation that the issuer does not support, without a request', async () => {
  const { controller } = start();
  await expect(controller.getCardPinView({ customCss: { backgroundColor: '', textColor: '' } })).rejects.toThrow(
    'Card PIN view not supported',
  );
});
