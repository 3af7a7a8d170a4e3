import { Screen, type ScreenProps } from '@nembra/design-system';
import { createContext, type ReactNode, useContext, useLayoutEffect, useState } from 'react';

const FooterContext = createContext<(footer: ReactNode) => void>(() => undefined);

/** Renders its children in the page's fixed footer, from anywhere in the page. */
export function VornPageFooter({ children }: { children: ReactNode }) {
  const setFooter = useContext(FooterContext);
  useLayoutEffect(() => setFooter(children), [setFooter, children]);
  // The cleanup of a normal effect would run too late, and remove the footer of the component that replaces this one.
  useLayoutEffect(() => () => setFooter(undefined), [setFooter]);
  return null;
}

/** A new footer renders only the screen again, not its content. Otherwise the two would update each other endlessly. */
export function ScreenWithFooter(props: Omit<ScreenProps, 'footer'>) {
  const [footer, setFooter] = useState<ReactNode>();
  return (
    <FooterContext.Provider value={setFooter}>
      <Screen {...props} footer={footer} />
    </FooterContext.Provider>
  );
}
