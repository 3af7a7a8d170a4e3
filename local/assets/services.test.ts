import { type AccountTransaction, type ApiPlatformClient, createApiPlatformClient } from '@nembra/api-platform-client';
import { encodeAbiParameters, erc20Abi, type Hex, pad, parseAbiParameters, parseEther } from 'viem';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { connectToChain, type LocalWorld, stablecoins, startLocalWorld, testWallets, tokens } from '..';
import { readContract } from '../chain/contracts';
import { BANK } from '../chain/tokens';
import { createFreshAccount } from './startAssets';

const [payer] = testWallets.manyAccounts.addresses;

let world: LocalWorld;
let chain: ReturnType<typeof connectToChain>;
let client: ApiPlatformClient;

beforeAll(async () => {
  world = await startLocalWorld({ blocks: 'instant' });
  chain = connectToChain({ worldUrl: world.url, chainId: 1 });
  const apiUrls = { ACCOUNTS: `${world.url}/accounts`, PRICES: `${world.url}/prices`, TOKEN: `${world.url}/tokens` };
  client = createApiPlatformClient({ clientProduct: 'test', clientVersion: '1', apiUrls });
});
afterAll(() => world.stop());

const mined = async (sent: Promise<Hex>) => chain.waitForTransactionReceipt({ hash: await sent });

it('lists received and sent transfers in pages, and drops those that the chain has reverted', async () => {
  const { address } = createFreshAccount();
  const accountIds = [`eip155:1:${address}`, `eip155:999:${address}`];
  await mined(chain.sendTransaction({ account: payer, to: address, value: parseEther('1') }));
  await chain.mint({ token: tokens.dollar.address, to: address, amount: 5n });
  const snapshot = await chain.snapshot();
  const stranger = createFreshAccount().address;
  expect(await client.accounts.fetchV2ActiveNetworks([address, stranger])).toEqual({
    accounts: [
      { address, activeChains: [1] },
      { address: stranger, activeChains: [] },
    ],
  });

  await chain.impersonateAccount({ address });
  const transfer = {
    account: address,
    address: tokens.dollar.address,
    abi: erc20Abi,
    functionName: 'transfer',
  } as const;
  await mined(chain.writeContract({ ...transfer, args: [payer, 6n], gas: 100_000n }));
  // This contract forwards coins.
  const { abi, deployedBytecode } = await readContract('BatchExecutor');
  const batcher = testWallets.manyAccounts.addresses[1];
  const executor = await chain.deploy('BatchExecutor');
  expect(await chain.getCode({ address: executor })).toBe(deployedBytecode);
  await chain.setCode({ address: batcher, bytecode: `0xef0100${executor.slice(2)}` });
  const calls = encodeAbiParameters(parseAbiParameters('(address, uint256, bytes)[]'), [[[address, 9n, '0x']]]);
  const args = [pad('0x01', { dir: 'right' }), calls];
  await mined(chain.writeContract({ account: batcher, address: batcher, abi, functionName: 'execute', args }));

  const transactions: AccountTransaction[] = [];
  let cursor: string | undefined;
  do {
    const page = await client.accounts.fetchV4MultiAccountTransactions(accountIds, { cursor, limit: 3 });
    expect(page.unprocessedNetworks).toEqual(['eip155:999']);
    transactions.push(...page.data);
    cursor = page.pageInfo.endCursor;
  } while (cursor);
  expect(transactions).toMatchObject([
    { valueTransfers: [{ to: address, amount: '9', transferType: 'internal' }] },
    { from: address, isError: true, methodId: '0xa9059cbb', valueTransfers: [] },
    { valueTransfers: [{ to: address, amount: '5', symbol: 'LUSD', decimal: 6, transferType: 'erc20' }] },
    {
      chainId: 'eip155:1',
      value: String(parseEther('1')),
      gasUsed: '21000',
      valueTransfers: [{ transferType: 'normal' }],
    },
  ]);

  await chain.revert({ id: snapshot });
  expect((await client.accounts.fetchV4MultiAccountTransactions(accountIds)).data).toHaveLength(2);
});

it('answers for a chain that is not running, without starting it', async () => {
  const addresses = [payer, ...testWallets.funded.addresses, ...testWallets.new.addresses, BANK];
  const accountIds = [...addresses.map((address) => `eip155:56:${address}`), `eip155:10:${payer}`];
  const ask = () =>
    Promise.all([
      client.accounts.fetchV5MultiAccountBalances(accountIds, { staleTime: 0 }),
      client.accounts.fetchV4MultiAccountTransactions(accountIds, {}, { staleTime: 0 }),
      client.token.fetchTokenList('56', {}, { staleTime: 0 }),
    ]);
  const before = await ask();
  const described = await (await fetch(`${world.url}/control`)).json();
  for (const chainId of [10, 56]) expect(described).not.toHaveProperty(`chains.nodes.${chainId}`);

  const bnb = connectToChain({ worldUrl: world.url, chainId: 56 });
  await Promise.all([bnb.getChainId(), connectToChain({ worldUrl: world.url, chainId: 10 }).getChainId()]);
  expect(await ask()).toEqual(before);
  await bnb.setBalance({ address: payer, value: parseEther('3') });
  expect((await ask())[0].balances[0]?.balance).toBe('3');
});

it('finds deployed tokens, and returns price histories consistent with the price and its change', async () => {
  const { queryClient, prices, token } = client;
  const found = await queryClient.fetchQuery(token.getSearchTokensQueryOptions(['eip155:1'], 'local co'));
  expect(found).toMatchObject([{ symbol: 'LCOIN' }]);
  const { assetId } = found[0]!;
  expect(await queryClient.fetchQuery(token.getV3AssetsQueryOptions([assetId]))).toEqual(found);

  const market = (await prices.fetchV3SpotPrices([assetId], { currency: 'eur' }))[assetId];
  const [chainId = '', asset = ''] = assetId.split('/');
  const history = await queryClient.fetchQuery(
    prices.getV3HistoricalPricesQueryOptions(chainId, asset, { currency: 'eur', timePeriod: '1d' }),
  );
  const [first = 0, last = 0] = [history.prices[0]?.[1], history.prices.at(-1)?.[1]];
  expect(last).toBe(market?.price);
  expect((last / first - 1) * 100).toBeCloseTo(market?.pricePercentChange1d ?? 0);
});

it('lists the first tokens with their logos, but has no logo for a token that copies a name', async () => {
  const arbitrum = connectToChain({ worldUrl: world.url, chainId: 42161 });
  const impostor = await arbitrum.deploy('Token', ['USD Coin', 'USDC', 6]);
  const [genuine, copy] = await (await fetch(`${world.url}/tokens/tokens/42161`)).json();
  expect([genuine.address, copy.address, copy.iconUrl]).toEqual([
    stablecoins.arbitrumUsdc.address.toLowerCase(),
    impostor,
    undefined,
  ]);
  const picture = await fetch(genuine.iconUrl);
  expect([picture.headers.get('content-type'), (await picture.text()).slice(1, 4)]).toEqual(['image/png', 'PNG']);
  expect((await fetch(genuine.iconUrl.replace(genuine.address, impostor))).status).toBe(404);
});
