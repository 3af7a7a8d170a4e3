import { type AreaSettings, pagesOf, world } from '../environment';

export const cardSettings = {
  /** The wallet's own card back end, which lists the countries of each issuer. */
  cardApiUrl: [process.env.EXPO_PUBLIC_CARD_API_URL, `${world}/card`],
  /** The card's website with its terms: for development, user tests and production. */
  cardWebDevUrl: [process.env.EXPO_PUBLIC_CARD_WEB_DEV_URL, pagesOf('card')],
  cardWebUatUrl: [process.env.EXPO_PUBLIC_CARD_WEB_UAT_URL, pagesOf('card')],
  cardWebUrl: [process.env.EXPO_PUBLIC_CARD_WEB_URL, pagesOf('card')],
  /** Used for issuers without their own support address. */
  cardSupportEmail: [process.env.EXPO_PUBLIC_CARD_SUPPORT_EMAIL, 'card@vornel.example'],
  /** The first issuer: its API, the app's API key and the redirect URL for a sign-in. */
  baanxUrl: [process.env.EXPO_PUBLIC_BAANX_URL, `${world}/baanx`],
  baanxApiKey: [process.env.EXPO_PUBLIC_BAANX_API_KEY, 'local-card-client'],
  baanxRedirectUrl: [process.env.EXPO_PUBLIC_BAANX_REDIRECT_URL, 'https://card.vornel.example/signed-in'],
  /** The second issuer, and the app's client id there. */
  immersveUrl: [process.env.EXPO_PUBLIC_IMMERSVE_URL, `${world}/immersve`],
  immersveClientApplicationId: [process.env.EXPO_PUBLIC_IMMERSVE_CLIENT_APPLICATION_ID, 'local-card-client'],
  /** The payment network of the first issuer's cards, as the phone's wallet names it. */
  baanxCardNetwork: [process.env.EXPO_PUBLIC_BAANX_CARD_NETWORK, 'VISA'],
  /** The page where the user pays for a card order. */
  daimoPayUrl: [process.env.EXPO_PUBLIC_DAIMO_PAY_URL, pagesOf('daimo-pay')],
  /** Used if the node provider does not respond. */
  tivraPublicRpcUrl: [process.env.EXPO_PUBLIC_TIVRA_PUBLIC_RPC_URL, `${world}/chains/59144`],
} satisfies AreaSettings;
