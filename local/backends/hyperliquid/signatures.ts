import { encode } from '@msgpack/msgpack';
import * as v from 'valibot';
import { concat, type Hex, isAddress, keccak256, numberToHex, recoverTypedDataAddress, serializeSignature } from 'viem';

export const SignedSchema = v.object({
  action: v.looseObject({ type: v.string() }),
  nonce: v.pipe(v.number(), v.safeInteger(), v.minValue(0)),
  signature: v.object({ r: v.string(), s: v.string(), v: v.picklist([27, 28]) }),
  vaultAddress: v.nullish(v.pipe(v.string(), v.check(isAddress))),
  expiresAfter: v.nullish(v.pipe(v.number(), v.safeInteger(), v.minValue(0))),
});
export type Signed = v.InferOutput<typeof SignedSchema>;

const NOBODY = '0x0000000000000000000000000000000000000000';

/**
 * Actions that move money or grant rights are signed as typed data with their own fields, so that a wallet can show
 * them.
 */
const SHOWN_ACTIONS: Readonly<Record<string, { name: string; fields: Record<string, string> }>> = {
  withdraw3: { name: 'Withdraw', fields: { destination: 'string', amount: 'string', time: 'uint64' } },
  sendAsset: {
    name: 'SendAsset',
    fields: {
      destination: 'string',
      sourceDex: 'string',
      destinationDex: 'string',
      token: 'string',
      amount: 'string',
      fromSubAccount: 'string',
      nonce: 'uint64',
    },
  },
  approveBuilderFee: {
    name: 'ApproveBuilderFee',
    fields: { maxFeeRate: 'string', builder: 'address', nonce: 'uint64' },
  },
  userSetAbstraction: {
    name: 'UserSetAbstraction',
    fields: { user: 'address', abstraction: 'string', nonce: 'uint64' },
  },
};

/** Recovers the signer. For changed data or another network it returns an unrelated address. */
export function recoverSigner(signed: Signed, network: 'mainnet' | 'testnet'): Promise<Hex> {
  const { r, s, v: parity } = signed.signature;
  const signature = serializeSignature({ r: pad(r), s: pad(s), yParity: parity - 27 });
  const shown = Object.hasOwn(SHOWN_ACTIONS, signed.action.type) ? SHOWN_ACTIONS[signed.action.type] : undefined;
  if (!shown) {
    return recoverTypedDataAddress({
      domain: { name: 'Exchange', version: '1', chainId: 1337, verifyingContract: NOBODY },
      types: {
        Agent: [
          { name: 'source', type: 'string' },
          { name: 'connectionId', type: 'bytes32' },
        ],
      },
      primaryType: 'Agent',
      message: { source: network === 'mainnet' ? 'a' : 'b', connectionId: hashAction(signed) },
      signature,
    });
  }
  const { action } = signed;
  const primaryType = `HyperliquidTransaction:${shown.name}`;
  const fields = { hyperliquidChain: 'string', ...shown.fields };
  return recoverTypedDataAddress({
    domain: {
      name: 'HyperliquidSignTransaction',
      version: '1',
      chainId: Number(action.signatureChainId),
      verifyingContract: NOBODY,
    },
    types: { [primaryType]: Object.entries(fields).map(([name, type]) => ({ name, type })) },
    primaryType,
    message: Object.fromEntries(Object.keys(fields).map((name) => [name, action[name]])),
    signature,
  });
}

/** Whether the action is meant for this network; actions that name none pass. */
export function isForNetwork({ action }: Signed, network: 'mainnet' | 'testnet'): boolean {
  return (
    !Object.hasOwn(SHOWN_ACTIONS, action.type) ||
    action.hyperliquidChain === (network === 'mainnet' ? 'Mainnet' : 'Testnet')
  );
}

function hashAction({ action, nonce, vaultAddress, expiresAfter }: Signed): Hex {
  const eightBytes = (value: number) => numberToHex(value, { size: 8 });
  return keccak256(
    concat([
      toHexBytes(encode(action)),
      eightBytes(nonce),
      vaultAddress ? concat(['0x01', vaultAddress as Hex]) : '0x00',
      ...(typeof expiresAfter === 'number' ? [concat(['0x00', eightBytes(expiresAfter)])] : []),
    ]),
  );
}

const toHexBytes = (bytes: Uint8Array): Hex => `0x${Buffer.from(bytes).toString('hex')}`;
const pad = (part: string): Hex => `0x${part.replace(/^0x/, '').padStart(64, '0')}`;
