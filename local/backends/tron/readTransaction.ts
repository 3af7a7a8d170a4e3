/*
 * Decodes a signed transaction from hex into the fields that the local chain works with. The bytes
 * are parsed as a protobuf message, and its raw part yields the contract type, the id and the hex
 * form, so these agree with each other. The library then turns the same raw bytes into named JSON
 * fields, for which it needs the type first. Signers are recovered last, because recovery needs
 * both the id and the signatures.
 */
import { utils } from 'tronweb';

/** Addresses are in hex, with the leading 41. */
export type TronTransaction = {
  id: string;
  rawDataHex: string;
  rawData: RawData;
  type: string;
  value: Record<string, string | number>;
  signatures: string[];
  /** The addresses recovered from the signatures. */
  signers: string[];
  /** The size that the network charges for. */
  bytes: number;
};

type RawData = {
  contract: { type: string; parameter: { value: Record<string, string | number>; type_url: string } }[];
  ref_block_bytes: string;
  ref_block_hash: string;
  expiration: number;
  timestamp: number;
  fee_limit?: number;
  data?: string;
};

type Message = { getRawData(): { serializeBinary(): Uint8Array }; getSignatureList_asU8(): Uint8Array[] };

/** The network adds the size of the result to every transaction. */
const RESULT_BYTES = 64;
/**
 * Maps the contract numbers of the protobuf message to the names that the library's deserializer
 * takes. A number that is not listed here makes readTransaction throw.
 */
const CONTRACT_TYPES: Readonly<Record<number, string>> = {
  1: 'TransferContract',
  4: 'VoteWitnessContract',
  13: 'WithdrawBalanceContract',
  31: 'TriggerSmartContract',
  54: 'FreezeBalanceV2Contract',
  55: 'UnfreezeBalanceV2Contract',
  56: 'WithdrawExpireUnfreezeContract',
};

/** Decodes a signed transaction. Throws for invalid data and for unsupported types. */
export function readTransaction(hex: string): TronTransaction {
  // The protobuf classes come from a global that tronweb sets when it is imported, so it is read
  // here through a cast.
  const { Transaction } = (globalThis as unknown as { TronWebProto: TronProto }).TronWebProto;
  const message = Transaction.deserializeBinary(Buffer.from(hex, 'hex'));
  const raw = message.getRawData().serializeBinary();
  const rawDataHex = Buffer.from(raw).toString('hex');
  const [contract, ...others] = Transaction.raw.deserializeBinary(raw).getContractList();
  // A transaction without a contract looks up -1, which the table lacks, and so ends in the same
  // error as an unknown type.
  const type = CONTRACT_TYPES[contract?.getType() ?? -1];
  if (!type || others.length > 0) throw new Error('The local chain does not know this contract');
  const read = utils.deserializeTx.deserializeTransaction(type, rawDataHex);
  // The node writes hex in lower case.
  const rawData: RawData = JSON.parse(JSON.stringify(read), (_key, value) =>
    typeof value === 'string' && /^[\dA-F]+$/.test(value) ? value.toLowerCase() : value,
  );
  // The id is the SHA-256 hash of the raw part alone, so adding or changing signatures leaves it
  // as it is.
  const id = Buffer.from(utils.crypto.SHA256([...raw])).toString('hex');
  const signatures = message.getSignatureList_asU8().map((signature) => Buffer.from(signature).toString('hex'));
  return {
    id,
    rawDataHex,
    rawData,
    type,
    value: rawData.contract[0]!.parameter.value,
    signatures,
    signers: signatures.map((signature) => recover(id, signature)),
    bytes: hex.length / 2 + RESULT_BYTES,
  };
}

type TronProto = {
  Transaction: {
    deserializeBinary(bytes: Uint8Array): Message;
    raw: { deserializeBinary(bytes: Uint8Array): { getContractList(): { getType(): number }[] } };
  };
};

/**
 * A signature that cannot be recovered gives an empty string instead of an error, so `signers`
 * keeps the length and order of `signatures`.
 */
function recover(id: string, signature: string): string {
  try {
    return utils.crypto.ecRecover(id, signature).toLowerCase();
  } catch {
    return '';
  }
}
