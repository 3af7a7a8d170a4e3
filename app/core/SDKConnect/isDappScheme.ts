import { ACTIONS, PROTOCOLS } from '~/constants/deeplinks';

/** Links with these schemes lead to the web, to files, to scripts, into other apps, or back to the wallet. */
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

/** Whether a text is the scheme of an app's own links, so that answers may be sent there. */
export const isDappScheme = (text: unknown): text is string =>
  typeof text === 'string' && /^[a-z][a-z0-9+.-]{1,99}$/i.test(text) && !REFUSED.includes(text.toLowerCase());
