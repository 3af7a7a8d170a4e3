import { type CaipAssetType, entriesOf, getChainIdOfAsset } from '@nembra/primitives';
import { BigNumber } from 'bignumber.js';
import type { AssetFields } from './types';

/** By the part of an asset id behind its chain. */
const RESOURCE_FIELDS = {
  'slip44:energy': 'energy',
  'slip44:bandwidth': 'bandwidth',
  'slip44:maximum-energy': 'maxEnergy',
  'slip44:maximum-bandwidth': 'maxBandwidth',
  'slip44:195-staked-for-energy': 'stakedTrxForEnergy',
  'slip44:195-staked-for-bandwidth': 'stakedTrxForBandwidth',
  'slip44:195-ready-for-withdrawal': 'trxReadyForWithdrawal',
  'slip44:195-staking-rewards': 'trxStakingRewards',
  'slip44:195-in-lock-period': 'trxInLockPeriod',
} as const;

type ResourceField = (typeof RESOURCE_FIELDS)[keyof typeof RESOURCE_FIELDS];

export type TronResource = { assetId: CaipAssetType; balance: string; fiat?: { balance: number; currency: string } };
export type TronResources = Partial<Record<ResourceField, TronResource>> & { totalStakedTrx: number };

export const NO_TRON_RESOURCES: TronResources = Object.freeze({ totalStakedTrx: 0 });

/** Tron reports energy, bandwidth and staked coins as assets; they are no tokens that could be sent or traded. */
export function isTronSpecialAsset(assetId: string | undefined): boolean {
  return assetId !== undefined && getResourceField(assetId) !== undefined;
}

/** The coin of staked TRX, of what is on its way out and of rewards: they have no row, but are the account's money. */
export function getCoinOfStake(assetId: CaipAssetType): CaipAssetType | undefined {
  if (!isTronSpecialAsset(assetId) || !assetId.includes('/slip44:195-')) return undefined;
  return `${getChainIdOfAsset(assetId)}/slip44:195`;
}

/** Where two accounts hold the same resource, the later one counts. */
export function getTronResources(
  state: AssetFields<'assetsBalance' | 'assetsPrice' | 'selectedCurrency'>,
  { accountIds, chainIds }: { accountIds: readonly string[]; chainIds: readonly string[] },
): TronResources {
  const resources: TronResources = { totalStakedTrx: 0 };
  for (const [assetId, { amount = '0' }] of accountIds.flatMap((id) => entriesOf(state.assetsBalance[id]))) {
    const field = getResourceField(assetId);
    if (!field || !chainIds.includes(getChainIdOfAsset(assetId))) continue;
    const price = state.assetsPrice[assetId]?.price;
    const fiat =
      price === undefined ? undefined : { balance: Number(amount) * price, currency: state.selectedCurrency };
    resources[field] = { assetId, balance: amount, fiat };
  }
  const { stakedTrxForEnergy, stakedTrxForBandwidth } = resources;
  const staked = BigNumber.sum(stakedTrxForEnergy?.balance || 0, stakedTrxForBandwidth?.balance || 0);
  return { ...resources, totalStakedTrx: staked.toNumber() || 0 };
}

function getResourceField(assetId: string): ResourceField | undefined {
  const asset = assetId.slice(assetId.indexOf('/') + 1);
  if (!assetId.startsWith('tron:') || !Object.hasOwn(RESOURCE_FIELDS, asset)) return undefined;
  return RESOURCE_FIELDS[asset as keyof typeof RESOURCE_FIELDS];
}
