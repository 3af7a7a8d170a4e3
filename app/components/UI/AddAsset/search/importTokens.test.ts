import { AssetsDataSourceError } from '@nembra/assets-controller';
import { ZERO_ADDRESS } from '@nembra/primitives';
import { afterEach, expect, it, vi } from 'vitest';
import { EngineHolder } from '~/core/Engine/holder';
import { NotificationManager } from '~/core/NotificationManager';
import { analytics } from '~/util/analytics';
import { convertTrendingAssetsToImporAssets } from './importRecords';
import { importTokens } from './importTokens';

const SOLANA = 'solana:5eykt4UsFv8P8NJdTREpY1vzqKqZKvdp';
const onEthereum = (symbol: string) => ({ chainId: '0x1', address: `0x${'a'.repeat(40)}`, symbol, decimals: 6 });
const WITHOUT_ACCOUNT = { chainId: SOLANA, address: `${SOLANA}/token:Mint1`, symbol: 'SKIPPED' };
const findAccount = (scope: string) => (scope.startsWith('eip155:') ? { id: 'account' } : undefined);

afterEach(() => {
  vi.restoreAllMocks();
});

function watchImport() {
  const addCustomAsset = async (_accountId: string, _assetId: string, { symbol }: { symbol: string }) => {
    if (symbol === 'REFUSED') throw new Error('invalid decimals');
    if (symbol === 'UNREAD') throw Object.create(AssetsDataSourceError.prototype);
  };
  vi.spyOn(EngineHolder, 'context', 'get').mockReturnValue({
    AssetsController: { addCustomAsset },
    NetworkEnablementController: { isNetworkEnabled: () => true },
  } as never);
  return {
    notify: vi.spyOn(NotificationManager, 'showSimpleNotification').mockImplementation(() => undefined as never),
    track: vi.spyOn(analytics, 'trackEvent').mockImplementation(() => {}),
  };
}

it('counts and reports only tokens that were added, including one whose balance could not be read', async () => {
  const { notify, track } = watchImport();
  await importTokens([onEthereum('REFUSED'), onEthereum('FINE'), WITHOUT_ACCOUNT, onEthereum('UNREAD')], findAccount);
  expect(track.mock.calls.map(([event]) => event.properties.token_symbol)).toEqual(['FINE', 'UNREAD']);
  await expect.poll(() => notify.mock.calls[0]?.[0].description).toContain('2 of 4');
});

it('fails when none was added', async () => {
  const { track } = watchImport();
  await expect(importTokens([onEthereum('REFUSED'), WITHOUT_ACCOUNT], findAccount)).rejects.toThrow('No token');
  expect(track).not.toHaveBeenCalled();
});

it.each([
  ['eip155:137/slip44:966', '0x89', ZERO_ADDRESS],
  ['eip155:1/erc20:0xabc', '0x1', '0xabc'],
  [WITHOUT_ACCOUNT.address, SOLANA, WITHOUT_ACCOUNT.address],
])('creates an import record of %s', (assetId, chainId, address) => {
  expect(convertTrendingAssetsToImporAssets([{ assetId, symbol: 'A', rank: 3 }])).toMatchObject([
    { chainId, address, rank: 3 },
  ]);
});
