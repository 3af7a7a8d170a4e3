/*
 * Answers an app's request for updates with a multipart body that holds one signed part, either a
 * manifest or a directive. Each scenario with endpoints is built by `serve` from a function that
 * describes the part, a key and a script. The manifest names the script's address and hash, and
 * the app fetches the script in a second request. The faulty scenarios replace just the key or the
 * script and leave the description as it is.
 */
import { createHash, generateKeyPairSync, randomUUID, sign } from 'node:crypto';
import { readFileSync } from 'node:fs';
import type { Surroundings } from '../../createSurroundings';
import { type Answer, type Backend, type BackendRequest, notFound } from '../backend';
import { endpoints } from '../route';

/** A public test key. Only the browser form of the wallet accepts its certificate. */
const SIGNING_KEY = readFileSync(new URL('./signing-key.pem', import.meta.url));
/**
 * Running the script sets a global, by which one can tell that the fetched update was started.
 */
const SCRIPT = 'globalThis.hasRunFetchedUpdate = true;';

type Part = { name: 'manifest' | 'directive'; content: unknown };

/**
 * Serves signed app updates by the Expo Updates protocol. Normally there are none; `new` has one, and `roll-back`
 * tells the app to return to its built-in script. `forged` has a wrong signature, `unsigned` none, and `tampered` a
 * script that differs from the signed one.
 */
export function createUpdates(world: Surroundings) {
  // Created once, so repeated manifest requests describe the same update and not a new one each
  // time.
  const id = randomUUID();

  // The runtime version is copied from the request, so the update matches the app that asks. The
  // hash is taken from SCRIPT and not from the script being served, which is why `tampered` fails
  // to match it with one extra line break.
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

  // `key` is a function so that `unsigned` can return undefined. Passing a bare undefined would
  // bring back the default key.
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

/**
 * Each call makes a new key pair, so the signature is well formed but does not match the
 * certificate for SIGNING_KEY.
 */
const createForeignKey = (): Key => generateKeyPairSync('rsa', { modulusLength: 2048 }).privateKey;

function answerWith({ name, content }: Part, key: Key): Answer {
  const boundary = randomUUID();
  // Serialized once, because the signature must cover exactly the bytes that are sent in the part.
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
