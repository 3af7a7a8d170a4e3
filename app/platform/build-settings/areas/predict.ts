import { type AreaSettings, world } from '../environment';

const venue = `${world}/polymarket`;
const sockets = venue.replace(/^http/, 'ws');

export const predictSettings = {
  /** The prediction venue's APIs for events, the order book, and positions with their history. */
  polymarketGammaUrl: [process.env.EXPO_PUBLIC_POLYMARKET_GAMMA_URL, `${venue}/gamma`],
  polymarketClobUrl: [process.env.EXPO_PUBLIC_POLYMARKET_CLOB_URL, `${venue}/clob`],
  polymarketDataUrl: [process.env.EXPO_PUBLIC_POLYMARKET_DATA_URL, `${venue}/data`],
  /** Forwards signed orders and transactions of trading wallets to the venue. */
  polymarketRelayerUrl: [process.env.EXPO_PUBLIC_POLYMARKET_RELAYER_URL, `${venue}/relayer-proxy`],
  /** Tells whether the venue is available at the phone's location. */
  polymarketGeoblockUrl: [process.env.EXPO_PUBLIC_POLYMARKET_GEOBLOCK_URL, `${venue}/geoblock`],
  polymarketCryptoPriceUrl: [process.env.EXPO_PUBLIC_POLYMARKET_CRYPTO_PRICE_URL, `${venue}/crypto-price`],
  polymarketCarouselUrl: [process.env.EXPO_PUBLIC_POLYMARKET_CAROUSEL_URL, `${venue}/carousel`],
  /** The venue's website, with a page for each event. */
  polymarketSiteUrl: [process.env.EXPO_PUBLIC_POLYMARKET_SITE_URL, `${venue}/site`],
  polymarketTermsUrl: [process.env.EXPO_PUBLIC_POLYMARKET_TERMS_URL, `${venue}/terms`],
  /** WebSockets for the scores of games, the prices of shares and the prices of coins. */
  polymarketSportsSocketUrl: [process.env.EXPO_PUBLIC_POLYMARKET_SPORTS_SOCKET_URL, `${sockets}/sports/ws`],
  polymarketMarketSocketUrl: [
    process.env.EXPO_PUBLIC_POLYMARKET_MARKET_SOCKET_URL,
    `${sockets}/subscriptions/ws/market`,
  ],
  polymarketLiveDataUrl: [process.env.EXPO_PUBLIC_POLYMARKET_LIVE_DATA_URL, `${sockets}/live-data`],
  /** 32 bytes in hex that identify this app's orders to the venue. */
  polymarketBuilderCode: [process.env.EXPO_PUBLIC_POLYMARKET_BUILDER_CODE, `0x${'b1'.repeat(32)}`],
  /** The venue's page that explains how markets are resolved. */
  polymarketResolutionUrl: [process.env.EXPO_PUBLIC_POLYMARKET_RESOLUTION_URL, `${venue}/help/resolution`],
  /** The API for the markets of the second venue. */
  predictNextUrl: [process.env.EXPO_PUBLIC_PREDICT_NEXT_URL, `${world}/predict-next`],
} satisfies AreaSettings;
