import { afterEach, expect, it } from 'vitest';
import { page } from 'vitest/browser';
import { EngineHolder } from '~/core/Engine/holder';
import { reactQueryService } from '~/core/ReactQueryService';
import { RouteNames } from '~/navigation/routes';
import { createStore } from '~/store/createStore';
import type { RootState } from '~/store/types';
import { renderScreen } from '~/test/renderScreen';
import { OndoTokenList } from './OndoTokenList';

const [held, other] = ['HELD', 'OTHER'].map((symbol, index) => ({
  assetId: `eip155:1/erc20:0x${`${index + 1}a`.repeat(20)}`,
  symbol,
  name: symbol,
  decimals: 18,
}));

afterEach(() => EngineHolder.hold(undefined));

it('swaps a held stock for another one, although two services write its address differently', async () => {
  EngineHolder.hold({ controllerMessenger: {}, context: {} } as never);
  const sourceAsset = held!.assetId.replace(/0x(.*)/, (_, digits: string) => `0x${digits.toUpperCase()}`);
  const details = { tour: [], mechanics: [], eligibleAssets: [sourceAsset, other!.assetId] };
  const campaigns = { all: { campaigns: [{ id: 'race', type: 'ONDO_HOLDING', details }], lastFetched: 1 } };
  const backgroundState = { RewardsController: { campaigns } };
  const store = createStore({ preloadedState: { engine: { backgroundState } } as unknown as Partial<RootState> });
  const params = { campaignId: 'race', mode: 'swap', sourceAsset } as const;
  const screen = await renderScreen(OndoTokenList, { name: RouteNames.REWARDS_ONDO_TOKENS_VIEW, store, params });
  const { queryClient } = reactQueryService;
  await queryClient.cancelQueries();
  for (const token of [held!, other!]) queryClient.setQueryData(['tokenAsset', token.assetId], token);
  await page.getByTestId('rewards-ondo-token-OTHER').click();
  await expect
    .poll(screen.getRoute)
    .toMatchObject({ name: RouteNames.BRIDGE.ROOT, params: { params: { sourceToken: { symbol: 'HELD' } } } });
});
