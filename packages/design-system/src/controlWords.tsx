import { createContext, type ReactNode, useContext } from 'react';

/** The texts that the components contain themselves. */
export type ControlWords = {
  back: string;
  close: string;
  clear: string;
  cancel: string;
  menu: string;
  copied: string;
  copyFailed: string;
};

const ControlWordsContext = createContext<ControlWords>({
  back: 'Back',
  close: 'Close',
  clear: 'Clear',
  cancel: 'Cancel',
  menu: 'Menu',
  copied: 'Copied',
  copyFailed: "Couldn't copy. Try again.",
});

/** Provides these texts in the user's language. */
export function ControlWordsProvider({ words, children }: { words: ControlWords; children: ReactNode }) {
  return <ControlWordsContext value={words}>{children}</ControlWordsContext>;
}

export const useControlWords = () => useContext(ControlWordsContext);
