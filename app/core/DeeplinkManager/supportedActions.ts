import { ACTIONS, type LinkAction } from '~/constants/deeplinks';

export const SUPPORTED_ACTIONS: readonly LinkAction[] = Object.values(ACTIONS);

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
