import { getDefaultPreferencesControllerState } from '@nembra/preferences-controller';
import { SolScope } from '@nembra/primitives';
import { sampleAccount } from '@nembra/test-kit';
import { configureStore, type UnknownAction } from '@reduxjs/toolkit';
import { afterEach, expect, it, vi } from 'vitest';
import {
  BALANCE_EMPTY_STATE_TEST_ID,
  HomepageActionButtonsGridTestIds,
  HomepageBalanceBreakdownTestIds as ids,
} from '~/components/UI/Homepage';
import { getAssetTestId, TokensSection, WalletViewSelectorsIDs } from '~/components/UI/Tokens';
import { TokensFullView } from '~/components/UI/Tokens/TokensFullView';
import { AccountType } from '~/constants/onboarding';
import { HOMEPAGE_BALANCE_BREAKDOWN_AB_KEY } from '~/core/ABTests';
import { PATIENCE_MS } from '~/hooks/usePatience';
import { RouteNames } from '~/navigation/routes';
import { openReceive } from '~/screens/Accounts';
import type { AppStore, RootState } from '~/store/types';
import {
  ETH,
  POL,
  type SampleHolding,
  SOL,
  sampleToken,
  stateWithAssets,
  toAssetsState,
  USDC,
} from '~/test/assetsState';
import { renderScreen } from '~/test/renderScreen';
import { type Hubs, OWN } from '~/util/tables';
import { WalletView } from './WalletView';

afterEach(() => {
  vi.useRealTimers();
});

const HOME = {
  actions: { send: () => ({ open() {} }), receive: () => ({ open: openReceive, worksOffline: true }) },
  sections: { tokens: () => TokensSection, more: OWN },
} as const;
const NOTHING = [ETH, POL].map((coin) => ({ ...coin, amount: '0' }));
const OFFLINE = { controllers: { ConnectivityController: { connectivityStatus: 'offline' } } };
const useOldSlice = () => ({ key: 'perps', isVisible: true, status: 'ready', valueFiat: 100, isOld: true }) as const;
const manyTokens = Array.from({ length: 500 }, (_, index) => sampleToken(index));

/** Renders a screen with a given store state, in place of one that the Engine has filled. */
async function show(preloadedState: RootState, component = WalletView, lines: Partial<Hubs['home']> = HOME) {
  const reducer = (state: RootState = preloadedState, action: UnknownAction) => (action.next as RootState) ?? state;
  const store = configureStore({
    reducer,
    middleware: (list) => list({ serializableCheck: false, immutableCheck: false }),
  });
  const screen = await renderScreen(component, { store: store as AppStore, tables: { home: () => lines } });
  return Object.assign(screen, {
    setState: (next: RootState) => store.dispatch({ type: 'set', next }),
    total: screen.getByTestId(ids.HERO_CONTENT),
    caveat: screen.getByTestId(ids.HERO_CAVEAT),
    row: (symbol: string) => screen.getByTestId(getAssetTestId(symbol)),
  });
}

it('shows the total, its change and the tokens, and opens the QR code for receiving', async () => {
  const home = await show(
    stateWithAssets(toAssetsState([ETH, POL, USDC, { ...sampleToken(1), amount: '123456789.987', price: undefined }])),
  );
  await expect
    .element(home.getByTestId(ids.HERO))
    .toHaveTextContent('$3,950.50Tokens only on 2 networks+$200.00 (+5.33%) today');
  await expect.element(home.row('ETH')).toHaveTextContent('Ethereum1.5 ETH$3,300.00+10.00%');
  await expect.element(home.row('POL')).toHaveTextContent('1,000 POL$400.00-20.00%');
  await expect.element(home.row('T1')).toHaveTextContent('123,456,789 T1—');

  await home.getByRole('button', { name: 'Receive' }).click();
  expect(home.getRoute()).toMatchObject({ name: RouteNames.MULTICHAIN_ACCOUNTS.SHARE_ADDRESS_QR });
});

it('calls a wallet empty only when every network has answered', async () => {
  const home = await show(stateWithAssets(toAssetsState(NOTHING, { 'eip155:1': 'fresh' })));
  await expect.element(home.getByTestId(ids.HERO_SKELETON)).toBeVisible();
  await expect.element(home.getByTestId(WalletViewSelectorsIDs.TOKENS_SKELETON)).toBeVisible();

  home.setState(stateWithAssets(toAssetsState(NOTHING)));
  await expect
    .element(home.getByTestId(ids.HERO))
    .toHaveTextContent('$0.00Tokens only on 2 networksYour wallet is ready');
  await home.getByRole('button', { name: 'Add funds' }).click();
  expect(home.getRoute()).toMatchObject({ name: RouteNames.MULTICHAIN_ACCOUNTS.SHARE_ADDRESS_QR });
});

it('stops waiting for a network that stays silent', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'], shouldAdvanceTime: true });
  const home = await show(stateWithAssets(toAssetsState(NOTHING, { 'eip155:1': 'fresh' })));
  await vi.advanceTimersByTimeAsync(PATIENCE_MS);
  await expect.element(home.caveat).toHaveTextContent('Polygon isn’t answering.');
});

it('treats the other chains of a restored phrase as unread, not as empty, when they do not answer', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'], shouldAdvanceTime: true });
  const multichainNetworkConfigurationsByChainId = {
    [SolScope.Mainnet]: { chainId: SolScope.Mainnet, name: 'Solana' },
  };
  const restore = (holdings: SampleHolding[]) => {
    const state = stateWithAssets(toAssetsState(holdings), {
      enabled: ['0x1', '0x89', SolScope.Mainnet],
      controllers: { MultichainNetworkController: { isEvmSelected: true, multichainNetworkConfigurationsByChainId } },
    });
    return { ...state, onboarding: { ...state.onboarding, accountType: AccountType.Imported } };
  };
  const home = await show(restore(NOTHING));
  await expect.element(home.getByTestId(ids.HERO_SKELETON)).toBeVisible();
  await vi.advanceTimersByTimeAsync(PATIENCE_MS);
  await expect.element(home.total).toHaveTextContent('—');
  await expect.element(home.caveat).toHaveTextContent('Your balances couldn’t be loaded.');
  await expect.element(home.getByTestId(BALANCE_EMPTY_STATE_TEST_ID)).not.toBeInTheDocument();

  home.setState(restore([ETH, POL]));
  await expect.element(home.total).toHaveTextContent('$3,700.00');
  await expect.element(home.caveat).toHaveTextContent('Solana isn’t answering.');
  home.setState(restore([...NOTHING, { ...SOL, amount: '0' }]));
  await expect.element(home.total).toHaveTextContent('$0.00');
});

it.each([
  {
    when: 'offline',
    state: stateWithAssets(toAssetsState([ETH]), OFFLINE),
    total: '$3,300.00',
    caveat: /You’re offline\. Amounts from .+ today\./,
  },
  {
    when: 'offline before any read',
    state: stateWithAssets(toAssetsState(NOTHING, {}), OFFLINE),
    total: '—',
    caveat: 'You’re offline. Your money is safe.',
  },
  {
    when: 'no network answers',
    state: stateWithAssets(toAssetsState(NOTHING, { 'eip155:1': 'stale', 'eip155:137': 'stale' })),
    total: '—',
    caveat: 'Your balances couldn’t be loaded.',
  },
  {
    when: 'prices may not be asked for',
    state: stateWithAssets(toAssetsState([{ ...ETH, price: undefined }]), {
      settings: { basicFunctionalityEnabled: false },
    }),
    total: '—',
    caveat: 'No prices',
  },
])('never looks as if the money were gone: $when', async ({ state, total, caveat }) => {
  const home = await show(state);
  await expect.element(home.total).toHaveTextContent(total);
  await expect.element(home.caveat).toHaveTextContent(caveat);
  expect(home.getByTestId(BALANCE_EMPTY_STATE_TEST_ID).query()).toBeNull();
});

it('marks the amounts of a failed network as old, and only those', async () => {
  const home = await show(stateWithAssets(toAssetsState([ETH, POL], { 'eip155:1': 'fresh', 'eip155:137': 'stale' })));
  await expect.element(home.total).toHaveTextContent('$3,700.00');
  await expect.element(home.caveat).toHaveTextContent('Polygon isn’t answering.');
  await expect.element(home.row('POL')).toHaveAccessibleName(/last known amount/);
  await expect.element(home.row('ETH')).not.toHaveAccessibleName(/last known amount/);
});

it('says when prices are old or missing from the total, and when one token could not be read', async () => {
  const home = await show(stateWithAssets({ ...toAssetsState([ETH, POL]), stalePrices: [POL.id] }));
  await expect.element(home.caveat).toHaveTextContent(/No new prices since .+ today\./);
  await expect.element(home.row('POL')).toHaveTextContent('$400.00Old price');
  await expect.element(home.row('ETH')).toHaveTextContent('$3,300.00+10.00%');

  home.setState(stateWithAssets({ ...toAssetsState([ETH, { ...POL, price: undefined }]), stalePrices: [POL.id] }));
  await expect.element(home.caveat).toHaveTextContent('This total is incomplete.');

  home.setState(stateWithAssets(toAssetsState([ETH]), { settings: { basicFunctionalityEnabled: false } }));
  await expect.element(home.caveat).toHaveTextContent(/Prices from .+ Basic functionality is off\./);

  home.setState(stateWithAssets({ ...toAssetsState([ETH, USDC]), staleBalances: { [sampleAccount.id]: [USDC.id] } }));
  await expect.element(home.caveat).toHaveTextContent('Ethereum isn’t answering.');
  await expect.element(home.row('USDC')).toHaveAccessibleName(/last known amount/);
  await expect.element(home.row('ETH')).not.toHaveAccessibleName(/last known amount/);
});

it('names the section whose amount is out of date', async () => {
  const lines = { ...HOME, slices: { perps: () => ({ useSlice: useOldSlice }) } };
  const home = await show(stateWithAssets(toAssetsState([ETH])), WalletView, lines);
  await expect.element(home.total).toHaveTextContent('$3,400.00');
  await expect.element(home.caveat).toHaveTextContent('Perps: last known amount');
});

it('does not call a wallet empty whose money is all in another section', async () => {
  const lines = { ...HOME, slices: { perps: () => ({ useSlice: useOldSlice }) } };
  const home = await show(stateWithAssets(toAssetsState(NOTHING)), WalletView, lines);
  await expect.element(home.total).toHaveTextContent('$100.00');
  await expect.element(home.getByTestId(HomepageActionButtonsGridTestIds.SEND_BUTTON)).toBeVisible();
  await expect.element(home.getByTestId(ids.ALLOCATION_BAR)).toBeVisible();
  expect(home.getByTestId(BALANCE_EMPTY_STATE_TEST_ID).query()).toBeNull();
});

it.each(['control', 'treatment'])(
  'lets no amount into the page or its labels while they are hidden: %s',
  async (name) => {
    const controllers = {
      PreferencesController: { ...getDefaultPreferencesControllerState(), privacyMode: true },
      RemoteFeatureFlagController: { remoteFeatureFlags: { [HOMEPAGE_BALANCE_BREAKDOWN_AB_KEY]: name } },
    };
    const home = await show(stateWithAssets(toAssetsState([ETH, USDC]), { controllers }));
    await expect.element(home.row('USDC')).toBeVisible();
    await expect.element(home.getByTestId(ids.ALLOCATION_PRIVATE)).toBeVisible();
    expect(home.getByTestId(ids.ROW('tokens')).elements()).toHaveLength(name === 'treatment' ? 1 : 0);
    // Search only this screen, because the page also contains elements of other tests.
    const screen = home.getByTestId(WalletViewSelectorsIDs.WALLET_CONTAINER).element();
    expect(screen.innerHTML).not.toMatch(/\$\d|1\.5 ETH|250\.5 USDC/);
  },
);

it('draws the first ten of many tokens, and links to the others', async () => {
  const home = await show(stateWithAssets(toAssetsState([ETH, ...manyTokens])));
  await expect.element(home.row('T499')).toBeVisible();
  expect(home.getByTestId(/^asset-/).elements()).toHaveLength(10);
  await home.getByRole('button', { name: 'View all 501 tokens' }).click();
  expect(home.getRoute()).toMatchObject({ name: RouteNames.WALLET.TOKENS_FULL_VIEW });
});

it('draws only the visible rows of the complete list', async () => {
  const list = await show(stateWithAssets(toAssetsState([ETH, ...manyTokens])), TokensFullView);
  await expect.element(list.row('T499')).toBeVisible();
  expect(list.getByTestId(/^asset-/).elements().length).toBeLessThan(50);
});
