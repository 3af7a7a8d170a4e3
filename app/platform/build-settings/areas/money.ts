import { type AreaSettings, world } from '../environment';

export const moneySettings = {
  /** Indexes what money accounts hold, earn and did. */
  moneyAccountApiUrl: [process.env.EXPO_PUBLIC_MONEY_ACCOUNT_API_URL, `${world}/money-account`],
  /** Tells what the savings vault pays: /performance/<network>/<vault>. */
  vedaApiUrl: [process.env.EXPO_PUBLIC_VEDA_API_URL, `${world}/veda`],
} satisfies AreaSettings;
