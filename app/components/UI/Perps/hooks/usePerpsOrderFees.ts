import { ensureError } from '@nembra/perps-controller';
import { useSelector } from 'react-redux';
import { getPerpsController } from '~/core/Perps';
import { estimatePerpsPoints, resolvePerpsFee } from '~/core/Rewards';
import { useAsyncResult } from '~/hooks/useAsyncResult';
import { useSettled } from '~/hooks/useSettled';
import { selectSelectedAccountGroupEvmInternalAccount } from '~/selectors/accountTreeController';
import { selectPerpsNetwork } from '~/selectors/perpsController';
import { selectActiveRewardsAccount } from '~/selectors/rewards';
import { usePerpsConnectionState } from './usePerpsConnectionState';

export type PerpsOrderFees = {
  /** In dollars; these are missing until the rates are known. */
  totalFee?: number;
  nembraFee?: number;
  /** Fractions of the amount. */
  totalFeeRate?: number;
  protocolFeeRate?: number;
  nembraFeeRate?: number;
  /** What a member of the rewards pays less of the wallet's own fee. */
  feeDiscountPercentage?: number;
  /** What the trade is expected to earn a member. */
  estimatedPoints?: number;
  isLoadingNembraFee: boolean;
  error?: string;
};

const TYPING_PAUSE_MS = 300;

/** What a trade costs. The rates are asked for once, and hold for every amount that is typed. */
export function usePerpsOrderFees({
  symbol,
  orderType,
  isMaker = false,
  amount,
  isClosing = false,
}: {
  symbol: string;
  orderType: 'market' | 'limit';
  isMaker?: boolean;
  /** In dollars. */
  amount: number;
  isClosing?: boolean;
}): PerpsOrderFees {
  const { isInitialized } = usePerpsConnectionState();
  const address = useSelector(selectSelectedAccountGroupEvmInternalAccount)?.address;
  const network = useSelector(selectPerpsNetwork);
  const { pending, value, error } = useAsyncResult(
    async () => (isInitialized ? getPerpsController()?.calculateFees({ symbol, orderType, isMaker }) : undefined),
    [isInitialized, symbol, orderType, isMaker, address, network],
  );
  const isMember = Boolean(useSelector(selectActiveRewardsAccount)?.subscriptionId);
  // The fee does not wait for the programme.
  const discount = useAsyncResult(async () => (isMember ? resolvePerpsFee() : undefined), [isMember, address]);
  const discountBips = discount.value?.discountBips ?? 0;
  const { protocolFeeRate, nembraFeeRate: fullRate } = value ?? {};
  const nembraFeeRate = fullRate === undefined ? undefined : fullRate * (1 - discountBips / 10_000);
  const feeUsd = useSettled(amount * (nembraFeeRate ?? 0), TYPING_PAUSE_MS);
  const { value: earned } = useAsyncResult(
    async () => (isMember && address ? estimatePerpsPoints({ address, symbol, isClosing, feeUsd }) : undefined),
    [isMember, address, symbol, isClosing, feeUsd],
  );
  if (protocolFeeRate === undefined || nembraFeeRate === undefined) {
    const message = error && (ensureError(error).message || 'Failed to fetch fees');
    return { isLoadingNembraFee: pending, ...(message && { error: message }) };
  }
  const totalFeeRate = protocolFeeRate + nembraFeeRate;
  return {
    protocolFeeRate,
    nembraFeeRate,
    totalFeeRate,
    totalFee: amount * totalFeeRate,
    nembraFee: amount * nembraFeeRate,
    ...(discountBips > 0 && { feeDiscountPercentage: discountBips / 100 }),
    ...(earned && { estimatedPoints: earned.points }),
    isLoadingNembraFee: false,
  };
}

/** For the explanation of a fee, once its rates are known. */
export const toShownRates = ({ protocolFeeRate, nembraFeeRate }: PerpsOrderFees) =>
  protocolFeeRate === undefined || nembraFeeRate === undefined ? undefined : { protocolFeeRate, nembraFeeRate };
