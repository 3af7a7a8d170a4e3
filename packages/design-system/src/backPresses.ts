import { createContext } from 'react';

/** Calls the listeners when the user goes back, the latest first, until one returns true. */
export type BackPresses = { subscribe(listener: () => boolean): () => void };

export const BackPressesContext = createContext<BackPresses | undefined>(undefined);
