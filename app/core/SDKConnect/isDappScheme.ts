import { ACTIONS, PROTOCOLS } from '~/constants/deeplinks';

/** These lead to the web, to files, to scripts, to other apps' insides, or back to the wallet. */
const REFUSED: readonly string[] = [
  ...Object.values(PROTOCOLS),
  ACTIONS.DAPP,
  'about',
  'android-app',
  'blob',
  'chrome',
  'content',
  'data',
  'file',
  'filesystem',
  'ftp',
  'geo',
  'googlechrome',
  'intent',
  'javascript',
  'mailto',
  'market',
  'mms',
  'sms',
  'smsto',
  'tel',
  'vbscript',
  'view-source',
  'ws',
  'wss',
];

/** Whether a text is the scheme of an app's own links, to which answers may go. */
export const isDappScheme = (text: unknown): text is string =>
  typeof text === 'string' && /^[a-z][a-z0-9+.-]{1,99}$/i.test(text) && !REFUSED.includes(text.toLowerCase());
