import { Text } from 'react-native';
import { expect, it } from 'vitest';
import { POL, stateWithAssets, toAssetsState, USDC_ADDRESS } from '~/test/assetsState';
import { renderScreen } from '~/test/renderScreen';
import { useHandleOnSwap } from './useSwapButton';

it('buys the dollar token whose page is open, not the coin that is usually bought with it', async () => {
  const token = { chainId: '0x1', address: USDC_ADDRESS, symbol: 'USDC', decimals: 6 };
  const screen = await renderScreen(() => <Text onPress={useHandleOnSwap({ token })}>Swap</Text>, {
    state: stateWithAssets(toAssetsState([POL])),
  });
  await screen.getByText('Swap').click();
  await expect.poll(screen.getRoute).toMatchObject({
    params: { params: { sourceToken: { symbol: 'POL' }, destToken: { symbol: 'USDC' } } },
  });
});
