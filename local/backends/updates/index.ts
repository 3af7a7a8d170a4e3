import { createHash, generateKeyPairSync, randomUUID, sign } from 'node:crypto';
import { readFileSync } from 'node:fs';
import type { Surroundings } from '../../createSurroundings';
import { type Answer, type Backend, type BackendRequest, notFound } from '../backend';
import { endpoints } from '../route';

/** Its certificate is known to everybody who has this folder: the wallet takes it in a browser only. */
const SIGNING_KEY = readFileSync(new URL('./signing-key.pem', import.meta.url));
const SCRIPT = 'globalThis.hasRunFetchedUpdate = true;';

type Part = { name: 'manifest' | 'directive'; content: unknown };

/**
 * Hands out new scripts of the app by the Expo Updates protocol, each answer signed. At first there are none; in `new`
 * there is one, in `roll-back` the app shall return to the script that it was installed with. In `forged` somebody else
 * has signed, in `unsigned` nobody, and in `tampered` the script is not the one that was signed for.
 */
export function createUpdates(world: Surroundings) {
  const id = randomUUID();

  const describeUpdate = ({ headers }: BackendRequest): Part => ({
    name: 'manifest',
    content: {
      id,
      createdAt: new Date(world.now()).toISOString(),
      runtimeVersion: headers['expo-runtime-version'],
      launchAsset: {
        key: 'script',
        contentType: 'application/javascript',
        url: `${world.worldUrl}/updates/script`,
        hash: createHash('sha256').update(SCRIPT).digest('base64url'),
      },
      assets: [],
      metadata: {},
      extra: {},
    },
  });
  const direct = (type: string, parameters?: Record<string, string>) => (): Part => ({
    name: 'directive',
    content: { type, parameters },
  });

  const serve = (
    describe: (request: BackendRequest) => Part,
    { key = () => SIGNING_KEY, script = SCRIPT }: Signing = {},
  ) =>
    endpoints({
      'GET /manifest': (request) => answerWith(describe(request), key()),
      'GET /script': () => ({ headers: { 'content-type': 'application/javascript' }, body: script }),
    });

  return {
    scenarios: {
      normal: serve(direct('noUpdateAvailable')),
      new: serve(describeUpdate),
      'roll-back': serve(direct('rollBackToEmbedded', { commitTime: new Date(world.now()).toISOString() })),
      forged: serve(describeUpdate, { key: createForeignKey }),
      unsigned: serve(describeUpdate, { key: () => undefined }),
      tampered: serve(describeUpdate, { script: `${SCRIPT}\n` }),
      empty: () => ({ status: 204 }),
      wrong: () => notFound,
    },
  } satisfies Backend;
}

type Key = Parameters<typeof sign>[2] | undefined;
type Signing = { key?: () => Key; script?: string };

const createForeignKey = (): Key => generateKeyPairSync('rsa', { modulusLength: 2048 }).privateKey;

function answerWith({ name, content }: Part, key: Key): Answer {
  const boundary = randomUUID();
  const text = JSON.stringify(content);
  const headers = [
    `content-disposition: form-data; name="${name}"`,
    'content-type: application/json; charset=utf-8',
    ...(key
      ? [`expo-signature: sig="${sign('sha256', Buffer.from(text), key).toString('base64')}", keyid="main"`]
      : []),
  ];
  return {
    headers: {
      'content-type': `multipart/mixed; boundary=${boundary}`,
      'expo-protocol-version': '1',
      'cache-control': 'private, max-age=0',
    },
    body: [`--${boundary}`, ...headers, '', text, `--${boundary}--`, ''].join('\r\n'),
  };
}
