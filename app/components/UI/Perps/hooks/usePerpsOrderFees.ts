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
  /** In dollars; these are missing until the rates are known. */
  totalFee?: number;
  nembraFee?: number;
  /** Fractions of the amount. */
  totalFeeRate?: number;
  protocolFeeRate?: number;
  nembraFeeRate?: number;
  /** What a member of the rewards pays less of the wallet's own fee. */
  feeDiscountPercentage?: number;
  /** The same as a fraction of the amount. */
  discountRate?: number;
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

/** What a member of the rewards pays less of the wallet's own fee, in basis points. The fee does not wait for it. */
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

/** What closing all positions at the market price costs and earns. Each market may have rates of its own. */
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
  // The prices move it by less than anybody earns a point for.
  const feeUsd = useSettled(Math.round(nembraFee * 100) / 100 || 0, TYPING_PAUSE_MS);
  const estimatedPoints = useTradePoints({ symbol: symbols[0] ?? '', isClosing: true, feeUsd });
  return Number.isNaN(totalFee) ? {} : { totalFee, estimatedPoints };
}

/** For the explanation of a fee, once its rates are known. */
export const toShownRates = ({ protocolFeeRate, nembraFeeRate, discountRate }: PerpsOrderFees) =>
  protocolFeeRate === undefined || nembraFeeRate === undefined
    ? undefined
    : { protocolFeeRate, nembraFeeRate, discountRate };
