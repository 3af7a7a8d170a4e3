import { ACTIONS, type LinkAction } from '~/constants/deeplinks';

export const SUPPORTED_ACTIONS: readonly LinkAction[] = [
  ACTIONS.DAPP,
  ACTIONS.BUY,
  ACTIONS.BUY_CRYPTO,
  ACTIONS.SELL,
  ACTIONS.SELL_CRYPTO,
  ACTIONS.HOME,
  ACTIONS.ASSET,
  ACTIONS.SWAP,
  ACTIONS.BATCH_SELL,
  ACTIONS.SEND,
  ACTIONS.CREATE_ACCOUNT,
  ACTIONS.PERPS,
  ACTIONS.PERPS_MARKETS,
  ACTIONS.PERPS_ASSET,
  ACTIONS.REWARDS,
  ACTIONS.WC,
  ACTIONS.ONBOARDING,
  ACTIONS.PREDICT,
  ACTIONS.TRENDING,
  ACTIONS.WHATS_HAPPENING,
  ACTIONS.TOP_TRADERS,
  ACTIONS.SOCIAL_TRADER_POSITION,
  ACTIONS.CARD_ONBOARDING,
  ACTIONS.CARD_HOME,
  ACTIONS.CORVEL,
  ACTIONS.NFT,
  ACTIONS.AGENTIC_CLI,
  ACTIONS.ON_RAMP,
  ACTIONS.PRIVACY,
  ACTIONS.CONNECT,
  ACTIONS.QXSDK,
  ACTIONS.ANDROID_SDK,
  ACTIONS.MONEY,
];

export const isSupportedAction = (action: string): action is LinkAction =>
  SUPPORTED_ACTIONS.some((supported) => supported === action);

/** The kind of a link: public, signed by the makers of the app, invalid, or without a handler here. */
export const DeepLinkModalLinkType = {
  PUBLIC: 'public',
  PRIVATE: 'private',
  INVALID: 'invalid',
  UNSUPPORTED: 'unsupported',
} as const;
export type DeepLinkModalLinkType = (typeof DeepLinkModalLinkType)[keyof typeof DeepLinkModalLinkType];
