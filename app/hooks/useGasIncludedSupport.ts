import { getHexEvmChainId, type Hex } from '@nembra/primitives';
import { useIsFocused } from '@react-navigation/native';
import { useEffect } from 'react';
import { useDispatch, useSelector } from 'react-redux';
import { setIsGasIncluded7702Supported, setIsGasIncludedSTXSendBundleSupported } from '~/actions/bridge';
import { EngineHolder } from '~/core/Engine/holder';
import { selectSelectedAccountGroupEvmInternalAccount } from '~/selectors/accountTreeController';
import { selectShouldUseSmartTransaction } from '~/selectors/smartTransactionsController';
import type { RootState } from '~/store/types';
import { asksForEachSignature } from '~/util/address';
import { isRelaySupported, isSendBundleSupported } from '~/util/transactions';
import { useAsyncResult } from './useAsyncResult';

/** Whether the relay supports bundles on a chain; undefined while the answer is pending. */
export function useIsSendBundleSupported(chainId: string | undefined): boolean | undefined {
  const hexChainId = getHexEvmChainId(chainId);
  return useAsyncResult(async () => hexChainId !== undefined && isSendBundleSupported(hexChainId), [hexChainId]).value;
}

/** Updates the store: whether a quote on this chain can include its gas fee, with a relay bundle. */
export function useIsGasIncludedSTXSendBundleSupported(chainId: string | undefined): void {
  const dispatch = useDispatch();
  const hexChainId = getHexEvmChainId(chainId);
  const isUsed = useSelector((state: RootState) => selectShouldUseSmartTransaction(state, hexChainId));
  const isSupported = useIsSendBundleSupported(chainId) === true && isUsed;
  const isFocused = useIsFocused();
  // Set it again on focus, because another screen may have stored the value for a different chain.
  useEffect(() => {
    if (isFocused) dispatch(setIsGasIncludedSTXSendBundleSupported(isSupported));
  }, [dispatch, isSupported, isFocused]);
}

/**
 * Updates the store: whether a quote on this chain can include its gas fee, with an EIP-7702 batch. Hardware wallets and
 * Moxels cannot sign one, and an account with another wallet's code does not run it.
 */
export function useIsGasIncluded7702Supported(chainId: string | undefined): void {
  const dispatch = useDispatch();
  const hexChainId = getHexEvmChainId(chainId);
  const from = useSelector(selectSelectedAccountGroupEvmInternalAccount)?.address as Hex | undefined;
  const { value } = useAsyncResult(
    async () => hexChainId !== undefined && (await isRelaySupported(hexChainId)),
    [hexChainId],
  );
  // Hardly any account has other code, so quotes do not wait for the node.
  const { value: hasOtherCode } = useAsyncResult(async () => {
    if (!hexChainId || !from) return false;
    const question = { address: from, chainIds: [hexChainId] };
    const [support] = await EngineHolder.context.TransactionController.isAtomicBatchSupported(question);
    return Boolean(support?.delegationAddress) && !support?.isSupported;
  }, [hexChainId, from]);
  const isSupported = value === true && from !== undefined && !asksForEachSignature(from) && !hasOtherCode;
  const isFocused = useIsFocused();
  useEffect(() => {
    if (isFocused) dispatch(setIsGasIncluded7702Supported(isSupported));
  }, [dispatch, isSupported, isFocused]);
}
