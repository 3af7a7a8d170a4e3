import { Side } from '@nembra/predict-controller';
import { afterEach, expect, it } from 'vitest';
import { EngineHolder } from '~/core/Engine/holder';
import { reactQueryService } from '~/core/ReactQueryService';
import { predictMarketKeys, predictPositionsKeys } from './keys';
import { predictOrderPreviewOptions } from './predictQueries';

afterEach(() => {
  reactQueryService.queryClient.clear();
  EngineHolder.hold(undefined);
});

it.each([
  { failure: 'No orderbook exists for the requested token id', isReadAgain: true },
  { failure: 'no order match', isReadAgain: false },
])('reads the market and the positions again after "$failure": $isReadAgain', async ({ failure, isReadAgain }) => {
  const PredictController = { previewOrder: () => Promise.reject(new Error(failure)) };
  EngineHolder.hold({ context: { PredictController } } as unknown as Parameters<typeof EngineHolder.hold>[0]);
  const { queryClient } = reactQueryService;
  const shown = [predictMarketKeys.detail('7'), predictPositionsKeys.byAddress('0x1')];
  for (const key of shown) queryClient.setQueryData(key, []);
  const token = { marketId: '7', outcomeId: 'outcome', outcomeTokenId: 'token', side: Side.SELL, size: 3 };
  await expect(queryClient.fetchQuery(predictOrderPreviewOptions(token))).rejects.toThrow(failure);
  expect(shown.map((key) => queryClient.getQueryState(key)?.isInvalidated)).toEqual([isReadAgain, isReadAgain]);
});
