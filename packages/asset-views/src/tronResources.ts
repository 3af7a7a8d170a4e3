import { type CaipAssetType, entriesOf, getChainIdOfAsset } from '@nembra/primitives';
import { BigNumber } from 'bignumber.js';
import type { AssetFields } from './types';

/** Resource fields, by the last part of the asset id. */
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

/** Whether an asset is a Tron resource: energy, bandwidth or staked coins, which can't be sent or traded. */
export function isTronSpecialAsset(assetId: string | undefined): boolean {
  return assetId !== undefined && getResourceField(assetId) !== undefined;
}

/** The coin of staked TRX, pending withdrawals and rewards. They have no row in the list but count in totals. */
export function getCoinOfStake(assetId: CaipAssetType): CaipAssetType | undefined {
  if (!isTronSpecialAsset(assetId) || !assetId.includes('/slip44:195-')) return undefined;
  return `${getChainIdOfAsset(assetId)}/slip44:195`;
}

/** Reads the Tron resources of the accounts. If two accounts have the same resource, the later one counts. */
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
