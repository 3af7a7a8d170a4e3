import { type AreaSettings, pagesOf, world } from '../environment';

export const cardSettings = {
  /** The product's own card back end, which knows where each issuer serves. */
  cardApiUrl: [process.env.EXPO_PUBLIC_CARD_API_URL, `${world}/card`],
  /** The card's website, with its terms, where the product is built, tried and sold. */
  cardWebDevUrl: [process.env.EXPO_PUBLIC_CARD_WEB_DEV_URL, pagesOf('card')],
  cardWebUatUrl: [process.env.EXPO_PUBLIC_CARD_WEB_UAT_URL, pagesOf('card')],
  cardWebUrl: [process.env.EXPO_PUBLIC_CARD_WEB_URL, pagesOf('card')],
  /** Answers where the issuer names nobody. */
  cardSupportEmail: [process.env.EXPO_PUBLIC_CARD_SUPPORT_EMAIL, 'card@vornel.example'],
  /** The first issuer, with the key by which it knows the app and the address that it takes for a sign-in. */
  baanxUrl: [process.env.EXPO_PUBLIC_BAANX_URL, `${world}/baanx`],
  baanxApiKey: [process.env.EXPO_PUBLIC_BAANX_API_KEY, 'local-card-client'],
  baanxRedirectUrl: [process.env.EXPO_PUBLIC_BAANX_REDIRECT_URL, 'https://card.vornel.example/signed-in'],
  /** The second issuer, and the name by which it knows the app. */
  immersveUrl: [process.env.EXPO_PUBLIC_IMMERSVE_URL, `${world}/immersve`],
  immersveClientApplicationId: [process.env.EXPO_PUBLIC_IMMERSVE_CLIENT_APPLICATION_ID, 'local-card-client'],
  /** The payment network of its cards, as the phone's wallet names it. */
  baanxCardNetwork: [process.env.EXPO_PUBLIC_BAANX_CARD_NETWORK, 'VISA'],
  /** The page on which an order of a card is paid. */
  daimoPayUrl: [process.env.EXPO_PUBLIC_DAIMO_PAY_URL, pagesOf('daimo-pay')],
  /** Asked where the node provider does not answer. */
  tivraPublicRpcUrl: [process.env.EXPO_PUBLIC_TIVRA_PUBLIC_RPC_URL, `${world}/chains/59144`],
} satisfies AreaSettings;
