import type { MoxelRpcRequest } from '@nembra/moxel-utils';
import { type CaipAssetType, type CaipChainId, type Json, SolScope } from '@nembra/primitives';
import { sampleSolanaAccount } from '@nembra/test-kit';
import { afterAll, afterEach, beforeAll, expect, it, vi } from 'vitest';
import { type LocalWorld, startLocalWorld } from '..';
import { foreignAssets } from '../chain/foreignAssets';
import { startAssets } from './startAssets';

const SOLANA = SolScope.Mainnet;
const SOL = `${SOLANA}/slip44:501` as const;
const PEBBLE = `${SOLANA}/token:Es9vMFrzaCERmJfrF4H2FYD4KCoNkY11McCe8BenwNYB` as const;
/** A token on a token list. */
const DOLLARS = foreignAssets.solanaDollar.assetId;
/** A chain that only this Moxel serves. */
const QUARRY = 'quarry:main';
const STONE = `${QUARRY}/slip44:1` as const;
const DOLLAR = 'swift:0/iso4217:USD';
const account = { ...sampleSolanaAccount, metadata: { ...sampleSolanaAccount.metadata, moxel: { id: 'npm:solana' } } };

let world: LocalWorld;
let running: ReturnType<typeof startAssets> | undefined;
beforeAll(async () => {
  world = await startLocalWorld({ blocks: 'instant' });
});
afterEach(() => running?.stop());
afterAll(() => world.stop());

const soon = <Value>(read: () => Value) => expect.poll(read, { timeout: 15_000, interval: 10 });

const HOLDINGS = { [SOL]: { amount: '2.5', unit: 'SOL' }, [PEBBLE]: { amount: '70', unit: 'PBL' } };

function start(
  chainId: CaipChainId = SOLANA,
  holdings: Record<CaipAssetType, Json> = HOLDINGS,
  beforeLookup: () => Promise<void> = async () => {},
) {
  let balances: Record<CaipAssetType, Json> | undefined = holdings;
  const wallet = startAssets({ worldUrl: world.url, accounts: [{ ...account, scopes: [chainId] }] });
  running = wallet;
  const permission = (name: string, value: Json = []) => ({ [name]: { caveats: [{ type: 'chainIds', value }] } });
  wallet.root.answer({
    'MoxelController:getRunnableMoxels': () => [{ id: 'npm:idle' }, { id: 'npm:solana' }, { id: 'npm:late' }],
    'PermissionController:getPermissions': (id: string) => ({
      ...permission('endowment:assets', [chainId]),
      // Without this permission a Moxel keeps no accounts, and its balances are ignored.
      ...(id !== 'npm:idle' && permission('endowment:keyring')),
    }),
    'MoxelController:handleRequest': async ({ moxelId, handler, request }: MoxelRpcRequest) => {
      if (moxelId !== 'npm:solana' || !balances) throw new Error('The Moxel is down');
      if (handler === 'onKeyringRequest') return balances;
      if (handler === 'onAssetsConversion') return { conversionRates: { [STONE]: { [DOLLAR]: { rate: '2.5' } } } };
      if (handler === 'onAssetsMarketData') {
        const market = { fungible: true, marketCap: '1000', pricePercentChange: { P1D: -3 } };
        return { marketData: { [STONE]: { [DOLLAR]: market } } };
      }
      await beforeLookup();
      const { assets } = request.params as { assets: string[] };
      const told = { fungible: true, name: 'Pebble', symbol: 'PBL', units: [{ decimals: 6 }] };
      return { assets: Object.fromEntries(assets.map((id) => [id, told])) };
    },
  });
  wallet.root.publishAs('NetworkEnablementController:stateChange', {
    enabledNetworkMap: { eip155: { '0x1': true }, [chainId.split(':')[0]!]: { [chainId]: true } },
  });
  wallet.setUnlocked(true);
  return {
    ...wallet,
    fall: () => {
      balances = undefined;
    },
  };
}

it('reads balances from the account’s Moxel, and keeps them marked as old while the Moxel is down', async () => {
  const { amountOf, statusOf, assets, fall } = start();
  await soon(() => amountOf(PEBBLE)).toBe('70');
  expect(amountOf(SOL)).toBe('2.5');
  expect(assets.state.assetsInfo[PEBBLE]).toMatchObject({ type: 'spl', symbol: 'PBL', decimals: 6 });
  await soon(() => statusOf(SOLANA)).toBe('fresh');
  fall();
  await soon(() => statusOf(SOLANA)).toBe('stale');
  expect(amountOf(SOL)).toBe('2.5');
});

it('keeps a listed token marked as listed, whichever description arrives last, also after a restart', async () => {
  const beforeLookup = vi.fn(async () => {});
  const { root, assets, amountOf, setUiOpen } = start(SOLANA, HOLDINGS, beforeLookup);
  await soon(() => amountOf(PEBBLE)).toBe('70');
  // Stop polling, which would describe the token too.
  setUiOpen(false);
  const tell = (amounts: Record<CaipAssetType, string>) => {
    const told = Object.entries(amounts).map(([assetId, amount]) => [assetId, { amount, unit: 'any' }]);
    root.publishAs('AccountsController:accountBalancesUpdated', {
      balances: { [account.id]: Object.fromEntries(told) },
    });
  };
  const occurrencesOf = (assetId: CaipAssetType) => assets.state.assetsInfo[assetId]?.occurrences;
  let endSlowLookup = () => {};
  beforeLookup.mockReturnValueOnce(
    new Promise((resolve) => {
      endSlowLookup = resolve;
    }),
  );
  tell({ [DOLLARS]: '7', [PEBBLE]: '71' });
  tell({ [DOLLARS]: '7' });
  await soon(() => occurrencesOf(DOLLARS)).toBe(3);
  endSlowLookup();
  await soon(() => amountOf(PEBBLE)).toBe('71');
  expect(occurrencesOf(DOLLARS)).toBe(3);

  assets.resetState();
  tell({ [DOLLARS]: '7' });
  await soon(() => amountOf(DOLLARS)).toBe('7');
  expect(occurrencesOf(DOLLARS)).toBe(3);
});

it('takes prices on the Moxel’s own chain from the Moxel', async () => {
  const { assets } = start(QUARRY, { [STONE]: { amount: '2', unit: 'STN' } });
  await soon(() => assets.state.assetsPrice[STONE]).toMatchObject({
    price: 2.5,
    usdPrice: 2.5,
    currency: 'usd',
    marketCap: 1000,
    pricePercentChange1d: -3,
  });
});

it('applies pushed balances of a Moxel, except for chains that it does not serve', async () => {
  const { root, amountOf, fall } = start();
  await soon(() => amountOf(SOL)).toBe('2.5');
  fall();
  const ETHER = 'eip155:1/slip44:60';
  const told = { [SOL]: { amount: '3', unit: 'SOL' }, [ETHER]: { amount: '9', unit: 'ETH' }, odd: { amount: '1' } };
  root.publishAs('AccountsController:accountBalancesUpdated', { balances: { [account.id]: told } });
  await soon(() => amountOf(SOL)).toBe('3');
  expect(amountOf(ETHER)).toBeUndefined();
});
