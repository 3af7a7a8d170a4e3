import { Messenger } from '@nembra/controller-host';
import { buildEvmCaip19AssetId, SolScope, ZERO_ADDRESS } from '@nembra/primitives';
import { erc20Abi, toHex } from 'viem';
import { afterAll, afterEach, beforeAll, expect, it, vi } from 'vitest';
import { connectToChain, controlWorld, type LocalWorld, startLocalWorld, testWallets, tokens } from '..';
import { readContract } from '../chain/contracts';

const [address] = testWallets.funded.addresses;
const ETHER = 'eip155:1/slip44:60';

let world: LocalWorld;
let chain: ReturnType<typeof connectToChain>;
let stop: (() => Promise<void>) | undefined;

beforeAll(async () => {
  world = await startLocalWorld({ blocks: 'instant' });
  chain = connectToChain({ worldUrl: world.url, chainId: 1 });
  // The build settings read this when the app's modules load.
  vi.stubEnv('EXPO_PUBLIC_LOCAL_WORLD', world.url);
  // Load the app and start the chain before the first test: on a busy machine both take longer than its time-out.
  await Promise.all([import('~/test/startWallet'), vi.waitFor(() => chain.getBlockNumber(), 60_000)]);
});
afterEach(() => stop?.());
afterAll(() => world.stop());

const soon = <Value>(read: () => Value) => expect.poll(read, { timeout: 20_000, interval: 20 });

async function start({ flags = 'normal' } = {}) {
  await controlWorld(world.url).setScenario('flags', flags);
  const { startSignedInWallet } = await import('~/test/startWallet');
  const { Engine } = await import('~/core/Engine');
  const { selectIsAssetsUnifyStateEnabled } = await import('~/selectors/featureFlagController/assetsUnifyState');
  const wallet = await startSignedInWallet();
  stop = wallet.stop;
  const { context } = Engine;
  context.NetworkEnablementController.enableNetwork('0x1');
  const { id } = context.AccountsController.getSelectedAccount();
  await soon(() => context.AssetsController.state.balanceStatus[id]?.['eip155:1']).toBe('fresh');
  await soon(() => context.CurrencyRateController.state.currencyRates.ETH?.conversionRate).toBe(2500);
  await soon(() => selectIsAssetsUnifyStateEnabled(wallet.store.getState())).toBe(flags === 'normal');
  return { Engine, id, ...context };
}

it.each([
  { unified: 'on', flags: 'normal' },
  { unified: 'off', flags: 'empty' },
])('the separate asset controllers match the chain with the unified state $unified', async ({ flags }) => {
  const { Engine, TokenBalancesController, AccountTrackerController, TokensController, ...others } = await start({
    flags,
  });
  const token = { address: tokens.coin.address, abi: erc20Abi } as const;
  await chain.mint({ token: token.address, to: address, amount: 123_456_789_012_345_678_901n });
  await chain.setBalance({ address, value: (await chain.getBalance({ address })) + 1n });
  await TokenBalancesController.updateBalances({ chainIds: ['0x1'] });
  await AccountTrackerController.refresh(['mainnet']);

  const coins = toHex(await chain.getBalance({ address }));
  const amounts = await Promise.all(
    Object.values(tokens).map(async (held) => [
      held.address,
      toHex(await chain.readContract({ ...token, address: held.address, functionName: 'balanceOf', args: [address] })),
    ]),
  );
  const owner = others.AccountsController.getSelectedAccount().address;
  await soon(() => TokenBalancesController.state.tokenBalances[owner]?.['0x1']).toEqual({
    [ZERO_ADDRESS]: coins,
    ...Object.fromEntries(amounts),
  });
  expect(AccountTrackerController.state.accountsByChainId['0x1']).toEqual({ [address]: { balance: coins } });
  expect(TokensController.state.allTokens['0x1']?.[owner]).toMatchObject(Object.values(tokens));
  expect(others.TokenRatesController.state.marketData['0x1']?.[token.address]).toMatchObject({
    price: 1.84 / 2500,
    currency: 'ETH',
  });
  await soon(() => Engine.hasFunds()).toBe(true);
  expect(Engine.getTotalEvmFiatAccountBalance().ethFiat).toBeGreaterThanOrEqual(250_000);

  await TokensController.ignoreTokens([token.address.toLowerCase()], 'mainnet');
  expect(TokensController.state.allIgnoredTokens['0x1']?.[owner]).toEqual([token.address]);
  await TokensController.addTokens([tokens.coin], 'mainnet');
  expect(TokensController.state.allIgnoredTokens).toEqual({});
  await expect(TokensController.addTokens([{ ...tokens.coin, address: ZERO_ADDRESS }], 'mainnet')).rejects.toThrow();
});

it('keeps balances, settings and the currency after a restart, and nothing after a reset', async () => {
  const { id, AssetsController, CurrencyRateController } = await start();
  AssetsController.hideAsset(buildEvmCaip19AssetId(tokens.ticket.address, '0x1'));
  CurrencyRateController.setCurrentCurrency('eur');
  await soon(() => CurrencyRateController.state.currencyRates.ETH).toMatchObject({
    conversionRate: 2250,
    usdConversionRate: 2500,
  });
  const { Engine } = await import('~/core/Engine');
  await Engine.context.KeyringController.setLocked();
  const { assetsBalance, assetPreferences } = AssetsController.state;
  await stop?.();

  const { startWallet } = await import('~/test/startWallet');
  ({ stop } = await startWallet());
  const { state } = Engine.context.AssetsController;
  expect(state).toMatchObject({ assetsBalance, assetPreferences, selectedCurrency: 'eur' });
  expect([state.assetsPrice[ETHER]?.price, state.balanceStatus[id]]).toEqual([2250, undefined]);

  await Engine.resetState();
  expect(Engine.context.AssetsController.state.assetsBalance).toEqual({});
  expect(Engine.context.TokensController.state).toEqual({ allTokens: {}, allIgnoredTokens: {} });
});

it('applies a pushed balance without changing the name of a known token', async () => {
  const { Engine, id, AssetsController } = await start();
  // Stop polling, so that only the push can change the balance.
  Engine.context.ClientController.setUiOpen(false);
  const service = new Messenger<
    'AccountActivityService',
    never,
    { type: 'AccountActivityService:balanceUpdated'; payload: [object] }
  >({
    namespace: 'AccountActivityService',
    parent: Engine.controllerMessenger,
  });
  const assetId = 'eip155:5000/slip44:5';
  const updates = [ETHER, assetId].map((type) => ({
    asset: { type, unit: 'PUSHED', decimals: 3 },
    postBalance: { amount: '1500' },
  }));
  service.publish('AccountActivityService:balanceUpdated', { address, chain: 'eip155:1', updates });
  await soon(() => AssetsController.getAccountAssetByID(id, assetId)).toMatchObject({
    balance: { amount: '1.5' },
    metadata: { symbol: 'PUSHED' },
  });
  expect(AssetsController.state.assetsInfo[ETHER]).toMatchObject({ symbol: 'ETH', decimals: 18 });
});

it('shows and hides assets of other chains through their own controllers', async () => {
  const { AssetsController, MultichainAssetsController, MultichainAssetsRatesController } = await start();
  const assetId = `${SolScope.Mainnet}/slip44:501` as const;
  await AssetsController.handleAssetsUpdate(
    {
      assetsInfo: { [assetId]: { type: 'native', symbol: 'SOL', name: 'Solana', decimals: 9 } },
      assetsPrice: { [assetId]: { price: 150, lastUpdated: 1 } },
    },
    'test',
  );
  expect(MultichainAssetsController.state.assetsMetadata).toEqual({
    [assetId]: expect.objectContaining({ symbol: 'SOL' }),
  });
  expect(MultichainAssetsRatesController.state.conversionRates).toEqual({
    [assetId]: expect.objectContaining({ rate: '150' }),
  });
  await MultichainAssetsController.ignoreAssets([assetId], 'any');
  expect(AssetsController.state.assetPreferences[assetId]).toEqual({ hidden: true });
});

it('tells ERC-20, ERC-721 and ERC-1155 contracts apart, and finds a token without a balance', async () => {
  const {
    AssetsContractController: contracts,
    NetworkController,
    TokenSearchDiscoveryDataController: search,
  } = await start();
  const [pieces, editions] = [
    await chain.deploy('Collectible', ['Birds', 'BIRD']),
    await chain.deploy('Edition', ['Stamps']),
  ];
  const [minter] = testWallets.manyAccounts.addresses;
  const mint = async (contract: string, at: `0x${string}`, args: unknown[]) => {
    const { abi } = await readContract(contract);
    const hash = await chain.writeContract({ account: minter, address: at, abi, functionName: 'mint', args });
    await chain.waitForTransactionReceipt({ hash });
  };
  await mint('Collectible', pieces, [address, 7n, 'data:,bird']);
  await mint('Edition', editions, [address, 3n, 10n, 'data:,stamp']);

  // Update the newest block: the wallet answers as of the last block that it has seen.
  await NetworkController.getNetworkClientById('mainnet').blockTracker.checkForLatestBlock();

  const { address: dollar, ...facts } = tokens.dollar;
  const balance = 2_500_000_000n;
  expect(await contracts.getTokenStandardAndDetails(dollar, address)).toEqual({ standard: 'ERC20', ...facts, balance });
  expect(await contracts.getTokenStandardAndDetails(pieces, address, '7')).toEqual({
    standard: 'ERC721',
    name: 'Birds',
    symbol: 'BIRD',
  });
  expect(await contracts.getTokenStandardAndDetails(editions, address, '3')).toMatchObject({
    standard: 'ERC1155',
    balance: 10n,
  });
  expect(await contracts.getERC721TokenURI(pieces, '7')).toBe('data:,bird');
  expect(await contracts.getERC1155TokenURI(editions, '3')).toBe('data:,stamp');
  expect(await contracts.getERC20BalanceOf(dollar, address, 'mainnet')).toBe(balance);
  expect(await contracts.getBalancesInSingleCall(address, [dollar, minter])).toEqual({ [dollar]: balance });
  await expect(contracts.getTokenStandardAndDetails(minter)).rejects.toThrow('Unable to determine contract standard');
  await expect(contracts.getERC20TokenDecimals(minter)).rejects.toThrow('no usable answer');

  await search.fetchTokenDisplayData('0x1', dollar);
  await search.fetchTokenDisplayData('0x1', minter);
  expect(search.state.tokenDisplayData).toMatchObject([{ found: false }, { token: facts, price: { price: 1 } }]);
});
