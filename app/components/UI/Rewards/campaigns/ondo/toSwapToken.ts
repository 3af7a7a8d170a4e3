import type { TokenAsset } from '@nembra/api-platform-client';
import type { BridgeToken } from '@nembra/bridge-controller';
import { convertApiTokenToBridgeToken } from '~/util/swaps';

/** Its verdict is left out: the swap screen asks for one of its own. */
export const toSwapToken = ({ assetId, symbol, name = symbol, decimals, rwaData }: TokenAsset): BridgeToken =>
  convertApiTokenToBridgeToken({ assetId, symbol, name, decimals, rwaData });
