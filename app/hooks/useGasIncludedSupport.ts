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

/** Nothing while the answer is pending. */
export function useIsSendBundleSupported(chainId: string | undefined): boolean | undefined {
  const hexChainId = getHexEvmChainId(chainId);
  return useAsyncResult(async () => hexChainId !== undefined && isSendBundleSupported(hexChainId), [hexChainId]).value;
}

/** Keeps the store told whether a quote may pay its gas from what is traded, by a bundle. */
export function useIsGasIncludedSTXSendBundleSupported(chainId: string | undefined): void {
  const dispatch = useDispatch();
  const hexChainId = getHexEvmChainId(chainId);
  const isUsed = useSelector((state: RootState) => selectShouldUseSmartTransaction(state, hexChainId));
  const isSupported = useIsSendBundleSupported(chainId) === true && isUsed;
  const isFocused = useIsFocused();
  // A sheet or screen that lay above this one may have told the store of another chain.
  useEffect(() => {
    if (isFocused) dispatch(setIsGasIncludedSTXSendBundleSupported(isSupported));
  }, [dispatch, isSupported, isFocused]);
}

/** The same, by a batch of the account itself. A device signs no such batch. */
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
