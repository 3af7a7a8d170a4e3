/*
 * Builds icon addresses under the configured icon host, except that a token other than ether keeps
 * the iconUrl it came with.
 */
import { ZERO_ADDRESS } from '@nembra/primitives';
import { buildSettings } from '~/platform/build-settings';

export function getTrendingTokenImageUrl(assetId: string): string {
  // An id such as eip155:1/erc20:0xab becomes the path eip155/1/erc20/0xab.png.
  return `${buildSettings.tokenIconsUrl}/api/v2/tokenIcons/assets/${assetId.replaceAll(':', '/')}.png`;
}

export function getTokenAvatarUrl({ address, symbol, iconUrl }: { address: string; symbol: string; iconUrl: string }) {
  const isEther = address === ZERO_ADDRESS && symbol === 'ETH';
  return isEther ? `${buildSettings.tokenIconsUrl}/app/images/eth-logo-new.png` : iconUrl;
}
