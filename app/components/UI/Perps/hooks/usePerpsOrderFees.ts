import { ensureError } from '@nembra/perps-controller';
import { useSelector } from 'react-redux';
import { getPerpsController } from '~/core/Perps';
import { useAsyncResult } from '~/hooks/useAsyncResult';
import { selectSelectedAccountGroupEvmInternalAccount } from '~/selectors/accountTreeController';
import { selectPerpsNetwork } from '~/selectors/perpsController';
import { usePerpsConnectionState } from './usePerpsConnectionState';

export type PerpsOrderFees = {
  /** In dollars; these are missing until the rates are known. */
  totalFee?: number;
  nembraFee?: number;
  /** Fractions of the amount. */
  totalFeeRate?: number;
  protocolFeeRate?: number;
  nembraFeeRate?: number;
  isLoadingNembraFee: boolean;
  error?: string;
};

/** What a trade costs. The rates are asked for once, and hold for every amount that is typed. */
export function usePerpsOrderFees({
  symbol,
  orderType,
  isMaker = false,
  amount,
}: {
  symbol: string;
  orderType: 'market' | 'limit';
  isMaker?: boolean;
  /** In dollars. */
  amount: number;
}): PerpsOrderFees {
  const { isInitialized } = usePerpsConnectionState();
  const address = useSelector(selectSelectedAccountGroupEvmInternalAccount)?.address;
  const network = useSelector(selectPerpsNetwork);
  const { pending, value, error } = useAsyncResult(
    async () => (isInitialized ? getPerpsController()?.calculateFees({ symbol, orderType, isMaker }) : undefined),
    [isInitialized, symbol, orderType, isMaker, address, network],
  );
  const { protocolFeeRate, nembraFeeRate } = value ?? {};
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
    isLoadingNembraFee: false,
  };
}

/** For the explanation of a fee, once its rates are known. */
export const toShownRates = ({ protocolFeeRate, nembraFeeRate }: PerpsOrderFees) =>
  protocolFeeRate === undefined || nembraFeeRate === undefined ? undefined : { protocolFeeRate, nembraFeeRate };
