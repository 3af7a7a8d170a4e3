import { Screen, type ScreenProps } from '@nembra/design-system';
import { createContext, type ReactNode, useContext, useLayoutEffect, useState } from 'react';

const FooterContext = createContext<(footer: ReactNode) => void>(() => undefined);

/** Draws its children at the bottom of the page, outside of what scrolls, wherever in the page it stands itself. */
export function VornPageFooter({ children }: { children: ReactNode }) {
  const setFooter = useContext(FooterContext);
  useLayoutEffect(() => setFooter(children), [setFooter, children]);
  // A later cleanup would take away the footer of what has replaced this one.
  useLayoutEffect(() => () => setFooter(undefined), [setFooter]);
  return null;
}

/** The screen alone is drawn again for a new footer. Its content stays, or the two would draw each other for ever. */
export function ScreenWithFooter(props: Omit<ScreenProps, 'footer'>) {
  const [footer, setFooter] = useState<ReactNode>();
  return (
    <FooterContext.Provider value={setFooter}>
      <Screen {...props} footer={footer} />
    </FooterContext.Provider>
  );
}
