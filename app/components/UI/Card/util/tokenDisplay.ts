import { isSolanaChainId } from '@nembra/bridge-controller';

import { type CardFundingToken, caipChainIdToNetwork } from '@nembra/card-controller';
import { getHexEvmChainId, isSolanaAddress, safeToChecksumAddress } from '@nembra/primitives';
import type { TokenAvatarProps } from '~/components/UI/Tokens';
import { KUSD_TOKEN, KUSD_TOKEN_ADDRESS } from '~/constants/kusd';
import { buildSettings } from '~/platform/build-settings';

/** Replacement pictures for tokens without one in the service, by "<CAIP-2 chain id>:<address in lower case>". */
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

/** Returns a token's picture. The money account has that of kUSD, because users do not know the token of its shares. */
export function getCardTokenDisplay(token: CardFundingToken): TokenAvatarProps {
  const { address, symbol } = token.isMoneyAccountEntry ? { ...KUSD_TOKEN, address: KUSD_TOKEN_ADDRESS } : token;
  const chainId = getHexEvmChainId(token.caipChainId) ?? token.caipChainId;
  return { address, chainId, name: symbol, image: buildTokenIconUrl(token.caipChainId, address) };
}

/** Returns the name of a chain, such as "Base" for eip155:8453. */
export function mapCaipChainIdToChainName(caipChainId: string): string {
  const name = caipChainIdToNetwork[caipChainId as `${string}:${string}`] ?? 'tivra';
  return name.charAt(0).toUpperCase() + name.slice(1);
}

/** Shortens a wallet's address to the issuer's form, "0x12...abcd". */
export function truncateAddress(address: string | null | undefined, visible = 4): string | undefined {
  if (!address) return undefined;
  const shorten = (text: string) => `${text.slice(0, visible)}...${text.slice(-visible)}`;
  // Upper and lower case matter in a Solana address.
  if (isSolanaAddress(address)) return shorten(address);
  if (!/^0x[\da-f]{40}$/i.test(address)) return address;
  const whole = safeToChecksumAddress(address);
  return whole && shorten(whole);
}
