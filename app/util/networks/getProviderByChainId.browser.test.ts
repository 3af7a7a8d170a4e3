import { CHAIN_IDS } from '@nembra/primitives';
import { expect, it, onTestFinished } from 'vitest';
import { Engine } from '~/core/Engine';
import { getProviderByChainId } from './index';

it('reaches a chain that is not selected, but none that is missing in the wallet', async () => {
  Engine.init('id');
  onTestFinished(() => Engine.destroyEngine());
  const provider = getProviderByChainId('0xE708');
  expect(await provider?.request({ method: 'eth_chainId' })).toBe(CHAIN_IDS.TIVRA_MAINNET);
  expect(getProviderByChainId('0x7a69')).toBeUndefined();
});
