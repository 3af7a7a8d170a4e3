/*
 * Drives a real Engine against a simulated world of two chains and checks which NFTs and protocol
 * positions end up in its state. Helpers read the state of the controllers afresh on each call,
 * while `mint` writes straight to the chain, so the wallet learns of a token only through a later
 * `search` or `add`. The tests share one world and one wallet and run in order: detection stays
 * switched on after the first test, and the transfers, mints and currency change of one test are
 * still there for the next ones.
 */
import type { Hex } from '@nembra/primitives';
import { connectToChain, type controlWorld, type LocalWorld, testWallets } from 'local-world';
import { collections, tokens } from 'local-world/addresses';
import { encodeFunctionData, erc721Abi, erc1155Abi, parseAbi } from 'viem';
import { afterAll, beforeAll, describe, expect, it, vi } from 'vitest';
import { startAppWorld } from '~/test/startAppWorld';
import { type RunningWallet, startEngine } from '~/test/startEngine';

/**
 * In lower case because `allNfts` is read by this address as a key, and a checksummed spelling
 * would find nothing.
 */
const owner = testWallets.funded.addresses[0].toLowerCase() as Hex;
const other = testWallets.manyAccounts.addresses[3];
/**
 * Sixteen below the largest uint256 and far above 2 ** 53, so an id that passed through a `number`
 * anywhere would come back with other digits.
 */
const LARGEST_ID = 2n ** 256n - 17n;
const mintAbi = parseAbi(['function mint(address to, uint256 id, string uri)']);

let world: LocalWorld;
let control: ReturnType<typeof controlWorld>;
let wallet: RunningWallet;

beforeAll(async () => {
  ({ world, control } = await startAppWorld(1, 42161));
  // Loads the index of NFTs: a search would not wait that long for it on a busy machine.
  await control.setScenario('nfts', 'normal');
  wallet = await startEngine();
  const { accountTreeInitService } = await import('~/core/AccountTreeInitService');
  await accountTreeInitService.initializeAccountTree();
});
// The engine goes before the world that it talks to. The `?.` covers a `beforeAll` that failed
// before the wallet was started.
afterAll(async () => {
  await wallet?.Engine.destroyEngine();
  await world.stop();
});

const nfts = () => wallet.Engine.context.NftController;
const preferences = () => wallet.Engine.context.PreferencesController;
const list = (chainId: Hex = '0x1') => nfts().state.allNfts[owner]?.[chainId] ?? [];
/**
 * An NFT without a name appears as its id, such as `#4821`, so that it still counts in
 * comparisons.
 */
const names = () => list().map(({ name, tokenId }) => name ?? `#${tokenId}`);
const search = () => wallet.Engine.context.NftDetectionController.detectNfts(['0x1', '0xa4b1']);

const add = (id: string) => nfts().addNft(collections.horizons.address, id, 'mainnet');

async function mint({ id, uri, to = owner }: { id: bigint; uri: string; to?: Hex }): Promise<void> {
  const chain = connectToChain({ worldUrl: world.url, chainId: 1 });
  const { address } = collections.horizons;
  const [account] = testWallets.manyAccounts.addresses;
  await chain.writeContractSync({ account, address, abi: mintAbi, functionName: 'mint', args: [to, id, uri] });
}

it('searches for NFTs only when their owner wants it, and then finds all but the spam', async () => {
  // This search has to run before the preference is set: the empty request log shows that nothing
  // was asked for, not just that nothing was stored.
  await search();
  expect(await control.readRequests('nfts')).toEqual([]);
  preferences().setUseNftDetection(true);
  await search();
  // The exact list also proves that nothing else was kept on mainnet. For the second chain,
  // `arrayContaining` checks only that the two names are present.
  expect(names().sort()).toEqual(['#4821', 'Aster 51', 'Dune 214', 'Season pass', 'Tide 87']);
  expect(list('0xa4b1').map(({ name }) => name)).toEqual(expect.arrayContaining(['Orbit 9', 'Patch 1032']));
  expect(list().find(({ name }) => name === 'Season pass')).toMatchObject({ standard: 'ERC1155', balance: '5' });
  expect(list().find(({ name }) => name === 'Dune 214')).toMatchObject({
    topBid: { native: '0.5' },
    attributes: expect.arrayContaining([{ traitType: 'Ridges', value: '4' }]),
  });
});

it('notices on chain that an NFT was given away', async () => {
  const { passes, horizons } = collections;
  // Returns once the wallet itself has the transaction as confirmed, so the two transfers below
  // run one after the other.
  const send = async (params: { to: Hex; data: Hex }) => {
    const { transactionMeta } = await wallet.add({ from: owner, value: '0x0', ...params });
    await wallet.approve(transactionMeta.id);
    await vi.waitFor(() => expect(wallet.read(transactionMeta.id)?.status).toBe('confirmed'), 30_000);
  };
  // The arguments after the addresses are the id 5 and the amount 3: of the 5 passes held before,
  // 2 remain.
  await send({
    to: passes.address,
    data: encodeFunctionData({
      abi: erc1155Abi,
      functionName: 'safeTransferFrom',
      args: [owner, other, 5n, 3n, '0x'],
    }),
  });
  await send({
    to: horizons.address,
    data: encodeFunctionData({ abi: erc721Abi, functionName: 'transferFrom', args: [owner, other, 87n] }),
  });
  await vi.waitFor(() => {
    expect(list().find(({ name }) => name === 'Season pass')?.balance).toBe('2');
    expect(list().find(({ name }) => name === 'Tide 87')?.isCurrentlyOwned).toBe(false);
  }, 30_000);

  // Simulates an index that has not seen the transfer yet.
  const [tide, pass] = ['Tide 87', 'Season pass'].map((name) => list().find((nft) => nft.name === name)!);
  // Offers the wallet the outdated facts again: Tide 87 without any word on its ownership, and the
  // passes with their old balance of 5. What was read from the chain has to win over both.
  const late = [tide!, { ...pass!, balance: '5' }].map(({ address, tokenId, chainId, standard, balance, name }) => ({
    ...{ address, tokenId, chainId, standard, balance },
    metadata: { name },
  }));
  await nfts().addNfts(late, owner);
  expect(list().find(({ name }) => name === 'Tide 87')?.isCurrentlyOwned).toBe(false);
  expect(list().find(({ name }) => name === 'Season pass')?.balance).toBe('2');

  // A chain that gives no answer must not count as "not owned". The call may fail or succeed,
  // hence the empty `catch`; what matters is that Dune 214 keeps its mark.
  await control.setChainScenario({ network: 'mainnet', scenario: 'down' });
  await nfts()
    .checkAndUpdateAllNftsOwnershipStatus('mainnet')
    .catch(() => {});
  // Restored before the expectation, so that a failure there does not leave the chain down for
  // later tests.
  await control.setChainScenario({ network: 'mainnet', scenario: 'normal' });
  expect(list().find(({ name }) => name === 'Dune 214')?.isCurrentlyOwned).toBe(true);
});

describe('an NFT that is added by hand', () => {
  it('is read from its contract, with every digit of its id, and comes back after it was removed', async () => {
    await mint({ id: LARGEST_ID, uri: 'data:application/json,{"name":"Far away"}' });
    const id = LARGEST_ID.toString();
    // The spaces around the id must not become part of it: the stored `tokenId` is compared with
    // the bare digits.
    await add(` ${id} `);
    expect(list().at(-1)).toMatchObject({ name: 'Far away', tokenId: id, isCurrentlyOwned: true });
    // Removal also has to hold against the search that follows; only adding the NFT by hand again
    // brings it back.
    nfts().removeAndIgnoreNft(collections.horizons.address, id, 'mainnet');
    await search();
    expect(names()).not.toContain('Far away');
    await add(id);
    expect(names()).toContain('Far away');
  });

  // Id 87 is refused because the transfer test gave it away, so this case depends on that test.
  // `0x57` is the same number in hex, but is refused for its form before ownership matters.
  it.each([
    { address: collections.horizons.address, id: '87', reason: 'not-owned' },
    { address: collections.horizons.address, id: '555', reason: 'not-owned' },
    { address: collections.horizons.address, id: '1.5', reason: 'token-id' },
    { address: collections.horizons.address, id: '0x57', reason: 'token-id' },
    { address: tokens.dollar.address, id: '1', reason: 'no-nft' },
    { address: other, id: '1', reason: 'no-nft' },
    { address: 'horizons.eth', id: '1', reason: 'address' },
  ])('is refused for $reason', async ({ address, id, reason }) => {
    await expect(nfts().addNft(address, id, 'mainnet')).rejects.toMatchObject({ reason });
  });
});

describe('text that strangers write', () => {
  it('is cut, cleaned or left out, and harms no other NFT', async () => {
    const document = {
      name: 'x'.repeat(10_000),
      image: 'javascript:alert(1)',
      animation_url: 'file:///data/data/com.vornel.wallet/keys',
      external_url: 'nembra://send',
      attributes: 'many',
    };
    await mint({ id: 900n, uri: `data:application/json,${encodeURIComponent(JSON.stringify(document))}` });
    // JSON that breaks off after its first brace. The next token points to a picture where a
    // document is expected.
    await mint({ id: 901n, uri: 'data:application/json,{' });
    await mint({ id: 902n, uri: `${world.url}/nfts/media/dune.png` });
    // Turning this object into a string throws a TypeError, since its `toString` is no function.
    // The token itself is not checked below; it must not keep the search from storing the others.
    await mint({ id: 904n, uri: 'data:application/json,{"background_color":{"toString":1}}' });
    await search();
    const [hostile, broken, picture] = ['900', '901', '902'].map((id) => list().find(({ tokenId }) => tokenId === id));
    expect(hostile?.name?.length).toBeLessThanOrEqual(101);
    for (const key of ['image', 'animation', 'externalLink', 'attributes']) expect(hostile).not.toHaveProperty(key);
    for (const nft of [broken, picture]) expect(nft).toMatchObject({ isCurrentlyOwned: true });
  });

  it('links to no known phishing site, also when the first check failed', async () => {
    const uri = (id: number) =>
      `data:application/json,${JSON.stringify({ name: `Claim ${id}`, external_url: `https://malicious.example/${id}` })}`;
    // Gives one entry for each "Claim" NFT, in stored order, with `undefined` where the link was
    // left out.
    const readLinks = () =>
      list().flatMap(({ name, externalLink }) => (name?.startsWith('Claim') ? [externalLink] : []));
    await mint({ id: 910n, uri: uri(910) });
    await add('910');
    expect(readLinks()).toEqual([undefined]);
    // While media are off, the link of 911 is stored as it came. Switching them on again has to
    // remove it without another `add`, which happens in the background, hence the `waitFor`.
    preferences().setDisplayNftMedia(false);
    await mint({ id: 911n, uri: uri(911) });
    await add('911');
    expect(readLinks()).toEqual([undefined, 'https://malicious.example/911']);
    preferences().setDisplayNftMedia(true);
    await vi.waitFor(() => expect(readLinks()).toEqual([undefined, undefined]));
  });

  it('wastes neither disk space nor time in a large collection', async () => {
    const collector = testWallets.manyAccounts.addresses[7];
    const image = `data:image/png;base64,${'A'.repeat(390_000)}`;
    // Ids 0 to 99 carry an image of 390,000 characters, about 39 million in all. The limit of 10
    // million below leaves room for 25 of them at most, so the wallet has to drop the rest while
    // keeping all 2,000 names.
    const found = Array.from({ length: 2_000 }, (_, id) => ({
      address: collections.horizons.address,
      tokenId: `${id}`,
      chainId: '0x1' as const,
      standard: 'ERC721' as const,
      metadata: { name: `Gift ${id}`, ...(id < 100 && { image }) },
    }));
    const start = performance.now();
    // Forty calls of 50 NFTs, so the time limit also covers the cost of adding to a list that
    // keeps growing.
    for (let first = 0; first < found.length; first += 50)
      await nfts().addNfts(found.slice(first, first + 50), collector);
    const kept = nfts().state.allNfts[collector.toLowerCase()]?.['0x1'] ?? [];
    expect(kept.filter(({ name }) => name)).toHaveLength(2_000);
    expect(JSON.stringify(kept).length).toBeLessThan(10_000_000);
    expect(performance.now() - start).toBeLessThan(10_000);
  });

  it('is requested only while its owner allows it', async () => {
    preferences().setIsIpfsGatewayEnabled(false);
    preferences().setDisplayNftMedia(false);
    await mint({ id: 903n, uri: `${world.url}/nfts/media/secret.json` });
    // Earlier tests have left requests in both logs, so the count from just before `add` is
    // compared instead of expecting empty logs.
    const before = [await control.readRequests('ipfs'), await control.readRequests('nfts')].flat().length;
    await add('903');
    expect([await control.readRequests('ipfs'), await control.readRequests('nfts')].flat()).toHaveLength(before);
    // Allowing it again is enough: the document that was held back is requested without a second
    // `add`.
    preferences().setDisplayNftMedia(true);
    preferences().setIsIpfsGatewayEnabled(true);
    await vi.waitFor(async () =>
      expect((await control.readRequests('nfts')).map(({ path }) => path)).toContain('/media/secret.json'),
    );
  });
});

describe('positions in protocols', () => {
  const positions = () => wallet.Engine.context.DeFiPositionsControllerV2;
  const read = () => Object.values(positions().state.allDeFiPositionsV2).flat();

  it('are asked for until they are complete', async () => {
    const { ReduxService } = await import('~/core/redux/ReduxService');
    const { setCompletedOnboarding } = await import('~/actions/onboarding');
    ReduxService.store.dispatch(setCompletedOnboarding(true));
    await control.run('accounts', 'processPositions', { rounds: 1 });
    await positions().fetchDeFiPositions();
    expect(Object.values(positions().state.statusByAccount)).toEqual(['current']);
    expect(read().map(({ positionType }) => positionType)).toEqual(
      expect.arrayContaining(['supply', 'borrow', 'reward', 'stake']),
    );
    const { EngineService } = await import('~/core/EngineService');
    const { selectSelectedDeFiPositionsV2 } = await import('~/selectors/defiPositionsController');
    // The selector reads the Redux store, so the state of the engine is flushed into it first.
    EngineService.flushState();
    const { status, positions: shown } = selectSelectedDeFiPositionsV2(ReduxService.store.getState());
    expect({ status, shown }).toEqual({ status: 'current', shown: read() });
  });

  it("are not shown in the user's new currency before they are valued in it", async () => {
    const { ReduxService } = await import('~/core/redux/ReduxService');
    const { EngineService } = await import('~/core/EngineService');
    const { selectSelectedDeFiPositionsV2 } = await import('~/selectors/defiPositionsController');
    const readShown = () => {
      EngineService.flushState();
      return selectSelectedDeFiPositionsV2(ReduxService.store.getState());
    };
    // The positions fetched by the previous test are still valued in the old currency. Until the
    // next fetch the selector reports them as unknown and shows none, rather than old amounts
    // under a new currency.
    await wallet.Engine.context.AssetsController.setSelectedCurrency('jpy');
    expect(readShown()).toMatchObject({ isKnown: false, positions: [] });
    await positions().fetchDeFiPositions();
    expect(readShown()).toMatchObject({ isKnown: true, status: 'current', positions: read() });
  });

  it('stay, and are called unavailable, when the service fails', async () => {
    await control.setScenario('accounts', 'down');
    await positions().fetchDeFiPositions();
    await control.setScenario('accounts', 'normal');
    expect(Object.values(positions().state.statusByAccount)).toEqual(['unavailable']);
    // These are the positions of the last successful fetch: a failure changes the status but does
    // not empty the list.
    expect(read()).not.toHaveLength(0);
  });
});
