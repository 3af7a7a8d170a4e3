/*
 * Passes the UI messenger down the React tree; the context has no default, so the hook throws
 * outside a provider instead of returning undefined.
 */
import { createContext, useContext } from 'react';
import type { UIMessenger } from '~/core/Engine';

export const UIMessengerContext = createContext<UIMessenger | undefined>(undefined);

export const UIMessengerProvider = UIMessengerContext.Provider;

export function useUIMessenger(): UIMessenger {
  const messenger = useContext(UIMessengerContext);
  if (!messenger) throw new Error('The `useUIMessenger` hook must be used within a `UIMessengerProvider`.');
  return messenger;
}
