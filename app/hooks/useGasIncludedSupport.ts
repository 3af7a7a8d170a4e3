import { getHexEvmChainId } from '@nembra/primitives';
import { useIsFocused } from '@react-navigation/native';
import { useEffect } from 'react';
import { useDispatch, useSelector } from 'react-redux';
import { setIsGasIncluded7702Supported, setIsGasIncludedSTXSendBundleSupported } from '~/actions/bridge';
import { selectShouldUseSmartTransaction } from '~/selectors/smartTransactionsController';
import type { RootState } from '~/store/types';
import { isRelaySupported, isSendBundleSupported } from '~/util/transactions';
import { useAsyncResult } from './useAsyncResult';
import { useIsHardwareWalletForBridge } from './useIsHardwareWalletForBridge';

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
 * Updates the store: whether a quote on this chain can include its gas fee, with an EIP-7702 batch. Hardware wallets
 * cannot sign one.
 */
export function useIsGasIncluded7702Supported(chainId: string | undefined): void {
  const dispatch = useDispatch();
  const hexChainId = getHexEvmChainId(chainId);
  const isHardware = useIsHardwareWalletForBridge();
  const { value } = useAsyncResult(
    async () => hexChainId !== undefined && (await isRelaySupported(hexChainId)),
    [hexChainId],
  );
  const isSupported = value === true && !isHardware;
  const isFocused = useIsFocused();
  useEffect(() => {
    if (isFocused) dispatch(setIsGasIncluded7702Supported(isSupported));
  }, [dispatch, isSupported, isFocused]);
}
