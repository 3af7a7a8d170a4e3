import { createContext, type ReactNode, useContext, useMemo, useState } from 'react';
import { AccessRestrictedModal } from './AccessRestrictedModal';

type AccessRestrictedControls = { showAccessRestrictedModal(): void; hideAccessRestrictedModal(): void };

const AccessRestrictedContext = createContext<AccessRestrictedControls | undefined>(undefined);

/** Provides the sheet to the screens below it. */
export function AccessRestrictedProvider({ children }: { children: ReactNode }) {
  const [isOpen, setIsOpen] = useState(false);
  const controls = useMemo(
    () => ({
      showAccessRestrictedModal: () => setIsOpen(true),
      hideAccessRestrictedModal: () => setIsOpen(false),
    }),
    [],
  );
  return (
    <AccessRestrictedContext.Provider value={controls}>
      {children}
      {isOpen ? <AccessRestrictedModal onClose={controls.hideAccessRestrictedModal} /> : null}
    </AccessRestrictedContext.Provider>
  );
}

export function useAccessRestrictedModal(): AccessRestrictedControls {
  const controls = useContext(AccessRestrictedContext);
  if (!controls) throw new Error('useAccessRestrictedModal must be used below an AccessRestrictedProvider');
  return controls;
}
