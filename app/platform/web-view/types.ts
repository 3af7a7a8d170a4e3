import type { ComponentType } from 'react';

export type PageViewProps = {
  url: string;
  onError(): void;
  onUrlChange?(url: string): void;
  /** Whether the end of the page is in sight. Without it the page has no way to send anything. */
  onEndChange?(isAtEnd: boolean): void;
};

export type WebViews = {
  /** Shows a page that knows nothing of the wallet. Absent in a browser, where many sites refuse to be framed. */
  PageView?: ComponentType<PageViewProps>;
  /** Makes all pages forget who was signed in to them. Absent in a browser, where they are none of the app's. */
  clearCookies?(): Promise<void>;
};
