import { ensureError, type PerpsPosition } from '@nembra/perps-controller';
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
  /** In dollars. Absent until the rates are known. */
  totalFee?: number;
  nembraFee?: number;
  /** Fractions of the order's value. */
  totalFeeRate?: number;
  protocolFeeRate?: number;
  nembraFeeRate?: number;
  /** The discount on the wallet's own fee for members of the rewards programme, in percent. */
  feeDiscountPercentage?: number;
  /** The discount as a fraction of the order's value. */
  discountRate?: number;
  /** The rewards points that the trade is expected to earn. */
  estimatedPoints?: number;
  isLoadingNembraFee: boolean;
  error?: string;
};

const TYPING_PAUSE_MS = 300;

/** The fees of a trade. The rates are requested once and applied to every typed amount. */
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
  const discountBips = useFeeDiscount();
  const { protocolFeeRate, nembraFeeRate: fullRate } = value ?? {};
  const nembraFeeRate = fullRate === undefined ? undefined : fullRate * (1 - discountBips / 10_000);
  const feeUsd = useSettled(amount * (nembraFeeRate ?? 0), TYPING_PAUSE_MS);
  const estimatedPoints = useTradePoints({ symbol, isClosing, feeUsd });
  if (protocolFeeRate === undefined || fullRate === undefined || nembraFeeRate === undefined) {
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
    ...(discountBips > 0 && { feeDiscountPercentage: discountBips / 100, discountRate: fullRate - nembraFeeRate }),
    ...(estimatedPoints !== undefined && { estimatedPoints }),
    isLoadingNembraFee: false,
  };
}

const useMember = () => ({
  isMember: Boolean(useSelector(selectActiveRewardsAccount)?.subscriptionId),
  address: useSelector(selectSelectedAccountGroupEvmInternalAccount)?.address,
});

/** The rewards programme's discount on the wallet's own fee, in basis points. It is 0 until it has loaded. */
function useFeeDiscount(askAgainFor = ''): number {
  const { isMember, address } = useMember();
  const { value } = useAsyncResult(
    async () => (isMember ? resolvePerpsFee() : undefined),
    [isMember, address, askAgainFor],
  );
  return value?.discountBips ?? 0;
}

function useTradePoints({ symbol, isClosing, feeUsd }: { symbol: string; isClosing: boolean; feeUsd: number }) {
  const { isMember, address } = useMember();
  const { value } = useAsyncResult(
    async () => (isMember && address ? estimatePerpsPoints({ address, symbol, isClosing, feeUsd }) : undefined),
    [isMember, address, symbol, isClosing, feeUsd],
  );
  return value?.points;
}

/** The fees and points for closing all positions at the market price. Each market may have its own rates. */
export function useCloseAllFees(
  positions: readonly PerpsPosition[],
): Pick<PerpsOrderFees, 'totalFee' | 'estimatedPoints'> {
  const symbols = positions.map(({ symbol }) => symbol);
  const key = symbols.join();
  const { value: rates } = useAsyncResult(async () => {
    const asked = symbols.map((symbol) => getPerpsController()?.calculateFees({ symbol, orderType: 'market' }));
    return new Map((await Promise.all(asked)).map((fees, index) => [symbols[index], fees]));
  }, [key]);
  const paidShare = 1 - useFeeDiscount(key) / 10_000;
  const sum = (rateOf: (symbol: string) => number | undefined) =>
    positions.reduce((total, one) => total + Number(one.positionValue) * (rateOf(one.symbol) ?? Number.NaN), 0);
  const protocolFee = sum((symbol) => rates?.get(symbol)?.protocolFeeRate);
  const nembraFee = sum((symbol) => rates?.get(symbol)?.nembraFeeRate) * paidShare;
  const totalFee = protocolFee + nembraFee;
  // Rounded to cents, so that price changes do not request the points again.
  const feeUsd = useSettled(Math.round(nembraFee * 100) / 100 || 0, TYPING_PAUSE_MS);
  const estimatedPoints = useTradePoints({ symbol: symbols[0] ?? '', isClosing: true, feeUsd });
  return Number.isNaN(totalFee) ? {} : { totalFee, estimatedPoints };
}

/** The rates for the fee tooltip, or undefined until they are known. */
export const toShownRates = ({ protocolFeeRate, nembraFeeRate, discountRate }: PerpsOrderFees) =>
  protocolFeeRate === undefined || nembraFeeRate === undefined
    ? undefined
    : { protocolFeeRate, nembraFeeRate, discountRate };
