import { buildSettings, moreLinkHosts } from '~/platform/build-settings';

/** What the code calls by a name, whatever build it is in. Addresses and keys of outside services are build settings. */
export const BuildConstants = {
  /** Of Dai's first version, which had the name to itself once. */
  SAI_ADDRESS: '0x89d24A6b4CcB1B6fAA2625fE562bDD9a23260359',
  DEEPLINKS: {
    /** Where a link comes from when nothing else is known: another app. */
    ORIGIN_DEEPLINK: 'deeplink',
    ORIGIN_QR_CODE: 'qr-code',
    /** A page in the wallet's own browser. */
    ORIGIN_IN_APP_BROWSER: 'in-app-browser',
    /** A card of the home. */
    ORIGIN_CAROUSEL: 'carousel',
  },
  /** The hosts whose links open the app. Those that the build does not name are empty. */
  QX_UNIVERSAL_LINK_HOST: buildSettings.universalLinkHost,
  QX_UNIVERSAL_LINK_HOST_ALTERNATE: moreLinkHosts.alternate,
  QX_UNIVERSAL_LINK_TEST_APP_HOST: moreLinkHosts.testApp,
  QX_UNIVERSAL_LINK_TEST_APP_HOST_ALTERNATE: moreLinkHosts.testAppAlternate,
  QX_IO_UNIVERSAL_LINK_HOST: moreLinkHosts.io,
  QX_IO_UNIVERSAL_LINK_TEST_HOST: moreLinkHosts.ioTest,
  /** What stands before the origin that a remote app claims. */
  QX_SDK: {
    SDK_REMOTE_ORIGIN: 'sdk-remote::',
    SDK_CONNECT_V2_ORIGIN: 'sdk-connect::',
    /** Where an app that speaks by links comes from. */
    IOS_SDK: 'ios-sdk',
    UNKNOWN_PARAM: 'unknown',
  },
  /** The channels through which a dapp's request arrives. */
  REQUEST_SOURCES: {
    IN_APP_BROWSER: 'In-App-Browser',
    QX_CONNECT: 'Nembra-Connect',
    SDK_REMOTE_CONN: 'Nembra-SDK-Remote-Conn',
    WC: 'WalletConnect',
    WC2: 'WalletConnectV2',
  },
  WALLET_CONNECT: {
    LIMIT_SESSIONS: 20,
    /** Where the pairings that came by a link are stored. */
    DEEPLINK_SESSIONS: 'nembra:deeplinkSessions',
    /** How dapps are shown the wallet. */
    METADATA: {
      name: 'Lumarin',
      description: 'Lumarin wallet',
      url: buildSettings.walletWebsiteUrl,
      icons: [`${buildSettings.walletWebsiteUrl}/icon.png`],
    },
  },
  /** Who writes about the market. */
  DIGEST_API_URL: buildSettings.digestUrl,
  /** The browser's home page, which a new tab opens. */
  HOMEPAGE_URL: buildSettings.homepageUrl,
  IPNS_DEFAULT_GATEWAY_URL: buildSettings.ipnsGatewayUrl,
  SWARM_DEFAULT_GATEWAY_URL: buildSettings.swarmGatewayUrl,
  /** The page about staking coins in a pool. */
  STAKE: { URL: `${buildSettings.supportUrl}/staking` },
  /** In percent; the remote flag's own thresholds come first. */
  BRIDGE: { PRICE_IMPACT_WARNING_THRESHOLD: 5, PRICE_IMPACT_ERROR_THRESHOLD: 25 },
  /** In percent. */
  SWAPS: { DEFAULT_SLIPPAGE: 2 },
} as const;
