import { toErrorMessage } from '@nembra/primitives';
import { parse } from 'qs';
import { PROTOCOLS } from '~/constants/deeplinks';
import { strings } from '~/locales/i18n';
import { showAlert } from '~/util/alert';

const NO_TEXTS = {
  pubkey: '',
  uri: '',
  /** The address to return to after a connection. */
  redirect: '',
  v: '',
  sdkVersion: '',
  rpc: '',
  originatorInfo: '',
  channelId: '',
  comm: '',
  attributionId: '',
  utm_source: '',
  utm_medium: '',
  utm_campaign: '',
  utm_term: '',
  utm_content: '',
};

export type DeeplinkUrlParams = typeof NO_TEXTS & {
  hr: boolean;
  message?: string;
  /** Any other parameter of the link, which may be a text, a list or a record. */
  [key: string]: unknown;
};

/** The highest index that still makes a list. The query library expects the number of entries. */
const LAST_LIST_INDEX = 99;

export function extractURLParams(url: string): { urlObj: URL; params: DeeplinkUrlParams } {
  // A site that is embedded with its scheme is always opened over HTTPS.
  const bare = [PROTOCOLS.HTTPS, PROTOCOLS.HTTP].reduce(
    (text, scheme) => text.replace(`${PROTOCOLS.DAPP}/${scheme}://`, `${PROTOCOLS.DAPP}/`),
    url,
  );
  const urlObj = new URL(bare);
  return { urlObj, params: readParams(urlObj.search.slice(1)) };
}

function readParams(query: string): DeeplinkUrlParams {
  const defaults = { ...NO_TEXTS, hr: false };
  if (!query) return defaults;
  try {
    const { message, hr, ...parsed } = parse(query, { arrayLimit: LAST_LIST_INDEX + 1 });
    // A list in place of a text would pass checks that only exclude certain texts.
    const texts = Object.fromEntries(
      Object.entries(NO_TEXTS).map(([key, none]) => [key, typeof parsed[key] === 'string' ? parsed[key] : none]),
    ) as typeof NO_TEXTS;
    return {
      ...parsed,
      ...texts,
      hr: hr === '1',
      ...(typeof message === 'string' && { message: message.replaceAll(' ', '+') }),
    };
  } catch (error) {
    showAlert({ title: strings('deeplink.invalid'), message: toErrorMessage(error) });
    return defaults;
  }
}
