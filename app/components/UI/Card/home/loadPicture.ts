import { fetchAndRead } from '@nembra/controller-host';
import { base64 } from '@scure/base';
import { SECOND } from '~/constants/time';

/**
 * Loads a picture as a data URL. The phone would store a picture that it loads itself on disk, and this one shows a
 * secret.
 */
export function loadPicture(url: string): Promise<string> {
  return fetchAndRead(url, { timeoutMs: 15 * SECOND }, async (response) => {
    if (!response.ok) throw new Error('The picture of the card did not come');
    const [type] = (response.headers.get('content-type') ?? 'image/png').split(';');
    return `data:${type};base64,${base64.encode(new Uint8Array(await response.arrayBuffer()))}`;
  });
}
