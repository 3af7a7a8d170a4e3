/*
 * Serves slides and announcements for one space. All scenarios pass through the same route
 * builder, which checks the space and then the key before it calls the readers a scenario
 * supplied. The scenarios therefore differ in their content, not in who may read it. Announcements
 * are dated by the world's clock.
 */
import { type Backend, notFound, type Surroundings } from '../backend';
import { endpoints } from '../route';

const KEY = 'content-key-for-local-runs';
/**
 * 24 × 60 × 60 × 1000 milliseconds.
 */
const DAY_MS = 86_400_000;
/** The code in a link that shows unpublished slides on the home. */
const PREVIEW = 'preview-of-the-local-world';

const slides = [
  {
    id: 'slide-notifications',
    title: 'Hear when money arrives',
    description: 'Choose which of your accounts notify you.',
    linkUrl: 'vornel://home',
    variableName: 'notifications',
    cardPlacement: 2,
  },
  {
    id: 'slide-rewards',
    title: 'Collect points as you trade',
    description: 'The season has begun.',
    linkUrl: 'https://link.vornel.example/rewards',
    variableName: 'rewards',
    priority: true,
  },
];
/**
 * Kept out of `slides` so that the plain list can be served as it is; the normal scenario appends
 * this one on a matching preview code.
 */
const previewed = {
  id: 'slide-preview',
  title: 'Not published yet',
  description: 'Only whoever has the link sees this.',
  linkUrl: 'vornel://home',
  priority: true,
  cardPlacement: 1,
};

/** The content service: the home's slides and the app's news. Requests need the build's key. */
export function createContent(world: Surroundings) {
  // A function rather than a list, so the dates follow the world's clock at each request: one day
  // old for the first item, three days for the second.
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
  // `readSlides` receives the preview code from the query, or undefined without one; scenarios
  // that ignore it simply take no parameter.
  const answer = (read: () => unknown, readSlides: (preview?: string) => unknown) =>
    endpoints({
      'GET /spaces/:space/slides': ({ headers, query, values: [space] }) => {
        // The space is checked before the key, so an unknown space gives the same answer with or
        // without a key.
        if (space !== 'vornel') return notFound;
        // The whole header has to match, including the word Bearer and its single space; a missing
        // header gives 401 as well.
        return headers.authorization === `Bearer ${KEY}`
          ? { body: readSlides(query.preview) }
          : { status: 401, body: { error: 'No key' } };
      },
      'GET /spaces/:space/announcements': ({ headers, values: [space] }) => {
        if (space !== 'vornel') return notFound;
        return headers.authorization === `Bearer ${KEY}`
          ? { body: read() }
          : { status: 401, body: { error: 'No key' } };
      },
    });
  // The preview slide goes into a fresh array, so one previewed request does not change what later
  // requests see. The wrong scenario puts numbers where lists belong.
  return {
    scenarios: {
      normal: answer(announcements, (preview) => ({ slides: preview === PREVIEW ? [...slides, previewed] : slides })),
      empty: answer(
        () => [],
        () => ({ slides: [] }),
      ),
      wrong: answer(
        () => ({ items: 2 }),
        () => ({ slides: 3 }),
      ),
      /** Slides whose links try to connect the wallet, to pay, or to leave the app. */
      hostile: answer(announcements, () => ({
        slides: [
          ' NEMBRA://connect/mwp?p=1',
          'vornel://wc?uri=wc:1@2',
          'https://evil.example/home',
          'javascript:alert(1)',
          'vornel://home',
        ].map((linkUrl, index) => ({ id: `hostile-${index}`, title: `Hostile ${index}`, description: '', linkUrl })),
      })),
    },
  } satisfies Backend;
}
