/*
 * Runs the token discovery against a local chain and a signed-in wallet, and checks what ends up
 * in the AssetsController's state. Both tests share one world and one phone, so whatever the first
 * one lists or hides is still there in the second. App modules are imported dynamically, after
 * `startAppWorld` has resolved.
 */
import { connectToChain, type LocalWorld, testWallets, VORN_CHAIN_ID, vornTokens } from 'local-world';
import { parseUnits } from 'viem';
import { afterAll, beforeAll, expect, it, onTestFinished, vi } from 'vitest';
import { startAppWorld } from '~/test/startAppWorld';
import type { StartedWallet } from '~/test/startWallet';

const [wallet] = testWallets.new.addresses;
const { vorn, wld, zelk } = vornTokens;
const assetOf = ({ address }: { address: string }) => `eip155:10/erc20:${address.toLowerCase()}` as const;

let world: LocalWorld;
let phone: StartedWallet;

beforeAll(async () => {
  ({ world } = await startAppWorld());
  for (const method of ['log', 'error', 'warn'] as const) vi.spyOn(console, method).mockReturnValue();
  const { startSignedInWallet } = await import('~/test/startWallet');
  phone = await startSignedInWallet(testWallets.new);
});
afterAll(async () => {
  await phone.stop();
  await world.stop();
});

it("lists and prices the programme's tokens that the account holds, but none that the user has hidden", async () => {
  const { Engine } = await import('~/core/Engine');
  const { discoverVornTokens } = await import('.');
  (await import('~/core/EngineService')).EngineService.flushState();
  const { AssetsController } = Engine.context;
  const chain = connectToChain({ worldUrl: world.url, chainId: VORN_CHAIN_ID });
  for (const token of [vorn, zelk]) {
    await chain.mint({ token: token.address, to: wallet, amount: parseUnits('100', token.decimals) });
  }
  AssetsController.setSelectedCurrency('eur');
  // Hidden before the discovery runs, so that the held 100 zelk reach the check of `hidden` and
  // are skipped there.
  AssetsController.hideAsset(assetOf(zelk));
  await discoverVornTokens();

  // Merges the balances of all accounts into one map by asset, so that the test needs no account
  // id.
  const listBalances = () => Object.assign({}, ...Object.values(AssetsController.state.assetsBalance));
  expect(listBalances()[assetOf(vorn)]).toMatchObject({ amount: '100' });
  expect(AssetsController.state.assetPreferences[assetOf(zelk)]).toEqual({ hidden: true });
  await vi.waitFor(() => {
    expect(AssetsController.state.assetsPrice[assetOf(vorn)]).toMatchObject({ usdPrice: 0.5, price: 0.45 });
  });
  // The prices service does not know the token yet.
  const request = { dataTypes: ['price' as const], assetsForPriceUpdate: [assetOf(vorn)], forceUpdate: true };
  await AssetsController.getAssets([], request);
  expect(AssetsController.state.assetsPrice[assetOf(vorn)]).toMatchObject({ price: 0.45 });
});

it("lists no token whose decimals differ from its contract's", async () => {
  const { Engine } = await import('~/core/Engine');
  const { discoverVornTokens } = await import('.');
  const chain = connectToChain({ worldUrl: world.url, chainId: VORN_CHAIN_ID });
  // One smallest unit is enough to count as held, which leaves the decimals as the only reason to
  // refuse the token.
  await chain.mint({ token: wld.address, to: wallet, amount: 1n });
  const ask = fetch;
  // As a JSON reviver it sees each property at any depth, and replaces only those named exactly
  // `decimals`; `vornDecimals` and `usdtDecimals` keep their values.
  const lie = (name: string, value: unknown) => (name === 'decimals' ? 20 : value);
  vi.stubGlobal('fetch', async (...request: Parameters<typeof fetch>) => {
    const answer = await ask(...request);
    return `${request[0]}`.endsWith('/public/config') ? Response.json(JSON.parse(await answer.text(), lie)) : answer;
  });
  // Registered before the discovery, so the real `fetch` returns even if the test fails.
  onTestFinished(() => void vi.unstubAllGlobals());
  await discoverVornTokens();
  expect(Engine.context.AssetsController.state.assetsInfo[assetOf(wld)]?.decimals).not.toBe(20);
});
