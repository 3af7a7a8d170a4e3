/*
 * Keeps the last seen network configurations in a ref and compares them with the current ones
 * whenever the selector gives a new value. A difference in number leads to a toast about one
 * network, unless `shouldShowNetworkListToast` declines.
 */
import { useContext, useEffect, useRef } from 'react';
import { useSelector } from 'react-redux';
import { ToastContext, ToastVariants } from '~/component-library/components/Toast';
import { shouldShowNetworkListToast } from '~/components/UI/Networks';
import { strings } from '~/locales/i18n';
import { selectEvmNetworkConfigurationsByChainId } from '~/selectors/networkController';
import { getNetworkImageSource } from '~/util/networks';

type Network = { chainId: string; name?: string };

/** Shows a toast when a network is added or removed. */
export function useNetworkListToast(): void {
  const { toastRef } = useContext(ToastContext);
  // Only EVM networks: the others are added by the app itself, one after another in a new wallet.
  const configurations = useSelector(selectEvmNetworkConfigurationsByChainId);
  const previous = useRef(configurations);

  useEffect(() => {
    const before: Network[] = Object.values(previous.current);
    const now: Network[] = Object.values(configurations);
    // Stored before the early returns, so that each change is compared with the state just before
    // it, even when no toast was shown.
    previous.current = configurations;
    // The same number means an edit, such as a new name, or a swap of one network for another;
    // neither is announced.
    if (before.length === now.length) return;
    const added = findMissing(now, before);
    const removed = findMissing(before, now);
    // A removal wins: going from chains 1, 2, 3 to 1, 4 gives added 4 and removed 2, and the toast
    // names 2.
    const network = removed ?? added;
    const change = { newNetworkChainId: added?.chainId, hasDeletedNetwork: removed !== undefined };
    if (!network || !shouldShowNetworkListToast(change)) return;
    toastRef?.current?.showToast({
      variant: ToastVariants.Plain,
      labelOptions: [
        { label: `${network.name || strings('asset_details.network')} `, isBold: true },
        { label: strings(removed ? 'toast.network_removed' : 'toast.network_added') },
      ],
      networkImageSource: getNetworkImageSource({ chainId: network.chainId }),
    });
  }, [configurations, toastRef]);
}

function findMissing(networks: Network[], among: Network[]): Network | undefined {
  return networks.find(({ chainId }) => !among.some((other) => other.chainId === chainId));
}
