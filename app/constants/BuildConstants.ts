import { buildSettings, moreLinkHosts } from '~/platform/build-settings';

/** Constants that are the same in every build, or taken from the build settings. */
export const BuildConstants = {
  /** The first version of Dai, which was called "Dai" before the current one. */
  SAI_ADDRESS: '0x89d24A6b4CcB1B6fAA2625fE562bDD9a23260359',
  DEEPLINKS: {
    /** The default origin of a link: another app. */
    ORIGIN_DEEPLINK: 'deeplink',
    ORIGIN_QR_CODE: 'qr-code',
    ORIGIN_IN_APP_BROWSER: 'in-app-browser',
    /** A card on the home screen. */
    ORIGIN_CAROUSEL: 'carousel',
  },
  /** The hosts whose links open the app. Hosts that the build does not set are empty. */
  QX_UNIVERSAL_LINK_HOST: buildSettings.universalLinkHost,
  QX_UNIVERSAL_LINK_HOST_ALTERNATE: moreLinkHosts.alternate,
  QX_UNIVERSAL_LINK_TEST_APP_HOST: moreLinkHosts.testApp,
  QX_UNIVERSAL_LINK_TEST_APP_HOST_ALTERNATE: moreLinkHosts.testAppAlternate,
  QX_IO_UNIVERSAL_LINK_HOST: moreLinkHosts.io,
  QX_IO_UNIVERSAL_LINK_TEST_HOST: moreLinkHosts.ioTest,
  /** The prefix of the origin that a remote app claims. */
  QX_SDK: {
    SDK_REMOTE_ORIGIN: 'sdk-remote::',
    SDK_CONNECT_V2_ORIGIN: 'sdk-connect::',
    /** The origin of apps that communicate by links. */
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
    /** The storage key for pairings that were started by a link. */
    DEEPLINK_SESSIONS: 'nembra:deeplinkSessions',
    /** The wallet's description for dapps. */
    METADATA: {
      name: 'Lumarin',
      description: 'Lumarin wallet',
      url: buildSettings.walletWebsiteUrl,
      icons: [`${buildSettings.walletWebsiteUrl}/icon.png`],
    },
  },
  /** The service for articles about the market. */
  DIGEST_API_URL: buildSettings.digestUrl,
  HOMEPAGE_URL: buildSettings.homepageUrl,
  IPNS_DEFAULT_GATEWAY_URL: buildSettings.ipnsGatewayUrl,
  SWARM_DEFAULT_GATEWAY_URL: buildSettings.swarmGatewayUrl,
  /** The help page about pooled staking. */
  STAKE: { URL: `${buildSettings.supportUrl}/staking` },
  /** In percent. The remote flag's thresholds override these. */
  BRIDGE: { PRICE_IMPACT_WARNING_THRESHOLD: 5, PRICE_IMPACT_ERROR_THRESHOLD: 25 },
  /** In percent. */
  SWAPS: { DEFAULT_SLIPPAGE: 2 },
} as const;
