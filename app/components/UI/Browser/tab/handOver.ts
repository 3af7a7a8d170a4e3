import { strings } from '~/locales/i18n';
import { share, toFileName } from '~/platform/share';
import { showAlert } from '~/util/alert';
import { AppLogger } from '~/util/logger';

export const WEB_SHARE_MAX_MESSAGE_LENGTH = 100_000;
/** Some 10 MB of file. */
export const WEB_DOWNLOAD_MAX_MESSAGE_LENGTH = 14_000_000;

/** Opens the phone's choice of where to send what a page shares. Nothing when it could not be opened. */
export async function handleWebShare(
  payload: Record<string, unknown>,
): Promise<{ status: 'success' | 'error'; message?: string } | undefined> {
  const parts = [payload.title, payload.text, payload.url].filter((part) => typeof part === 'string' && part !== '');
  if (parts.length === 0) return { status: 'error', message: 'There is nothing to share' };
  try {
    await share.text(parts.join('\n'));
    return { status: 'success' };
  } catch (error) {
    AppLogger.error(error, 'A page could not share');
    return undefined;
  }
}

/** Asks whether a page's file may leave it, and hands it to the phone. */
export function handleWebDownload({ name, mimeType, content }: Record<string, unknown>, site: string): void {
  if (typeof content !== 'string') return;
  const fileName = toFileName(typeof name === 'string' ? name : 'download');
  showAlert({
    title: strings('browser.download_title', { name: fileName }),
    message: strings('browser.download_from', { site }),
    buttons: [
      { text: strings('controls.cancel'), style: 'cancel' },
      { text: strings('browser.download'), onPress: () => save() },
    ],
  });
  function save(): void {
    const type = typeof mimeType === 'string' && /^[\w.+-]+\/[\w.+-]+$/.test(mimeType) ? mimeType : '';
    Promise.resolve()
      .then(() => Uint8Array.from(atob(content as string), (sign) => sign.charCodeAt(0)))
      .then((bytes) => share.file({ name: fileName, mimeType: type || 'application/octet-stream', content: bytes }))
      .catch(() => showAlert({ title: strings('browser.download_failed') }));
  }
}
