import { createContext, type ReactNode, useContext } from 'react';
import { getStreamManagerInstance, type PerpsStreamManager } from '~/core/Perps';

const PerpsStreamContext = createContext<PerpsStreamManager | undefined>(undefined);

/** Hands the live data of perps to the screens below it. */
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

/** The live data; also for screens of other areas, which stand below no provider. */
export const usePerpsStream = (): PerpsStreamManager => useContext(PerpsStreamContext) ?? getStreamManagerInstance();
