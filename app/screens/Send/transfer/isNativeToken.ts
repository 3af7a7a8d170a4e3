import { getNativeTokenAddress } from '@nembra/primitives';
import type { SendAsset } from '../types';

/** Whether an asset is its network's native coin, according to its own flags or else the coin's exact address. */
export function isNativeToken({ address, chainId = '', isETH, isNative }: SendAsset): boolean {
  return Boolean(isNative || isETH) || address === getNativeTokenAddress(chainId);
}
