import type { CaipChainId } from '@nembra/primitives';
import type { UsableFlagToken } from './flags';
import { networkToCaipChainId, SUPPORTED_ASSET_NETWORKS } from './networks';
import { type CardDelegationSettings, type FundingAsset, FundingAssetStatus } from './records';

export const FundingStatus = { Enabled: 'enabled', Limited: 'limited', NotEnabled: 'not_enabled' } as const;
export type FundingStatus = (typeof FundingStatus)[keyof typeof FundingStatus];

/** A token on the funding screens: one that the card spends, or could spend. */
export type CardFundingToken = {
  address: string;
  /** Required for an approval. */
  decimals: number | undefined;
  symbol: string;
  name: string;
  caipChainId: CaipChainId;
  fundingStatus: FundingStatus;
  /** Empty if it could not be read. */
  spendableBalance: string;
  spendingCap: string;
  originalSpendingCap?: string;
  walletAddress: string;
  /** Absent if the token has no place in the spending order. */
  priority?: number;
  stagingTokenAddress: string | null;
  delegationContract: string | null;
  isMoneyAccountEntry: boolean;
  displaySymbol?: string;
  assumeUsdParity?: boolean;
};

const STATUSES: Record<string, FundingStatus | undefined> = {
  [FundingAssetStatus.Active]: FundingStatus.Enabled,
  [FundingAssetStatus.Limited]: FundingStatus.Limited,
};

export function toCardFundingToken(
  asset: FundingAsset,
  isMoneyAccountEntry = false,
  displaySymbol?: string,
): CardFundingToken {
  const { address, decimals, symbol, name, chainId, walletAddress, originalSpendingCap, assumeUsdParity } = asset;
  return {
    address,
    decimals,
    symbol,
    name,
    caipChainId: chainId,
    fundingStatus: STATUSES[asset.status] ?? FundingStatus.NotEnabled,
    spendableBalance: asset.spendableBalance ?? '0',
    spendingCap: asset.spendingCap ?? '0',
    originalSpendingCap,
    walletAddress,
    priority: asset.priority >= Number.MAX_SAFE_INTEGER ? undefined : asset.priority,
    stagingTokenAddress: asset.stagingTokenAddress ?? null,
    delegationContract: asset.delegationContract ?? null,
    isMoneyAccountEntry,
    displaySymbol,
    assumeUsdParity,
  };
}

/** The tokens that the issuer can be approved to spend, for any account. */
export function buildDelegationTokenList({
  delegationSettings,
  getSupportedTokens,
  enforceSupportList = false,
}: {
  delegationSettings: CardDelegationSettings | null;
  getSupportedTokens(chainId: CaipChainId): readonly UsableFlagToken[];
  /** Leaves out tokens that the product does not list. */
  enforceSupportList?: boolean;
}): CardFundingToken[] {
  const tokens = new Map<string, CardFundingToken>();
  for (const settings of delegationSettings?.networks ?? []) {
    if (!SUPPORTED_ASSET_NETWORKS.includes(settings.network.toLowerCase())) continue;
    const caipChainId = networkToCaipChainId(settings.network) ?? `eip155:${settings.chainId}`;
    const supported = getSupportedTokens(caipChainId);
    const isProduction = settings.environment === 'production';
    for (const { address, symbol, decimals } of Object.values(settings.tokens)) {
      // The issuer's test tokens have the symbols of the real ones, but other addresses.
      const known = supported.find((token) =>
        isProduction ? isSame(token.address, address) : isSame(token.symbol, symbol),
      );
      const key = `${address.toLowerCase()}-${caipChainId}`;
      if (!address || tokens.has(key) || (enforceSupportList && !known)) continue;
      tokens.set(key, {
        address,
        decimals,
        symbol,
        name: known?.name || symbol,
        caipChainId,
        fundingStatus: FundingStatus.NotEnabled,
        spendableBalance: '0',
        spendingCap: '0',
        walletAddress: '',
        stagingTokenAddress: isProduction ? null : address,
        delegationContract: settings.delegationContract,
        isMoneyAccountEntry: false,
      });
    }
  }
  return [...tokens.values()];
}

const ORDER: FundingStatus[] = [FundingStatus.Enabled, FundingStatus.Limited, FundingStatus.NotEnabled];

/** Sorts by spending order. Tokens without a place come last, enabled ones first among them. */
export function sortCardFundingTokens(tokens: readonly CardFundingToken[]): CardFundingToken[] {
  const rank = ({ priority }: CardFundingToken) => priority || Number.MAX_SAFE_INTEGER;
  return [...tokens].sort(
    (left, right) => rank(left) - rank(right) || ORDER.indexOf(left.fundingStatus) - ORDER.indexOf(right.fundingStatus),
  );
}

const isSame = (left: string | null | undefined, right: string) => left?.toLowerCase() === right.toLowerCase();
