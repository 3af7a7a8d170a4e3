import { deriveMoxelEntropy } from '@nembra/keyring-controller';
import { getChainIdsCaveat, getCronjobCaveatJobs } from '@nembra/moxel-utils';
import { bytesToHex } from '@noble/hashes/utils';
import { expect, it } from 'vitest';
import { getEncryptionEntropy, processMoxelPermissions } from './index';

const bip32 = (path: string, curve = 'secp256k1') => ({
  moxel_getBip32Entropy: [{ path: path.split('/'), curve }],
});

it.each([
  { asked: bip32("m/44'/195'") },
  { asked: bip32("m/84'/0'/0'/0/3") },
  { asked: bip32("m/44'/501'", 'ed25519') },
  { asked: { moxel_getBip44Entropy: [{ coinType: 195 }] } },
  // All accounts of the wallet are below these paths.
  { asked: bip32("m/44'/60'"), refused: true },
  { asked: bip32("m/44'/60'/0'/0/0"), refused: true },
  { asked: bip32("m/44'"), refused: true },
  { asked: bip32('m'), refused: true },
  { asked: { moxel_getBip44Entropy: [{ coinType: 501 }, { coinType: 60 }] }, refused: true },
  { asked: { moxel_getBip44Entropy: [{ coinType: '60' }] }, refused: true },
  // The keys of every Moxel's state are below this path.
  { asked: bip32("m/1297045580'/0'"), refused: true },
  // With one key below an unhardened step, the key above it can be computed.
  { asked: bip32("m/44/195'"), refused: true },
  { asked: bip32("m/44'/195"), refused: true },
  { asked: bip32("m/44'/0060'"), refused: true },
  { asked: bip32("m/44'/501'/0", 'ed25519'), refused: true },
  { asked: bip32("m/44'/195'", 'p256'), refused: true },
  { asked: { moxel_getBip32Entropy: [] }, refused: true },
  { asked: { moxel_getBip32PublicKey: {} }, refused: true },
])('$asked in a manifest: refused $refused', ({ asked, refused = false }) => {
  const process = () => processMoxelPermissions(asked);
  if (refused) expect(process).toThrow('is malformed');
  else expect(process()).toEqual({ [Object.keys(asked)[0]!]: { caveats: [expect.anything()] } });
});

it('converts the values of a manifest to caveats, and reads them back', () => {
  const jobs = [{ duration: 'PT1H', request: { method: 'look' } }];
  const scopes = ['solana:5eykt4UsFv8P8NJdTREpY1vzqKqZKvdp'];
  const permissions = processMoxelPermissions({
    'endowment:cronjob': { jobs, maxRequestTime: 5_000 },
    'endowment:assets': { scopes },
    'endowment:lifecycle-hooks': {},
    moxel_dialog: {},
  });
  expect(permissions).toMatchObject({ 'endowment:lifecycle-hooks': {}, moxel_dialog: {} });
  const held = (name: string) => ({ caveats: permissions[name]!.caveats ?? null });
  expect(getCronjobCaveatJobs(held('endowment:cronjob'))).toEqual(jobs);
  expect(getChainIdsCaveat(held('endowment:assets'))).toEqual(scopes);
  expect(getChainIdsCaveat(held('endowment:cronjob'))).toBeNull();
});

it('encrypts a Moxel’s state with a key that the Moxel cannot request', () => {
  const seed = new Uint8Array(64).fill(7);
  const moxelId = 'npm:example';
  const entropy = getEncryptionEntropy({ moxelId, seed });
  expect(entropy).toBe(getEncryptionEntropy({ moxelId, seed }));
  expect(entropy).not.toBe(getEncryptionEntropy({ moxelId: 'npm:other', seed }));
  for (const salt of ['', 'state']) {
    expect(entropy).not.toBe(bytesToHex(deriveMoxelEntropy({ seed, moxelId, salt })));
  }
});
