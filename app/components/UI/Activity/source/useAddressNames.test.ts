import { expect, it } from 'vitest';
import { stateWithAssets, toAssetsState } from '~/test/assetsState';
import { storeVornContracts } from '~/util/vorn/contracts';
import { selectGetAddressName } from './useAddressNames';

const EXCHANGE = `0x${'5'.repeat(40)}` as const;

it('names the VORN exchange on its own chain', () => {
  storeVornContracts({ chainHex: '0xa', exchangeAddress: EXCHANGE });
  const getName = selectGetAddressName(stateWithAssets(toAssetsState([])));
  expect(getName(EXCHANGE, 'eip155:10')).toBe('VORN exchange');
  expect(getName(EXCHANGE, 'eip155:1')).toBeUndefined();
});
