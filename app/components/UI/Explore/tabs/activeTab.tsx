import { createContext, type ReactNode, useContext } from 'react';
import { DEFAULT_TAB } from './tabNames';

const ActiveTabContext = createContext<string>(DEFAULT_TAB);

export function ExploreActiveTabProvider({ activeTab, children }: { activeTab: string; children: ReactNode }) {
  return <ActiveTabContext.Provider value={activeTab}>{children}</ActiveTabContext.Provider>;
}

/** Name of the selected tab. */
export const useExploreActiveTab = (): string => useContext(ActiveTabContext);
