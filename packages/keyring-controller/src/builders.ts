import { HdKeyring } from './keyrings/HdKeyring';
import { MoneyKeyring } from './keyrings/MoneyKeyring';
import { SimpleKeyring } from './keyrings/SimpleKeyring';
import type { Keyring, KeyringBuilder, KeyringCrypto, KeyringMetadata, KeyringV2, KeyringV2Builder } from './types';
import { HdKeyringV2, MoneyKeyringV2, SimpleKeyringV2 } from './v2/views';

export type LocalKeyringOptions = {
  crypto: KeyringCrypto;
  /** Returns the seed of an HD keyring's phrase. It is wiped after use. */
  getSeed: (entropySource: string) => Promise<Uint8Array>;
};

/** The builders of the keyrings that need no device: HD, simple and money. */
export function createLocalKeyringBuilders({ crypto, getSeed }: LocalKeyringOptions): KeyringBuilder[] {
  return [
    Object.assign(() => new HdKeyring({ crypto }), { type: HdKeyring.type }),
    Object.assign(() => new SimpleKeyring(), { type: SimpleKeyring.type }),
    Object.assign(() => new MoneyKeyring({ getSeed }), { type: MoneyKeyring.type }),
  ];
}

/** The account-based interfaces of the same keyrings. */
export function createLocalKeyringV2Builders(): KeyringV2Builder[] {
  return [
    view(HdKeyring, (keyring, { id }) => new HdKeyringV2(keyring, id)),
    view(SimpleKeyring, (keyring) => new SimpleKeyringV2(keyring)),
    view(MoneyKeyring, (keyring) => new MoneyKeyringV2(keyring)),
  ];
}

function view<Kind extends Keyring>(
  kind: { type: string; new (...options: never[]): Kind },
  build: (keyring: Kind, metadata: KeyringMetadata) => KeyringV2,
): KeyringV2Builder {
  const builder = (keyring: Keyring, metadata: KeyringMetadata) => {
    if (!(keyring instanceof kind)) throw new Error(`Expected a keyring of type ${kind.type}`);
    return build(keyring, metadata);
  };
  return Object.assign(builder, { type: kind.type });
}
