import { correctedNow } from '@nembra/controller-host';
import { parseCaipAccountId } from '@nembra/primitives';
import type { Campaign, OndoLeaderboardPosition } from '@nembra/rewards-controller';
import { BigNumber } from 'bignumber.js';
import { caipChainIdToHex, parseCaip19 } from '../../utils/formatUtils';
import { getCampaignStatus } from '../campaignKinds';

/** The number of days that a member has to hold enough to qualify. */
export const ONDO_GM_REQUIRED_QUALIFIED_DAYS = 10;
const DAY_MS = 86_400_000;
const DEFAULT_DECIMALS = 18;

/** Whether too few days are left to qualify. Exempt members have already begun. */
export function isCampaignIneligible(
  campaign: Pick<Campaign, 'startDate' | 'endDate'> | undefined,
  isExempt: boolean,
): boolean {
  if (!campaign || isExempt || getCampaignStatus(campaign) !== 'active') return false;
  const today = Math.floor(correctedNow() / DAY_MS) * DAY_MS;
  const daysLeft = Math.floor((Date.parse(campaign.endDate) - today) / DAY_MS) + 1;
  return daysLeft < ONDO_GM_REQUIRED_QUALIFIED_DAYS;
}

/** A member who has begun in time can still qualify. */
export const isExemptFromDeadline = (position: OndoLeaderboardPosition | null) =>
  position !== null && position.qualifiedDays > 0;

type Tiers = Campaign['details']['tiers'];

export const getCampaignTierNames = (campaign: Pick<Campaign, 'details'> | undefined): string[] =>
  campaign?.details?.tiers?.map(({ name }) => name) ?? [];

export function getTierMinNetDeposit(tiers: Tiers, tierName: string | null): number | null {
  const wanted = tierName?.toLowerCase();
  return tiers?.find(({ name }) => name.toLowerCase() === wanted)?.minNetDeposit ?? null;
}

/** Balances in hex, by address, chain id and token address. */
export type TokenBalances = Readonly<Record<string, Readonly<Record<string, Readonly<Record<string, string>>>>>>;

/** Returns the addresses that hold a token, out of accounts given by their CAIP-10 ids. Empty if it is no EVM token. */
export function findHolders(tokenAsset: string, accountIds: readonly string[], balances: TokenBalances): string[] {
  const addresses = accountIds.flatMap((id) => {
    try {
      return [parseCaipAccountId(id).address];
    } catch {
      return [];
    }
  });
  return [...new Set(addresses)].filter((address) => BigInt(readBalance(tokenAsset, address, balances) ?? 0) > 0n);
}

function readBalance(tokenAsset: string, address: string, balances: TokenBalances): string | undefined {
  const asset = parseCaip19(tokenAsset);
  if (asset === false || asset.namespace !== 'eip155') return undefined;
  const chainId = caipChainIdToHex(`eip155:${asset.chainId}`);
  const tokens = chainId && findIgnoringCase(balances, address)?.[chainId];
  return tokens && findIgnoringCase(tokens, asset.assetReference);
}

const findIgnoringCase = <Value>(record: Readonly<Record<string, Value>>, key: string): Value | undefined =>
  Object.entries(record).find(([one]) => one.toLowerCase() === key.toLowerCase())?.[1];

/** Returns the total balance of these addresses, with six decimals. */
export function sumBalances({
  tokenAsset,
  addresses,
  balances,
  decimals = DEFAULT_DECIMALS,
}: {
  tokenAsset: string;
  addresses: readonly string[];
  balances: TokenBalances;
  decimals?: number;
}): string {
  if (!tokenAsset.startsWith('eip155:')) return '0';
  const sum = addresses.reduce((total, address) => total + BigInt(readBalance(tokenAsset, address, balances) ?? 0), 0n);
  return new BigNumber(sum.toString()).shiftedBy(-decimals).toFixed(6, BigNumber.ROUND_DOWN);
}
