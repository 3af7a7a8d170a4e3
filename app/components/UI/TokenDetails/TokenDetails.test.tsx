import { SolScope } from '@nembra/primitives';
import { BANK, tokens } from 'local-world/addresses';
import { testWallets } from 'local-world/wallets';
import { erc20Abi } from 'viem';
import { afterEach, expect, it, onTestFinished, vi } from 'vitest';
import { page } from 'vitest/browser';
import { toggleBasicFunctionality } from '~/actions/settings';
import { getAssetTestId } from '~/components/UI/Tokens';
import { KestlyticsEvents } from '~/core/Analytics';
import { Engine } from '~/core/Engine';
import { bringMoxelAccountsUpToDate } from '~/core/MoxelAccounts';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { simulatedPhone } from '~/platform/simulated-phone';
import { WalletView } from '~/screens/Wallet';
import { HOME_TABLES } from '~/tables/home';
import { addMoxelAccount, SOL } from '~/test/addMoxelAccount';
import { addPayingAccount } from '~/test/addPayingAccount';
import { renderFeature } from '~/test/renderFeature';
import { selectNewAccount } from '~/test/selectNewAccount';
import { analytics } from '~/util/analytics';
import type { TokenRecord } from '~/util/assets';
import { TOKEN_DETAILS_SCREENS } from './routes';
import { TokenOverviewSelectorsIDs as ids } from './testIds';

const FEATURE = { screens: TOKEN_DETAILS_SCREENS };
const open = (token: TokenRecord) => NavigationHolder.navigation?.navigate('AssetStackFlow', token);
const action = (key: string) => page.getByTestId(`${ids.ACTION_BUTTON}${key}`);

afterEach(() => {
  vi.restoreAllMocks();
});

it('shows a token without a price, updates when it is sold, and reports its opening once', async () => {
  await renderFeature({ ...FEATURE, home: WalletView, tables: { home: () => HOME_TABLES } }, testWallets.new);
  const { chain, from } = await addPayingAccount();
  const { AccountsController, AssetsController, TokensController } = Engine.context;
  const account = AccountsController.getAccountByAddress(from)!;
  AccountsController.setSelectedAccount(account.id);
  await TokensController.addToken({ ...tokens.ticket, networkClientId: 'mainnet' });
  const track = vi.spyOn(analytics, 'trackEvent');
  await page.getByTestId(getAssetTestId('LTICKET')).click();

  const balance = page.getByTestId(ids.BALANCE);
  await expect.element(page.getByTestId(ids.PRICE_CHANGE)).toHaveTextContent('No price is available');
  await expect.element(page.getByTestId(ids.PRICE)).toHaveTextContent('—');
  await expect.element(balance).toHaveTextContent('100 LTICKET—');
  await expect.element(page.getByTestId(ids.TOKEN_DETAILS)).toHaveTextContent('Decimals0');
  await expect.element(action('send')).toBeEnabled();

  await chain.impersonateAccount({ address: from });
  const sale = { address: tokens.ticket.address, abi: erc20Abi, functionName: 'transfer', args: [BANK, 100n] } as const;
  const hash = await chain.writeContract({ ...sale, account: from, chain: null });
  await chain.mine({ blocks: 1 });
  await chain.waitForTransactionReceipt({ hash });
  await AssetsController.getAssets([account], { chainIds: ['eip155:1'], forceUpdate: true });
  await expect.element(balance).toHaveTextContent('Your balance0 LTICKET');
  await expect.element(action('send')).toBeDisabled();

  const openings = track.mock.calls.filter(([{ name }]) => name === KestlyticsEvents.TOKEN_DETAILS_OPENED.category);
  expect(openings.map(([{ properties }]) => properties)).toMatchObject([
    { source: 'mobile-token-list', token_symbol: 'LTICKET', chain_id: '0x1' },
  ]);
});

it('claims no balance on a network that the wallet lacks, and reads it once the network is added', async () => {
  await renderFeature(FEATURE);
  open({ chainId: '0xabcdef', address: tokens.coin.address });
  await expect.element(page.getByTestId(ids.NETWORK_NOTICE)).toHaveTextContent('Network 11259375');
  await expect.element(page.getByTestId(ids.BALANCE)).toHaveTextContent('Your balance——');
  await expect.element(action('receive')).toBeDisabled();
  NavigationHolder.navigation?.goBack();
  await expect.element(page.getByTestId(ids.CONTAINER)).not.toBeInTheDocument();

  open({ chainId: '0xa86a', address: 'eip155:43114/slip44:9005', symbol: 'AVAX', decimals: 18, isNative: true });
  await expect.element(page.getByTestId(ids.PRICE)).toHaveTextContent('$20.00');
  await page.getByTestId(ids.NETWORK_NOTICE).getByRole('button').click();
  await page.getByRole('dialog').getByRole('button', { name: 'Add', exact: true }).click();
  await expect.element(page.getByTestId(ids.BALANCE)).toHaveTextContent(/\d AVAX/);

  simulatedPhone.set({ isOnline: false });
  onTestFinished(() => simulatedPhone.set({ isOnline: true }));
  await expect.element(page.getByTestId(ids.BALANCE_NOTICE)).toHaveTextContent("couldn't update your AVAX balance");
  await expect.element(page.getByTestId(ids.PRICE_CHANGE)).toHaveTextContent('last known price');
  await expect.element(action('send')).toBeDisabled();
});

it('does not present an outdated price as the current one', async () => {
  const { store } = await renderFeature(FEATURE);
  open({ chainId: '0x1', address: tokens.coin.address });
  await expect.element(page.getByTestId(ids.BALANCE)).toHaveTextContent(/LCOIN\$/);
  await expect.poll(() => Object.keys(Engine.context.AssetsController.state.assetsPrice)).not.toEqual([]);
  await expect.element(page.getByTestId(ids.PRICE_CHANGE)).toHaveTextContent('today');

  store.dispatch(toggleBasicFunctionality(false));
  await expect.element(page.getByTestId(ids.PRICE_CHANGE)).toHaveTextContent('last known price');
  await expect.element(page.getByTestId(ids.PRICE)).toHaveTextContent('$1.84');
});

it('offers to receive only what the selected account has an address for', async () => {
  await renderFeature(FEATURE, testWallets.new);
  await Engine.context.RemoteFeatureFlagController.updateRemoteFeatureFlags();
  await bringMoxelAccountsUpToDate();
  open({ chainId: SolScope.Mainnet, address: `${SolScope.Mainnet}/slip44:501`, symbol: 'SOL', decimals: 9 });
  await expect.element(action('receive')).toBeEnabled();
  await selectNewAccount();
  await expect.element(action('receive')).toBeDisabled();
});

it('shows a percentage over three months that fits the amount beside it', async () => {
  await renderFeature(FEATURE);
  await addMoxelAccount();
  await expect.poll(() => Engine.context.AssetsController.state.assetsPrice[SOL], { timeout: 20_000 }).toBeDefined();
  open({ chainId: SolScope.Mainnet, address: SOL, symbol: 'SOL', decimals: 9 });
  await page.getByTestId(`${ids.RANGE_BUTTON}3m`).click();
  await expect.element(page.getByTestId(ids.PRICE)).toHaveTextContent('$150.00');
  // The price was $151.66 then.
  await expect.element(page.getByTestId(ids.PRICE_CHANGE)).toHaveTextContent('-$1.66 (-1.10%) past 3 months');
});
