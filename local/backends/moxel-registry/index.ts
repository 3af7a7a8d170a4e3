/*
 * Serves a list of verified and blocked Moxels together with a signature over its text. Checksums
 * come from the manifests that the package backend builds, so the list agrees with its unspoiled
 * archives. List and signature are separate requests that each build the text anew, so `describe`
 * must return identical text for the same content.
 */
import { secp256k1 } from '@noble/curves/secp256k1';
import { sha256 } from '@noble/hashes/sha2';
import { utf8ToBytes } from '@noble/hashes/utils';
import type { Surroundings } from '../../createSurroundings';
import type { Backend } from '../backend';
import { createMoxelPackages } from '../moxel-packages';
import { endpoints } from '../route';

/**
 * A fixed key gives the same public key at every start. FOREIGN_KEY makes signatures that are well
 * formed but fail against that public key.
 */
const SIGNING_KEY = new Uint8Array(32).fill(0x4d);
const FOREIGN_KEY = new Uint8Array(32).fill(0x58);

type Block = { id: string; versionRange: string; reason: { explanation: string } };

/**
 * The signed list of verified and blocked Moxels. Normally only the first version of each is verified; `newer` also
 * verifies the second, `blocked` blocks the example's first, and `forged` has a wrong signature.
 */
export function createMoxelRegistry(world: Surroundings) {
  const packages = world.use(createMoxelPackages);
  // Taken once: a new time in each request would change the text between the list and its
  // signature.
  const createdAt = world.now();

  async function describe({ hasNewer = false, blockedMoxels = [] }: { hasNewer?: boolean; blockedMoxels?: Block[] }) {
    const entries = packages.published.map(async ({ folder, name, versions }) => {
      // Of versions 1.0.0 and 2.0.0, only the first stays unless `hasNewer` is set.
      const verified = versions.filter((version) => hasNewer || version === '1.0.0');
      const checksums = verified.map(async (version) => {
        const { manifest } = await packages.getMoxel(folder, version);
        return [version, { checksum: manifest.source.shasum }] as const;
      });
      const entry = {
        metadata: { name, category: 'example' },
        versions: Object.fromEntries(await Promise.all(checksums)),
      };
      return [`npm:${name}`, entry] as const;
    });
    // Returns text and not an object, because the signature covers its exact characters.
    // `Promise.all` keeps the published order, whichever build ends first.
    return JSON.stringify({ createdAt, verifiedMoxels: Object.fromEntries(await Promise.all(entries)), blockedMoxels });
  }
  const serve = (content: Parameters<typeof describe>[0] = {}, key = SIGNING_KEY) =>
    endpoints({
      'GET /registry.json': async () => ({ body: await describe(content) }),
      'GET /signature.json': async () => {
        // Signs the SHA-256 hash of the UTF-8 text; the compact form is r and s, 64 bytes in hex.
        const signature = secp256k1.sign(sha256(utf8ToBytes(await describe(content))), key);
        return { body: { signature: signature.toCompactHex() } };
      },
    });

  // Verified versions are not filtered by blocks, so in `blocked` this version is in both lists
  // and a client must let the block win.
  const block = {
    id: 'npm:@nembra/example-moxel',
    versionRange: '1.0.0',
    reason: { explanation: 'This version gives away what it knows.' },
  };
  return {
    scenarios: {
      normal: serve(),
      newer: serve({ hasNewer: true }),
      blocked: serve({ hasNewer: true, blockedMoxels: [block] }),
      forged: serve({ hasNewer: true }, FOREIGN_KEY),
      empty: serve(),
      wrong: () => ({ body: { verifiedMoxels: 7 } }),
    },
  } satisfies Backend;
}
