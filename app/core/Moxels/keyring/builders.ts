import type { Keyring, KeyringBuilder, KeyringV2Builder } from '@nembra/keyring-controller';
import { isMoxelKeyringV1Adapter, MoxelKeyring, MoxelKeyringV1Adapter } from '@nembra/moxel-keyring';
import { crypto } from '~/platform/crypto';
import { hasTestOverrides } from '~/util/environment';
import { MoxelKeyringImpl } from './MoxelKeyringImpl';
import type { MoxelKeyringBuilderMessenger } from './messenger';

/** The keyring type under which these keyrings are stored in the vault. */
const type = 'moxel';

export function moxelKeyringV2AdaptedAsV1Builder(messenger: MoxelKeyringBuilderMessenger): KeyringBuilder {
  const build = () =>
    new MoxelKeyringV1Adapter(
      new MoxelKeyring({
        messenger,
        callbacks: new MoxelKeyringImpl(messenger),
        isAnyAccountTypeAllowed: hasTestOverrides,
      }),
      { createRequestId: crypto.randomUuid },
    );
  return Object.assign(build, { type });
}

export function moxelKeyringV2Builder(): KeyringV2Builder {
  const build = (keyring: Keyring) => {
    if (isMoxelKeyringV1Adapter(keyring)) return keyring.unwrap();
    throw new Error('Expected KeyringV1Adapter instance (that wraps a MoxelKeyringV2)');
  };
  return Object.assign(build, { type });
}
