import { areAddressesEqual } from '@nembra/primitives';
import type { TransactionMeta } from '@nembra/transaction-controller';
import { useSelector } from 'react-redux';
import { NATIVE_TOKEN_ADDRESS } from '~/constants/tokens';
import { Engine } from '~/core/Engine';
import { type GaslessContext, isEIP7702GasFeeTokensEnabled } from '~/core/RelayedPayments';
import { ReduxService } from '~/core/redux/ReduxService';
import { useAsyncResult } from '~/hooks/useAsyncResult';
import { useRefreshSmartTransactionsLiveness } from '~/hooks/useRefreshSmartTransactionsLiveness';
import { selectShouldUseSmartTransaction } from '~/selectors/smartTransactionsController';
import { selectUseTransactionSimulations } from '~/selectors/transactionSimulations';
import type { RootState } from '~/store/types';
import { isSendBundleSupported } from '~/util/transactions';
import { useHasInsufficientBalance } from '../amounts/useHasInsufficientBalance';
import { useTransactionMetadataRequest } from '../request/useTransactionMetadataRequest';

/** Whether the relay accepts the transaction bundled with a second one that pays both fees. */
export function useGaslessSupportedSmartTransactions(): {
  isSmartTransaction: boolean;
  isSupported: boolean;
  pending: boolean;
} {
  const chainId = useTransactionMetadataRequest()?.chainId;
  useRefreshSmartTransactionsLiveness(chainId);
  const isSmartTransaction = useSelector((state: RootState) => selectShouldUseSmartTransaction(state, chainId));
  const { value, pending } = useAsyncResult(
    async () => chainId !== undefined && isSendBundleSupported(chainId),
    [chainId],
  );
  return { isSmartTransaction, isSupported: isSmartTransaction && value === true, pending };
}

/** Whether the fee can be paid without the native coin: in a bundle, or through a relay that acts for the account. */
export function useIsGaslessSupported(): {
  isSupported: boolean;
  pending: boolean;
} {
  const { chainId, isExternalSign, isGasFeeSponsored, txParams, type } = useTransactionMetadataRequest() ?? {};
  const from = txParams?.from;
  const bundle = useGaslessSupportedSmartTransactions();
  const relay = useAsyncResult(
    async () =>
      chainId !== undefined &&
      isEIP7702GasFeeTokensEnabled(
        { chainId, from, isExternalSign: isExternalSign || isGasFeeSponsored, type },
        getGaslessContextOfEngine(),
      ),
    [chainId, from, isExternalSign, isGasFeeSponsored, type],
  );
  const isSupported = bundle.isSupported || relay.value === true;
  return { isSupported, pending: !isSupported && (bundle.pending || relay.pending) };
}

/** Reads the flag that the wallet will act on, so that the screen shows what happens. */
export function useIsGasSponsored(): boolean {
  return useTransactionMetadataRequest()?.isGasFeeSponsored === true;
}

/** Whether fee tokens are needed but still loading. */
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

function getGaslessContextOfEngine(): GaslessContext {
  const { KeyringController, SmartTransactionsController, TransactionController } = Engine.context;
  return {
    getState: () => ReduxService.store.getState(),
    fetchLiveness: (request) => SmartTransactionsController.fetchLiveness(request),
    getKeyringForAccount: (address) => KeyringController.getKeyringForAccount(address),
    isAtomicBatchSupported: (request) => TransactionController.isAtomicBatchSupported(request),
  };
}
