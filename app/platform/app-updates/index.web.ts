/*
 * Acts as the update client in a browser, against the local back ends. `check` and `fetch` each
 * request the manifest afresh through `readOffer`, so neither needs the other to run first. The
 * manifest is parsed only after its signature is accepted, and `fetch` then compares each asset
 * with the hash that the manifest lists. A failure at any step rejects the call. The running
 * script is reported as the embedded one even after a fetch and a restart.
 */
import { appInfo } from '~/platform/app-info';
import { environmentKind, playedDevicesUrl } from '~/platform/build-settings';
import type { AppUpdates } from './types';

export type { AppUpdates, RunningUpdate } from './types';

/** The public key for updates from the local back ends. */
const PUBLIC_KEY =
  'MIIBIjANBgkqhkiG9w0BAQEFAAOCAQ8AMIIBCgKCAQEAuBCucOSrwmreWFXKZtMwPRyVv7A5BeiNY4tmdOzW8+mhz/yLeuAvw/SrnN2BVlDFOOdceOaGlMUv1QvFWIvLMgz/APjGDiejtOcWuCIpTpaDqowXbVDOb+bxvtVxaTldDTD6qPM8jqVYDdHZFJYhP3VduMYgVtAUkQhVfd9uiJiXk4+54XxtyHDTNtisftqWz7dDJKi9cLC3SOmq8LSXNVXDI6W7tt76Ve1LxFrk2fOlb8ZL00K2KR4vcLuE/GQqOLtIaYE3XTgaJEmbNYZl3+p4v4sDQux5Fz8Kt+w48tQO5ujR7eTbl1JxS/XOG6Y8RhZO1XryKXbtlPfBc28kIQIDAQAB';

type Asset = { url: string; hash: string };
type Offer = { isRollBack: boolean; assets: Asset[] };

/** Checks the same signature and hashes as a phone, but discards the downloaded scripts and never runs them. */
export const appUpdates: AppUpdates = {
  isAvailable: environmentKind === 'local',
  getRunningUpdate: () => ({ id: 'embedded', isEmbedded: true, runtimeVersion: appInfo.version }),
  async check() {
    const offer = await readOffer();
    // Without an offer both flags are false, because `undefined` equals neither value. A rollback
    // sets only the second.
    return { isAvailable: offer?.isRollBack === false, isRollBackToEmbedded: offer?.isRollBack === true };
  },
  async fetch() {
    const offer = await readOffer();
    // One failing asset rejects the whole fetch. A rollback lists no assets, so nothing is
    // downloaded for it.
    await Promise.all((offer?.assets ?? []).map(checkAsset));
    return { isNew: offer?.isRollBack === false, isRollBackToEmbedded: offer?.isRollBack === true };
  },
  restart: async () => location.reload(),
};

async function readOffer(): Promise<Offer | undefined> {
  const response = await request(`${playedDevicesUrl}/updates/manifest`, {
    accept: 'multipart/mixed',
    'expo-protocol-version': '1',
    'expo-platform': 'android',
    'expo-runtime-version': appInfo.version,
    'expo-expect-signature': 'sig, keyid="main", alg="rsa-v1_5-sha256"',
  });
  if (response.status === 204) return undefined;
  const boundary = response.headers.get('content-type')?.match(/^multipart\/mixed; *boundary="?([^";]+)/)?.[1];
  // Element 0 is the text before the first boundary, so element 1 is the first part: the manifest
  // with its own headers.
  const part = boundary && (await response.text()).split(`--${boundary}`)[1];
  if (!part) throw new Error('The answer about updates cannot be read');

  const bodyStart = part.indexOf('\r\n\r\n') + 4;
  const headers = part.slice(0, bodyStart);
  // The last line break belongs to the boundary that follows. Left in the body, it would change
  // the signed text and the signature would not match.
  const body = part.slice(bodyStart, part.lastIndexOf('\r\n'));
  await checkSignature(body, headers.match(/^expo-signature: .*sig="([^"]+)"/m)?.[1]);
  const { type, launchAsset, assets = [] } = JSON.parse(body);
  if (type === 'noUpdateAvailable') return undefined;
  return type === 'rollBackToEmbedded'
    ? { isRollBack: true, assets: [] }
    : { isRollBack: false, assets: [launchAsset, ...assets] };
}

async function checkSignature(text: string, signature: string | undefined): Promise<void> {
  const algorithm = { name: 'RSASSA-PKCS1-v1_5', hash: 'SHA-256' };
  const key = await crypto.subtle.importKey('spki', readBase64(PUBLIC_KEY), algorithm, false, ['verify']);
  const isSigned =
    signature !== undefined &&
    (await crypto.subtle.verify(algorithm, key, readBase64(signature), new TextEncoder().encode(text)));
  if (!isSigned) throw new Error('This update is not signed by the makers of the app');
}

async function checkAsset({ url, hash }: Asset): Promise<void> {
  const content = await (await request(url)).arrayBuffer();
  const digest = new Uint8Array(await crypto.subtle.digest('SHA-256', content));
  // The hash may use the URL-safe alphabet, whose `-` and `_` make `atob` throw.
  const expected = readBase64(hash.replaceAll('-', '+').replaceAll('_', '/'));
  // `some` visits only the digest's 32 bytes, so the length test is what refuses a longer hash
  // that starts with the same bytes.
  if (expected.length !== digest.length || digest.some((byte, index) => byte !== expected[index]))
    throw new Error('A part of the update is not the one that was signed for');
}

async function request(url: string, headers?: Record<string, string>): Promise<Response> {
  const response = await fetch(url, { headers, cache: 'no-store', signal: AbortSignal.timeout(10_000) });
  // A 204 counts as ok and passes, which `readOffer` relies on to see that there is no update.
  if (!response.ok) throw new Error(`The updates answered ${response.status}`);
  return response;
}

const readBase64 = (text: string) => Uint8Array.from(atob(text), (sign) => sign.charCodeAt(0));
