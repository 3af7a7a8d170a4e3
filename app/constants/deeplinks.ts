/** Schemes of links, without "://". */
export const PROTOCOLS = {
  DAPP: 'dapp',
  ETHEREUM: 'ethereum',
  HTTP: 'http',
  HTTPS: 'https',
  NEMBRA: 'nembra',
} as const;

// How the app's own links begin.
export const QX_WALLETCONNECT_DEEPLINK = `${PROTOCOLS.NEMBRA}://wc?`;
export const QX_SDK_DEEPLINK = `${PROTOCOLS.NEMBRA}://connect?`;

/** Whether a link asks for a connection over the relay. */
export const isMwpDeeplink = (link: string) => link.startsWith(`${PROTOCOLS.NEMBRA}://connect/mwp`);
