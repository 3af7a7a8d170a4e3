/*
 * Decides whether a network change is announced by a toast, and shows the one for a newly active
 * network. The suppressed chain IDs are shared by the whole module.
 */
import type { RefObject } from 'react';
import type { ImageSourcePropType } from 'react-native';
import { type ToastRef, ToastVariants } from '~/component-library/components/Toast';
import { strings } from '~/locales/i18n';

const suppressedChainIds = new Set<string>();

/** For a screen that reports the added network itself. Returns a function that undoes this. */
export function suppressNetworkAddedToast(chainId: string): () => void {
  suppressedChainIds.add(chainId);
  return () => suppressedChainIds.delete(chainId);
}

export function consumeSuppressedNetworkAddedToast(chainId: string): boolean {
  return suppressedChainIds.delete(chainId);
}

export function shouldShowNetworkListToast({
  newNetworkChainId,
  hasDeletedNetwork,
}: {
  newNetworkChainId?: string;
  hasDeletedNetwork: boolean;
}): boolean {
  // Asking uses up the suppression: after 0x89 is suppressed, the first call with it gives false
  // and a second gives true. Call this once per added network. A deletion gives true regardless.
  const isAdded = newNetworkChainId !== undefined && !consumeSuppressedNetworkAddedToast(newNetworkChainId);
  return isAdded || hasDeletedNetwork;
}

export function handleShowNetworkActiveToast(
  suppress: boolean,
  toastRef: RefObject<ToastRef | null> | undefined,
  networkName: string,
  networkImageSource: ImageSourcePropType | undefined,
): void {
  if (suppress) return;
  toastRef?.current?.showToast({
    variant: ToastVariants.Network,
    labelOptions: [{ label: `${networkName} `, isBold: true }, { label: strings('toast.now_active') }],
    networkName,
    networkImageSource,
  });
}
