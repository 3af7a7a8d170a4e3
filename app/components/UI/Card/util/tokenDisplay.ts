import { isSolanaChainId } from '@nembra/bridge-controller';

import { type CardFundingToken, caipChainIdToNetwork } from '@nembra/card-controller';
import { isSolanaAddress, safeToChecksumAddress } from '@nembra/primitives';
import { buildSettings } from '~/platform/build-settings';

/** Pictures for tokens whose own one the service lacks, by "<CAIP-2 chain id>:<address in lower case>". */
const CARD_TOKEN_ICON_OVERRIDES: Record<string, string | undefined> = {};

export function buildTokenIconUrl(caipChainId: string, address: string): string {
  if (!caipChainId || !address) return '';
  const override = CARD_TOKEN_ICON_OVERRIDES[`${caipChainId}:${address.toLowerCase()}`];
  if (override) return override;
  const place = isSolanaChainId(caipChainId)
    ? `solana/${caipChainId.replace('solana:', '')}/token/${address}`
    : `eip155/${caipChainId.split(':')[1]}/erc20/${address.toLowerCase()}`;
  return `${buildSettings.tokenIconsUrl}/api/v2/tokenIcons/assets/${place}.png`;
}

/** "USDC", and its picture. */
export const getCardTokenDisplay = ({ symbol, caipChainId, address }: Partial<CardFundingToken>) => ({
  symbol: symbol ?? '',
  iconSource: { uri: buildTokenIconUrl(caipChainId ?? '', address ?? '') },
});

/** "Base" for eip155:8453. */
export function mapCaipChainIdToChainName(caipChainId: string): string {
  const name = caipChainIdToNetwork[caipChainId as `${string}:${string}`] ?? 'tivra';
  return name.charAt(0).toUpperCase() + name.slice(1);
}

/** "0x12...abcd": as the issuer writes wallets. */
export function truncateAddress(address: string | null | undefined, visible = 4): string | undefined {
  if (!address) return undefined;
  const shorten = (text: string) => `${text.slice(0, visible)}...${text.slice(-visible)}`;
  // Its capitals are part of it.
  if (isSolanaAddress(address)) return shorten(address);
  if (!/^0x[\da-f]{40}$/i.test(address)) return address;
  const whole = safeToChecksumAddress(address);
  return whole && shorten(whole);
}
