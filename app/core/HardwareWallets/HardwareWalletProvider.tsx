/*
 * Subscribes React to a session that lives outside it, and hands its state and actions down
 * through one context, which the hook reads.
 */
import { createContext, type ReactNode, useContext, useEffect, useMemo, useSyncExternalStore } from 'react';
import { hardwareWalletActions, hardwareWalletSession as session } from './session';
import type { HardwareWalletContextValue } from './types';

const HardwareWalletContext = createContext<HardwareWalletContextValue | undefined>(undefined);
HardwareWalletContext.displayName = 'HardwareWalletContext';

/**
 * Provides the only hardware wallet session to the screens below. Mount it once, around everything that may need a
 * signature.
 */
export function HardwareWalletProvider({ children }: { children: ReactNode }) {
  const state = useSyncExternalStore(session.subscribe, session.getState);
  // The effect only returns session.end as its cleanup, so the session ends at unmount and not at
  // a state change.
  useEffect(() => session.end, []);
  // Keeps the same object until the state changes, so a render of the parent alone does not render
  // the context's readers.
  const value = useMemo(() => ({ ...hardwareWalletActions, ...state }), [state]);
  return <HardwareWalletContext value={value}>{children}</HardwareWalletContext>;
}

export function useHardwareWallet(): HardwareWalletContextValue {
  const value = useContext(HardwareWalletContext);
  if (!value) throw new Error('useHardwareWallet must be used within a HardwareWalletProvider');
  return value;
}
