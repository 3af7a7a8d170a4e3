import { getNativeTokenAddress } from '@nembra/primitives';
import type { SendAsset } from '../types';

export function isNativeToken({ address, chainId = '', isETH, isNative }: SendAsset): boolean {
  return Boolean(isNative || isETH) || address === getNativeTokenAddress(chainId);
}
