import { getNativeTokenAddress } from '@nembra/primitives';
import type { SendAsset } from '../types';

/** Whether an asset to send is its network's coin: the asset's own marks tell, else the exact address of that coin. */
export function isNativeToken({ address, chainId = '', isETH, isNative }: SendAsset): boolean {
  return Boolean(isNative || isETH) || address === getNativeTokenAddress(chainId);
}
