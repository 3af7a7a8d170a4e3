import { type AreaSettings, world } from '../environment';

/** Services that pay on one chain with money from another. */
export const paySettings = {
  payRelayUrl: [process.env.EXPO_PUBLIC_PAY_RELAY_URL, `${world}/relay`],
  payAcrossUrl: [process.env.EXPO_PUBLIC_PAY_ACROSS_URL, `${world}/across`],
  payIntentsUrl: [process.env.EXPO_PUBLIC_PAY_INTENTS_URL, `${world}/intents`],
  /** Where signatures may be posted that the intents server asks for: origins, parted by commas. */
  paySignatureOrigins: [process.env.EXPO_PUBLIC_PAY_SIGNATURE_ORIGINS, world],
} satisfies AreaSettings;
