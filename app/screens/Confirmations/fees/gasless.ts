import { areAddressesEqual } from '@nembra/primitives';
import type { TransactionMeta } from '@nembra/transaction-controller';
import { useSelector } from 'react-redux';
import { NATIVE_TOKEN_ADDRESS } from '~/constants/tokens';
import { Engine } from '~/core/Engine';
import { useAsyncResult } from '~/hooks/useAsyncResult';
import { getGasFeesSponsoredNetworkEnabled } from '~/selectors/featureFlagController/gasFeesSponsored';
import { selectUseTransactionSimulations } from '~/selectors/transactionSimulations';
import { accountSupports7702 } from '~/util/transaction-controller';
import { isRelaySupported } from '~/util/transactions';
import { useHasInsufficientBalance } from '../amounts/useHasInsufficientBalance';
import { useTransactionMetadataRequest } from '../request/useTransactionMetadataRequest';

/** Whether the fee can be paid without the network's coin: a relay must carry the transaction of an upgraded account. */
export function useIsGaslessSupported(): { isSupported: boolean; pending: boolean } {
  const transaction = useTransactionMetadataRequest();
  const chainId = transaction?.chainId;
  const from = transaction?.txParams.from;
  const { value, pending } = useAsyncResult(
    async () =>
      chainId !== undefined &&
      (await isRelaySupported(chainId)) &&
      accountSupports7702(from, Engine.context.KeyringController),
    [chainId, from],
  );
  return { isSupported: value === true, pending };
}

export function useIsGasSponsored(): boolean {
  const transaction = useTransactionMetadataRequest();
  const { isSupported } = useIsGaslessSupported();
  const isSponsoredNetwork = useSelector(getGasFeesSponsoredNetworkEnabled);
  return transaction !== undefined && isSupported && isSponsoredNetwork(transaction.chainId);
}

/** Whether the tokens that could pay the fee are needed, and still on their way. */
export function useIsGaslessLoading(): { isGaslessLoading: boolean } {
  const { gasFeeTokens, excludeNativeTokenForFee, selectedGasFeeToken } = useTransactionMetadataRequest() ?? {};
  const isSimulating = useSelector(selectUseTransactionSimulations);
  const { hasInsufficientBalance } = useHasInsufficientBalance();
  const { isSupported, pending } = useIsGaslessSupported();
  const isNeeded = Boolean(excludeNativeTokenForFee) || hasInsufficientBalance;
  const isWrong =
    Boolean(excludeNativeTokenForFee) && hasWrongSelectedGasFeeToken({ gasFeeTokens, selectedGasFeeToken });
  return { isGaslessLoading: isSimulating && isNeeded && (pending || isSupported) && (!gasFeeTokens || isWrong) };
}

export function hasWrongSelectedGasFeeToken({
  gasFeeTokens = [],
  selectedGasFeeToken,
}: Pick<TransactionMeta, 'gasFeeTokens' | 'selectedGasFeeToken'>): boolean {
  if (gasFeeTokens.length === 0 || !selectedGasFeeToken || selectedGasFeeToken === NATIVE_TOKEN_ADDRESS) return false;
  return !gasFeeTokens.some(({ tokenAddress }) => areAddressesEqual(tokenAddress, selectedGasFeeToken));
}
