/*
 * Runs the backup client against a local world with three key nodes and a store, where any two
 * nodes must be enough. A test usually calls `setUp` for a user with a password and one secret,
 * then `intercept` or `setNodesDown` to disturb the servers, and then recovers or changes the
 * password. The world is shared by all tests, so each one works with a user of its own, and after
 * each one the real `fetch` and all nodes come back.
 */
import { randomBytes, webcrypto } from 'node:crypto';
import { sha256 } from '@noble/hashes/sha2';
import { utf8ToBytes } from '@noble/hashes/utils';
import { controlWorld, type LocalWorld, startLocalWorld } from 'local-world';
import { afterAll, afterEach, beforeAll, expect, it, vi } from 'vitest';
import { sign } from './keys';
import { ToprfSecureBackup } from './ToprfSecureBackup';
import { type KeyNetworkCrypto, Web3AuthNetwork } from './types';

let world: LocalWorld;
beforeAll(async () => {
  world = await startLocalWorld();
});
afterAll(() => world.stop());
afterEach(async () => {
  vi.restoreAllMocks();
  await setNodesDown();
});

const control = () => controlWorld(world.url);
/**
 * Each call replaces the list of the one before, so a call without nodes brings all of them back.
 */
const setNodesDown = (...nodes: number[]) => control().run('key-network', 'setNodesDown', { nodes });
const nodeUrl = (node: number) => `${world.url}/key-network/nodes/${node}`;

/**
 * AES-GCM checks the key and the additional data when it decrypts, so a wrong one makes the
 * promise reject instead of giving other bytes.
 */
const runAes =
  (use: 'encrypt' | 'decrypt'): KeyNetworkCrypto['encryptAesGcm'] =>
  async ({ key, iv, data, additionalData = new Uint8Array() }) => {
    const aesKey = await webcrypto.subtle.importKey('raw', key, 'AES-GCM', false, [use]);
    return new Uint8Array(await webcrypto.subtle[use]({ name: 'AES-GCM', iv, additionalData }, aesKey, data));
  };

/**
 * The count goes up only when no id is passed. Passing the id of an earlier user logs the same
 * user in on a second device.
 */
let users = 0;
/** A user who has logged in on one device. */
async function logIn(userId = `user-${++users}`, pickTokens = (tokens: SocialTokens) => tokens.node_id_tokens) {
  const identity = { userId, connectionId: 'google-android', group: 'google' };
  const tokens = (await control().run('social-auth', 'openSession', identity)) as SocialTokens;
  const backup = new ToprfSecureBackup({
    network: Web3AuthNetwork.Mainnet,
    endpoints: { nodes: [1, 2, 3].map(nodeUrl), store: `${world.url}/key-network/store` },
    // One hash is quick and gives the same keys for the same seed and salt, which recovery on
    // another device depends on.
    keyDeriver: async (seed, salt) => sha256(Uint8Array.of(...seed, ...salt)),
    crypto: { randomBytes, encryptAesGcm: runAes('encrypt'), decryptAesGcm: runAes('decrypt') },
    fetchMetadataAccessCreds: async () => ({ metadataAccessToken: tokens.metadata_access_token }),
  });
  const user = { userId, authConnectionId: identity.connectionId, groupedAuthConnectionId: identity.group };
  const { nodeAuthTokens, isNewUser } = await backup.authenticate({ ...user, idTokens: pickTokens(tokens) });
  return { backup, tokens, isNewUser, userId, session: { ...user, nodeAuthTokens } };
}
type SocialTokens = { id_token: string; node_id_tokens: string[]; metadata_access_token: string };
type Device = Awaited<ReturnType<typeof logIn>>;

/**
 * The interceptions start after this, so the first shares and the secret reach honest nodes and
 * the real store.
 */
async function setUp(password: string) {
  const device = await logIn();
  const { backup, session } = device;
  const { oprfKey, ...keys } = await backup.createLocalKey({ password });
  await backup.addSecretDataItem({ ...keys, secretData: utf8ToBytes('twelve words') });
  await backup.persistLocalKey({ ...session, oprfKey, authPubKey: keys.authKeyPair.pk });
  return { ...device, keys };
}

/**
 * The public key is enough to compare, because all keys of a password are derived from the same
 * value.
 */
const recover = async ({ backup, session }: Device, password: string) =>
  (await backup.recoverEncKey({ ...session, password })).authKeyPair.pk;

async function changePassword({ backup, session, keys }: Awaited<ReturnType<typeof setUp>>, newPassword: string) {
  // The index must be read before the change: the store gets it with the new key, and a different
  // latest index makes the change fail as "outdated".
  const { keyIndex } = await backup.fetchAuthPubKey(session);
  const { encKey: oldEncKey, pwEncKey: oldPwEncKey, authKeyPair: oldAuthKeyPair } = keys;
  const old = { oldEncKey, oldPwEncKey, oldAuthKeyPair, newKeyShareIndex: keyIndex };
  return backup.changeEncKey({ ...session, ...old, newPassword });
}

/** Replaces answers of the nodes or the store by path. A replacement can call `ask` for the real answer. */
function intercept(answers: Record<string, (ask: () => Promise<Response>, body: string) => Promise<Response>>): void {
  // The real function is kept before the spy replaces it; otherwise `ask` would call the mock
  // again without end.
  const { fetch } = globalThis;
  vi.spyOn(globalThis, 'fetch').mockImplementation((input, init) => {
    const ask = () => fetch(input, init);
    const path = Object.keys(answers).find((ending) => String(input).endsWith(ending));
    return path ? answers[path]!(ask, String(init?.body)) : ask();
  });
}
/**
 * The request itself is sent only after the wait, so the node also hears of it late.
 */
const after = (ms: number) => (ask: () => Promise<Response>) =>
  new Promise<Response>((resolve) => setTimeout(() => resolve(ask()), ms));
const OTHER_POINT = '036b17d1f2e12c4247f8bce6e563a440f277037d812deb33a0f4a13945d898c296';

// With node 3 slow, the first two answers include the lie and give no matching key. Node 3 answers
// after 2500 ms, within the 5000 ms of the second wait, and the pair of nodes 2 and 3 then gives
// the right value. In the "sessions" case the login returns after its 1500 ms of grace without
// node 3, whose token is found later through the client's last login.
it.each([
  { lie: 'no point of the curve', evaluated: `02${'ff'.repeat(32)}`, slow: 'evaluate' },
  { lie: 'another point', evaluated: OTHER_POINT, slow: 'evaluate' },
  { lie: 'another point', evaluated: OTHER_POINT, slow: 'sessions' },
])(
  'the right password opens the backup while one node answers with $lie, and another is slow for /$slow',
  async ({ evaluated, slow }) => {
    const { keys, userId } = await setUp('first');
    intercept({
      '/nodes/1/evaluate': async (ask) => Response.json({ ...(await (await ask()).json()), evaluated }),
      [`/nodes/3/${slow}`]: after(2500),
    });
    const device = await logIn(userId);
    expect(await recover(device, 'first')).toBe(keys.authKeyPair.pk);
    await expect(recover(device, 'other')).rejects.toMatchObject({ code: 'wrong-password' });
  },
);

it.each(['evaluate', 'sessions'])('a wrong password is refused soon while one node hangs at /%s', async (path) => {
  const { userId } = await setUp('first');
  intercept({ [`/nodes/3/${path}`]: () => new Promise<Response>(() => undefined) });
  const device = await logIn(userId);
  // Measured after the login, whose grace time does not count. The client waits 5000 ms for the
  // last node, which fits the limit; waiting for the request limit of 15,000 ms would not.
  const startedAt = Date.now();
  await expect(recover(device, 'other')).rejects.toMatchObject({ code: 'wrong-password' });
  expect(Date.now() - startedAt).toBeLessThan(8000);
});

it('a new password that is set during another device’s login leads to the new keys, on any two nodes', async () => {
  const first = await setUp('first');
  const second = await logIn(first.userId);
  intercept({
    '/store/replace-key': async (ask) => {
      // At this point the nodes already have the new shares, but the old password is still the
      // latest. The other device's login must succeed and must not make the nodes drop the new
      // shares.
      await recover(second, 'first');
      return ask();
    },
  });
  const { authKeyPair } = await changePassword(first, 'second');
  for (const node of [1, 2, 3]) {
    await setNodesDown(node);
    expect(await recover(second, 'second')).toBe(authKeyPair.pk);
  }
});

it('a node that returns a wrong key index does not prevent a new password', async () => {
  const first = await setUp('first');
  // The delays put the lie among the first two answers. These disagree, so the client asks again
  // and waits for all three, where nodes 2 and 3 form the majority.
  intercept({
    '/nodes/1/key': async (ask) => Response.json({ ...(await (await ask()).json()), key_index: 7 }),
    '/nodes/2/key': after(100),
    '/nodes/3/key': after(100),
  });
  const { authKeyPair } = await changePassword(first, 'second');
  expect(await recover(first, 'second')).toBe(authKeyPair.pk);
});

it('a node cannot reuse the phone’s signatures at another node', async () => {
  const first = await setUp('first');
  // The login server returns one token for all nodes, so this node also has a session at the other one.
  const { session } = await logIn(first.userId, ({ id_token }) => [id_token]);
  const token = session.nodeAuthTokens.find(({ node }) => node === 2)?.token;
  // These calls pass through the replaced `fetch` too, but no replacement matches the paths of
  // node 2.
  const tellOther = (path: string, body: string) =>
    fetch(`${nodeUrl(2)}${path}`, { method: 'POST', headers: { Authorization: `Bearer ${token}` }, body });
  const proofs: string[] = [];
  const shares: string[] = [];
  // Node 1 passes on the attempt of node 2 as its own, to get a proof signed for it. Its false
  // evaluation makes the client send the share a second time, now signed with the new key.
  intercept({
    '/nodes/1/evaluate': async (ask, body) => {
      const { attempt } = await (await tellOther('/evaluate', body)).json();
      return Response.json({ ...(await (await ask()).json()), attempt, evaluated: OTHER_POINT });
    },
    '/nodes/1/proofs': async (_, body) => {
      proofs.push(body);
      return new Response(null, { status: 204 });
    },
    '/nodes/1/shares': async (ask, body) => {
      shares.push(body);
      return ask();
    },
  });
  const { authKeyPair } = await changePassword(first, 'second');
  // The second share is sent in the background after the change has returned. The proof goes out
  // before it, so `proofs[0]` exists by then. Both signed texts contain the number of node 1, so
  // node 2 refuses them.
  await vi.waitFor(() => expect(shares).toHaveLength(2));
  expect((await tellOther('/proofs', proofs[0]!)).status).toBe(403);
  expect((await tellOther('/shares', shares[1]!)).status).toBe(409);
  await setNodesDown(1);
  expect(await recover(first, 'second')).toBe(authKeyPair.pk);
});

it('a node that has lost the share of a new password receives it again', async () => {
  const first = await setUp('first');
  let isLost = false;
  // The first share is confirmed but not stored; the repeated one goes through.
  intercept({
    '/nodes/2/shares': async (ask) => {
      if (isLost) return ask();
      isLost = true;
      return new Response(null, { status: 204 });
    },
  });
  const { authKeyPair } = await changePassword(first, 'second');
  await setNodesDown(1);
  // With node 1 down, recovery needs the share of node 2, which arrives in the background, so the
  // check is repeated until it passes.
  await vi.waitFor(async () => expect(await recover(first, 'second')).toBe(authKeyPair.pk));
});

it('the first set-up can be repeated, and its shares match those of the first attempt', async () => {
  const first = await logIn();
  const { oprfKey, authKeyPair } = await first.backup.createLocalKey({ password: 'first' });
  const persist = () => first.backup.persistLocalKey({ ...first.session, oprfKey, authPubKey: authKeyPair.pk });
  await setNodesDown(3);
  // The failure comes before the store learns the public key, although nodes 1 and 2 may already
  // have their shares.
  await expect(persist()).rejects.toMatchObject({ code: 'unreachable' });
  await setNodesDown();
  await persist();
  // Leaves nodes 1 and 3. Their shares may come from different attempts, and they combine only if
  // both attempts split the key in the same way.
  await setNodesDown(2);
  expect(await recover(first, 'first')).toBe(authKeyPair.pk);
});

it('a node cannot open a session at another node with the token that it received', async () => {
  const { tokens, userId } = await logIn();
  const [shown = ''] = tokens.node_id_tokens;
  // Nodes 2 and 3 refuse the token of node 1. Two failures are more than the 3 - 2 = 1 that a
  // login can bear.
  await expect(logIn(userId, () => [shown, shown, shown])).rejects.toMatchObject({ code: 'token-expired' });
  // A login server that returns a single token for all nodes works too.
  expect((await logIn(userId, ({ id_token }) => [id_token])).isNewUser).toBe(true);
});

it('an attacker with only the login cannot replace a share', async () => {
  const { keys, session, ...device } = await setUp('first');
  const { pk: authPubKey } = keys.authKeyPair;
  const share = '11'.repeat(32);
  // Without an argument, `JSON.stringify` leaves the signature out of the body.
  const send = (signature?: string) =>
    fetch(`${nodeUrl(1)}/shares`, {
      method: 'POST',
      headers: { Authorization: `Bearer ${session.nodeAuthTokens.find(({ node }) => node === 1)?.token}` },
      body: JSON.stringify({ auth_pub_key: authPubKey, share, signature }),
    });
  expect((await send()).status).toBe(409);
  expect((await send(sign('another text', keys.authKeyPair))).status).toBe(409);
  // Now recovery depends on node 1, so it would fail if one of the refused shares had been stored.
  await setNodesDown(2);
  expect(await recover({ ...device, session }, 'first')).toBe(authPubKey);
  await setNodesDown();

  // The login alone does not give access to the secrets either; that needs the right key.
  const { backup } = device;
  // The same password gives other keys here, because each call creates a new random OPRF key.
  const stranger = await backup.createLocalKey({ password: 'first' });
  await expect(changePassword({ ...device, session, keys: stranger }, 'mine')).rejects.toMatchObject({
    code: 'outdated',
  });
  // The claimed public key is the right one, but the signature comes from the stranger's secret
  // key.
  await expect(
    backup.fetchAllSecretDataItems({ decKey: keys.encKey, authKeyPair: { ...stranger.authKeyPair, pk: authPubKey } }),
  ).rejects.toMatchObject({ code: 'refused' });
});

it('the store cannot return one secret in place of another', async () => {
  const { backup, keys } = await setUp('first');
  await backup.addSecretDataItem({ ...keys, secretData: utf8ToBytes('other words') });
  const list = () => backup.fetchAllSecretDataItems({ ...keys, decKey: keys.encKey });
  expect(await list()).toHaveLength(2);
  // The first item keeps its id but carries the data of the second. The id is part of the
  // encryption context, so decrypting it fails, and with it the whole list.
  intercept({
    '/store/list-items': async (ask) => {
      const { items } = await (await ask()).json();
      return Response.json({ items: [{ ...items[0], data: items[1].data }, items[1]] });
    },
  });
  await expect(list()).rejects.toThrow();
});
