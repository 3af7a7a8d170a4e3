import { type AreaSettings, world } from '../environment';

export const moneySettings = {
  /** The contract of kUSD on each chain, as JSON: by hex chain id. */
  kusdTokens: [
    process.env.EXPO_PUBLIC_KUSD_TOKENS,
    '{"0x1":"0xaca92e438df0b2401ff60da7e4337b687a2435da","0xe708":"0xaca92e438df0b2401ff60da7e4337b687a2435da","0x8f":"0xaca92e438df0b2401ff60da7e4337b687a2435da"}',
  ],
  /** Indexes what money accounts hold, earn and did. */
  moneyAccountApiUrl: [process.env.EXPO_PUBLIC_MONEY_ACCOUNT_API_URL, `${world}/money-account`],
  /** Tells what the savings vault pays: /performance/<network>/<vault>. */
  vedaApiUrl: [process.env.EXPO_PUBLIC_VEDA_API_URL, `${world}/veda`],
} satisfies AreaSettings;
