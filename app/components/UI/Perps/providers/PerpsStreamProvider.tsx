import { createContext, type ReactNode, useContext } from 'react';
import { getStreamManagerInstance, type PerpsStreamManager } from '~/core/Perps';

const PerpsStreamContext = createContext<PerpsStreamManager | undefined>(undefined);

/** Provides live perps data to its children. */
export function PerpsStreamProvider({
  children,
  testStreamManager,
}: {
  children: ReactNode;
  testStreamManager?: PerpsStreamManager;
}) {
  return (
    <PerpsStreamContext.Provider value={testStreamManager ?? getStreamManagerInstance()}>
      {children}
    </PerpsStreamContext.Provider>
  );
}

/** The live perps data. Also works outside the provider, on screens of other areas. */
export const usePerpsStream = (): PerpsStreamManager => useContext(PerpsStreamContext) ?? getStreamManagerInstance();
