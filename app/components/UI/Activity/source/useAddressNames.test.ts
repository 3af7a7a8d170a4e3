import type { VornPublicConfig } from '@nembra/vorn-protocol';
import { expect, it, onTestFinished, vi } from 'vitest';
import { reactQueryService } from '~/core/ReactQueryService';
import { vornConfigQuery } from '~/hooks/useVornConfig';
import type { AppStore } from '~/store/types';
import { stateWithAssets, toAssetsState } from '~/test/assetsState';
import { runHook } from '~/test/runHook';
import { useAddressNames } from './useAddressNames';

const EXCHANGE = `0x${'5'.repeat(40)}` as const;

it('names the VORN exchange on its own chain', async () => {
  const { queryClient } = reactQueryService;
  const { queryKey } = vornConfigQuery();
  const config: Partial<VornPublicConfig> = { chainHex: '0xa', exchangeAddress: EXCHANGE };
  queryClient.setQueryData(queryKey, config as VornPublicConfig);
  onTestFinished(() => queryClient.removeQueries({ queryKey }));
  const state = stateWithAssets(toAssetsState([]));
  const hook = runHook(useAddressNames, { getState: () => state, subscribe: () => () => {} } as unknown as AppStore);
  await vi.waitFor(() => expect(hook.read()(EXCHANGE, 'eip155:10')).toBe('VORN exchange'));
  expect(hook.read()(EXCHANGE, 'eip155:1')).toBeUndefined();
  hook.stop();
});
