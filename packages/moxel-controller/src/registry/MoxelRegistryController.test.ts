/*
 * Tests the registry controller against a signed list that is served from memory. startRegistry
 * builds a controller with a fake fetch function, publish replaces the list and moves the clock,
 * and judge returns the bare status number for one Moxel. In these numbers 0 is unverified, 1
 * blocked, 2 verified and 3 unavailable.
 */
import { stopClock, TestRootMessenger } from '@nembra/test-kit';
import { secp256k1 } from '@noble/curves/secp256k1';
import { sha256 } from '@noble/hashes/sha2';
import { bytesToHex, utf8ToBytes } from '@noble/hashes/utils';
import { expect, it, vi } from 'vitest';
import { MoxelRegistryController } from './MoxelRegistryController';

const key = new Uint8Array(32).fill(1);
const checksum = 'sum';
const verified = (version: string, more = {}) => ({ [version]: { checksum, ...more } });

function startRegistry() {
  stopClock();
  // Read again at each request, so a test can change the text, the signing key or the connection
  // after the controller exists.
  const served = { text: '', signer: key, isDown: false };
  const publish = (database: object) => {
    served.text = JSON.stringify({ verifiedMoxels: {}, blockedMoxels: [], ...database });
    // Six minutes exceed the five during which the controller regards its list as recent, so the
    // next update really fetches.
    vi.setSystemTime(Date.now() + 6 * 60_000);
  };
  publish({});
  const fetchFunction = vi.fn(async (url: string, init?: RequestInit) => {
    if (served.isDown) throw new Error('no network');
    // The simulated phone returns a cached response unless this header is set.
    if (new Headers(init?.headers).get('cache-control') !== 'no-cache') return new Response('{}');
    if (url === 'registry') return new Response(served.text);
    // Signs whatever text is served at that moment; a changed signer therefore yields a
    // well-formed signature that does not fit the public key.
    const signature = secp256k1.sign(sha256(utf8ToBytes(served.text)), served.signer).toCompactHex();
    return new Response(JSON.stringify({ signature }));
  });
  const controller = new MoxelRegistryController({
    messenger: new TestRootMessenger().createChild('MoxelRegistryController') as never,
    url: { registry: 'registry', signature: 'signature' },
    publicKey: bytesToHex(secp256k1.getPublicKey(key)),
    clientConfig: { type: 'mobile', version: '2.0.0' },
    refetchOnAllowlistMiss: true,
    fetchFunction,
  });
  const judge = async (version = '1.0.0', sum = checksum, id = 'npm:lamp') =>
    (await controller.get({ [id]: { version, checksum: sum } }))[id]!.status;
  return { controller, served, publish, judge, fetchFunction };
}

it('decides by id, version, checksum and client', async () => {
  const { publish, judge, controller, fetchFunction } = startRegistry();
  expect(await judge()).toBe(0);
  publish({
    verifiedMoxels: {
      'npm:lamp': {
        versions: {
          ...verified('1.0.0'),
          ...verified('1.1.0', { clientVersions: { mobile: '^1.0.0' } }),
          ...verified('1.2.0'),
          ...verified('2.0.0'),
        },
      },
    },
    blockedMoxels: [{ id: 'npm:lamp', versionRange: '^2.0.0', reason: { explanation: 'Steals' } }, { checksum: 'bad' }],
  });
  // The controller still holds the empty list here. The miss makes it fetch the new one and judge
  // again.
  expect(await judge()).toBe(2);
  const calls = fetchFunction.mock.calls.length;
  // Three misses: 1.1.0 wants a mobile client ^1.0.0 but this one is 2.0.0, the second checksum
  // differs, and "constructor" exists only as an inherited property.
  expect(await Promise.all([judge('1.1.0'), judge('1.0.0', 'other'), judge('constructor')])).toEqual([0, 0, 0]);
  // The first is blocked by id and range, the second by its checksum alone, although its id is not
  // on the list.
  expect(await Promise.all([judge('2.3.0'), judge('1.0.0', 'bad', 'npm:other')])).toEqual([1, 1]);
  // The misses above asked for updates too, but the list is recent, so no request went out.
  expect(fetchFunction.mock.calls).toHaveLength(calls);
  // 2.0.0 is blocked and 1.1.0 does not suit the client, which leaves 1.2.0 as the highest. An
  // unknown id gets its range back.
  expect(await controller.resolveVersion('npm:lamp', '*')).toBe('1.2.0');
  expect(await controller.resolveVersion('npm:none', '*')).toBe('*');
});

it('refuses a forged list, and keeps the last valid one', async () => {
  const { served, publish, judge, controller } = startRegistry();
  publish({ blockedMoxels: [{ id: 'npm:lamp', versionRange: '*' }] });
  expect(await judge()).toBe(1);
  served.signer = new Uint8Array(32).fill(2);
  publish({ verifiedMoxels: { 'npm:other': { versions: verified('1.0.0') } } });
  // The list with this entry was rejected, so the entry is unknown and the failed update turns
  // "unverified" into "unavailable".
  expect(await judge('1.0.0', checksum, 'npm:other')).toBe(3);
  served.signer = key;
  publish({ createdAt: Date.parse('2026-02-01'), blockedMoxels: [{ id: 'npm:lamp', versionRange: '*' }] });
  await controller.requestUpdate();
  // Both lists are correctly signed but older than the stored one, a missing date counting as 0.
  // Had either been accepted, the block would be gone and the status no longer 1.
  for (const older of [{}, { createdAt: Date.parse('2026-01-01') }]) {
    publish(older);
    await controller.requestUpdate();
    expect(await judge()).toBe(1);
  }
  served.isDown = true;
  await controller.requestUpdate();
  expect(await judge()).toBe(1);
});
