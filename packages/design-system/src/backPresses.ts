import { createContext } from 'react';

/** Tells when the user goes back, the latest listener first, until one returns true. */
export type BackPresses = { subscribe(listener: () => boolean): () => void };

export const BackPressesContext = createContext<BackPresses | undefined>(undefined);
