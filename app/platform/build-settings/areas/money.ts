import { type AreaSettings, world } from '../environment';

export const moneySettings = {
  /** The service for the balances, interest and history of money accounts. */
  moneyAccountApiUrl: [process.env.EXPO_PUBLIC_MONEY_ACCOUNT_API_URL, `${world}/money-account`],
  /** The service for the savings vault's yield: /performance/<network>/<vault>. */
  vedaApiUrl: [process.env.EXPO_PUBLIC_VEDA_API_URL, `${world}/veda`],
} satisfies AreaSettings;
