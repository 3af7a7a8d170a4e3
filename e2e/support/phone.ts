import type { Page } from 'playwright-core';
import type { PhoneSettings, SimulatedPhone } from '~/platform/simulated-phone/types';

/** Changes the phone under the running app: what its owner answers, whether it is online, whether the app is in front. */
export function setPhone(page: Page, settings: Partial<PhoneSettings>): Promise<void> {
  return page.evaluate(
    (changes) => (globalThis as unknown as { __phone: SimulatedPhone }).__phone.set(changes),
    settings,
  );
}

/** Another app on the phone opens a link of this one. */
export function openLink(page: Page, url: string): Promise<void> {
  return page.evaluate((link) => (globalThis as unknown as { __phone: SimulatedPhone }).__phone.openLink(link), url);
}

/** Puts files on the phone's disk while the app is not running; under another folder, into a storage of older versions. */
export async function writePhoneFiles(
  page: Page,
  appUrl: string,
  files: Record<string, string>,
  folder = 'files',
): Promise<void> {
  const emptyPage = `${appUrl}/switched-off`;
  await page.route(emptyPage, (route) => route.fulfill({ contentType: 'text/html', body: '' }), { times: 1 });
  await page.goto(emptyPage);
  await page.evaluate(
    ({ entries, place }) =>
      new Promise((resolve, reject) => {
        const opening = indexedDB.open('phone-disk', 1);
        opening.onupgradeneeded = () => opening.result.createObjectStore('texts');
        opening.onerror = () => reject(opening.error);
        opening.onsuccess = () => {
          const transaction = opening.result.transaction('texts', 'readwrite');
          for (const [name, text] of entries) transaction.objectStore('texts').put(text, [place, name]);
          transaction.oncomplete = () => resolve(undefined);
          transaction.onabort = () => reject(transaction.error);
        };
      }),
    { entries: Object.entries(files), place: folder },
  );
}

/** What a file on the phone's disk holds now. */
export function readPhoneFile(page: Page, name: string): Promise<string | undefined> {
  return page.evaluate(
    (fileName) =>
      new Promise<string | undefined>((resolve, reject) => {
        const opening = indexedDB.open('phone-disk', 1);
        opening.onerror = () => reject(opening.error);
        opening.onsuccess = () => {
          const reading = opening.result.transaction('texts').objectStore('texts').get(['files', fileName]);
          reading.onsuccess = () => resolve(reading.result);
          reading.onerror = () => reject(reading.error);
        };
      }),
    name,
  );
}
