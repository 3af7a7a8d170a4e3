import { isYoungerThan } from '@nembra/controller-host';
import { strings } from '~/locales/i18n';
import { share, toFileName } from '~/platform/share';
import { alerts, showAlert } from '~/util/alert';
import { AppLogger } from '~/util/logger';

export const WEB_SHARE_MAX_MESSAGE_LENGTH = 100_000;
/** Enough for a file of about 10 MB. */
export const WEB_DOWNLOAD_MAX_MESSAGE_LENGTH = 14_000_000;

/** The phone would open one share sheet over the other, as often as a page asks. */
const SHARE_PAUSE_MS = 3_000;
let sharedAt = Number.NEGATIVE_INFINITY;

/** Opens the phone's share sheet for a page. Resolves to undefined if it could not be opened. */
export async function handleWebShare(
  payload: Record<string, unknown>,
): Promise<{ status: 'success' | 'error'; message?: string } | undefined> {
  const parts = [payload.title, payload.text, payload.url].filter((part) => typeof part === 'string' && part !== '');
  if (parts.length === 0) return { status: 'error', message: 'There is nothing to share' };
  if (isYoungerThan(SHARE_PAUSE_MS, sharedAt)) return { status: 'error', message: 'Another share is open' };
  sharedAt = Date.now();
  try {
    await share.text(parts.join('\n'));
    return { status: 'success' };
  } catch (error) {
    AppLogger.error(error, 'A page could not share');
    return undefined;
  }
}

/** After a rejected download, gives the user time to leave the page. */
const PAUSE_MS = 10_000;
let refusedAt = Number.NEGATIVE_INFINITY;

/**
 * Asks whether to save a page's file, and passes it to the phone. Only one dialog at a time, because it covers
 * everything else.
 */
export function handleWebDownload({ name, mimeType, content }: Record<string, unknown>, site: string): void {
  if (typeof content !== 'string' || alerts.getShown() || isYoungerThan(PAUSE_MS, refusedAt)) return;
  const fileName = toFileName(typeof name === 'string' ? name : 'download');
  showAlert({
    title: strings('browser.download_title', { name: fileName }),
    message: strings('browser.download_from', { site }),
    buttons: [
      { text: strings('controls.cancel'), style: 'cancel', onPress: pause },
      { text: strings('browser.download'), onPress: () => save() },
    ],
  });
  function pause(): void {
    refusedAt = Date.now();
  }
  function save(): void {
    const type = typeof mimeType === 'string' && /^[\w.+-]+\/[\w.+-]+$/.test(mimeType) ? mimeType : '';
    Promise.resolve()
      .then(() => Uint8Array.from(atob(content as string), (sign) => sign.charCodeAt(0)))
      .then((bytes) => share.file({ name: fileName, mimeType: type || 'application/octet-stream', content: bytes }))
      .catch(() => showAlert({ title: strings('browser.download_failed') }));
  }
}
