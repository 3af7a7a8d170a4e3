import { type Backend, notFound, type Surroundings } from '../backend';
import { endpoints } from '../route';

const KEY = 'content-key-for-local-runs';
const DAY_MS = 86_400_000;

/** What is new in the app, written by its makers: GET /spaces/<space>/announcements, with the key of the build. */
export function createContent(world: Surroundings) {
  const announcements = () => [
    {
      id: 'announcement-notifications',
      createdAt: new Date(world.now() - DAY_MS).toISOString(),
      data: {
        title: 'Hear when money arrives',
        shortDescription: 'Notifications tell you of payments, also while the wallet is closed.',
        longDescription:
          '<p>Choose in the settings which of your accounts notify you, and of what.</p><p>You can switch them off at any time.</p>',
        mobileLink: { text: 'Open the wallet', url: 'https://link.vornel.example/home' },
      },
    },
    {
      id: 'announcement-safety',
      createdAt: new Date(world.now() - 3 * DAY_MS).toISOString(),
      data: {
        title: 'Nobody needs your recovery phrase',
        shortDescription: 'Whoever asks for it wants your money.',
        longDescription:
          '<p>Vornel never asks for your phrase, neither by mail nor by phone. <a href="https://support.vornel.example/safety">How to stay safe</a></p>',
        externalLink: { text: 'Read more', url: 'https://support.vornel.example/safety' },
      },
    },
  ];
  const answer = (read: () => unknown) =>
    endpoints({
      'GET /spaces/:space/announcements': ({ headers, values: [space] }) => {
        if (space !== 'vornel') return notFound;
        return headers.authorization === `Bearer ${KEY}`
          ? { body: read() }
          : { status: 401, body: { error: 'No key' } };
      },
    });
  return {
    scenarios: { normal: answer(announcements), empty: answer(() => []), wrong: answer(() => ({ items: 2 })) },
  } satisfies Backend;
}
