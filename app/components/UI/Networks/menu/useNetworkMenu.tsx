/*
 * Keeps track of which step of a network's menu is open and for which chain, and returns the
 * matching sheet or dialog for the caller to draw. Nothing appears unless the caller renders the
 * overlay.
 */
import type { Hex } from '@nembra/primitives';
import { type ReactNode, useState } from 'react';
import { useSelector } from 'react-redux';
import { selectEvmNetworkConfigurationsByChainId } from '~/selectors/networkController';
import { DeleteNetworkDialog } from './DeleteNetworkDialog';
import { NetworkMenuSheet } from './NetworkMenuSheet';
import { RpcSelectionSheet } from './RpcSelectionSheet';

export type NetworkMenu = {
  openMenu(chainId: Hex): void;
  openRpcModal(chainId: Hex): void;
  /** The open menu or dialog, to be drawn over the whole screen. */
  overlay: ReactNode;
};

type Step = 'menu' | 'rpc' | 'delete';

/** The menu of a network in a list, with the dialogs that it opens. */
export function useNetworkMenu({ onEdit }: { onEdit: (chainId: Hex) => void }): NetworkMenu {
  // One value for step and chain, so two steps cannot be open together: choosing delete replaces
  // the menu.
  const [open, setOpen] = useState<{ step: Step; chainId: Hex }>();
  const configurations = useSelector(selectEvmNetworkConfigurationsByChainId);
  // Looked up by ID on each render, so the overlay shows current data and disappears once the
  // network is gone from the store.
  const network = open && configurations[open.chainId];
  const show = (step: Step) => (chainId: Hex) => setOpen({ step, chainId });
  const close = () => setOpen(undefined);

  const draw = () => {
    if (!network) return null;
    if (open.step === 'rpc') return <RpcSelectionSheet network={network} onClose={close} />;
    if (open.step === 'delete') return <DeleteNetworkDialog network={network} onCancel={close} onDeleted={close} />;
    return (
      <NetworkMenuSheet
        network={network}
        onEdit={onEdit}
        onChooseRpc={show('rpc')}
        onDelete={show('delete')}
        onClose={close}
      />
    );
  };
  return { openMenu: show('menu'), openRpcModal: show('rpc'), overlay: draw() };
}
