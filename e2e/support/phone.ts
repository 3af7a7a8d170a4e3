import type { Page } from 'playwright-core';
import type { PhoneSettings, SimulatedPhone } from '~/platform/simulated-phone/types';

/** Changes the simulated phone while the app runs, such as its owner's answers or its connection. */
export function setPhone(page: Page, settings: Partial<PhoneSettings>): Promise<void> {
  return page.evaluate(
    (changes) => (globalThis as unknown as { __phone: SimulatedPhone }).__phone.set(changes),
    settings,
  );
}

/** Opens a link as another app on the phone would. */
export function openLink(page: Page, url: string): Promise<void> {
  return page.evaluate((link) => (globalThis as unknown as { __phone: SimulatedPhone }).__phone.openLink(link), url);
}

/** Writes files to the phone's disk while the app is not running. Another folder is a storage of older versions. */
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

/** Reads a file on the phone's disk. */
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
