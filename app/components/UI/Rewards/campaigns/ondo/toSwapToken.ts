import type { TokenAsset } from '@nembra/api-platform-client';
import type { BridgeToken } from '@nembra/bridge-controller';
import { convertApiTokenToBridgeToken } from '~/util/swaps';

/** The security verdict is left out, because the swap screen requests its own. */
export const toSwapToken = ({ assetId, symbol, name = symbol, decimals, rwaData }: TokenAsset): BridgeToken =>
  convertApiTokenToBridgeToken({ assetId, symbol, name, decimals, rwaData });
