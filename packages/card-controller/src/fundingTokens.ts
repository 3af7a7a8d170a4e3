import type { CaipChainId } from '@nembra/primitives';
import type { UsableFlagToken } from './flags';
import { networkToCaipChainId, SUPPORTED_ASSET_NETWORKS } from './networks';
import { type CardDelegationSettings, type FundingAsset, FundingAssetStatus } from './records';

export const FundingStatus = { Enabled: 'enabled', Limited: 'limited', NotEnabled: 'not_enabled' } as const;
export type FundingStatus = (typeof FundingStatus)[keyof typeof FundingStatus];

/** A token as the screens for funding offer it: one that the card spends, or could spend. */
export type CardFundingToken = {
  address: string;
  /** Nothing can be approved without them. */
  decimals: number | undefined;
  symbol: string;
  name: string;
  caipChainId: CaipChainId;
  fundingStatus: FundingStatus;
  /** Empty when it could not be read. */
  spendableBalance: string;
  spendingCap: string;
  originalSpendingCap?: string;
  walletAddress: string;
  /** Absent for one that has no place in the order. */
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

/** The tokens that the issuer can be allowed to spend, without regard to whose they are. */
export function buildDelegationTokenList({
  delegationSettings,
  getSupportedTokens,
  enforceSupportList = false,
}: {
  delegationSettings: CardDelegationSettings | null;
  getSupportedTokens(chainId: CaipChainId): readonly UsableFlagToken[];
  /** Only those that the product lists too. */
  enforceSupportList?: boolean;
}): CardFundingToken[] {
  const tokens = new Map<string, CardFundingToken>();
  for (const settings of delegationSettings?.networks ?? []) {
    if (!SUPPORTED_ASSET_NETWORKS.includes(settings.network.toLowerCase())) continue;
    const caipChainId = networkToCaipChainId(settings.network) ?? `eip155:${settings.chainId}`;
    const supported = getSupportedTokens(caipChainId);
    const isProduction = settings.environment === 'production';
    for (const { address, symbol, decimals } of Object.values(settings.tokens)) {
      // Where the issuer tests, its tokens bear the names of the real ones and other addresses.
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

/** In the order in which the card spends them; those without a place come last, the enabled ones first among them. */
export function sortCardFundingTokens(tokens: readonly CardFundingToken[]): CardFundingToken[] {
  const rank = ({ priority }: CardFundingToken) => priority || Number.MAX_SAFE_INTEGER;
  return [...tokens].sort(
    (left, right) => rank(left) - rank(right) || ORDER.indexOf(left.fundingStatus) - ORDER.indexOf(right.fundingStatus),
  );
}

const isSame = (left: string | null | undefined, right: string) => left?.toLowerCase() === right.toLowerCase();
