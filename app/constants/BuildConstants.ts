/** What the code calls by a name, whatever build it is in. Addresses and keys of outside services are build settings. */
export const BuildConstants = {
  DEEPLINKS: {
    /** Where a link comes from when nothing else is known: another app. */
    ORIGIN_DEEPLINK: 'deeplink',
    ORIGIN_QR_CODE: 'qr-code',
  },
  /** What stands before the origin that a remote app claims. */
  QX_SDK: {
    SDK_REMOTE_ORIGIN: 'sdk-remote::',
    SDK_CONNECT_V2_ORIGIN: 'sdk-connect::',
  },
  /** The channels through which a dapp's request arrives. */
  REQUEST_SOURCES: {
    IN_APP_BROWSER: 'In-App-Browser',
    QX_CONNECT: 'Nembra-Connect',
    SDK_REMOTE_CONN: 'Nembra-SDK-Remote-Conn',
    WC: 'WalletConnect',
    WC2: 'WalletConnectV2',
  },
} as const;
