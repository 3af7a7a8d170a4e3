/*
 * Checks ERC-4337 user operations, whole or in part, whose numbers and bytes travel as hex
 * strings. The object schemas are strict, so an unknown field is refused.
 */
import * as v from 'valibot';

/**
 * Upper and lower case both pass, and a mixed-case checksum is not verified.
 */
export const EthAddressStruct = v.pipe(v.string(), v.regex(/^0x[0-9a-f]{40}$/i));
export const EthBytesStruct = v.pipe(v.string(), v.regex(/^0x[0-9a-f]*$/i));
/**
 * Zero is `0x0`. Leading zeros are refused, so `0x01` fails and `0x1` passes.
 */
export const EthUint256Struct = v.pipe(v.string(), v.regex(/^0x([1-9a-f][0-9a-f]*|0)$/i));

const gasLimits = {
  callGasLimit: EthUint256Struct,
  verificationGasLimit: EthUint256Struct,
  preVerificationGas: EthUint256Struct,
};

/** A complete ERC-4337 user operation. */
export const EthUserOperationStruct = v.strictObject({
  sender: EthAddressStruct,
  nonce: EthUint256Struct,
  initCode: EthBytesStruct,
  callData: EthBytesStruct,
  ...gasLimits,
  maxFeePerGas: EthUint256Struct,
  maxPriorityFeePerGas: EthUint256Struct,
  paymasterAndData: EthBytesStruct,
  signature: EthBytesStruct,
});

/** One call of a batch. */
export const EthBaseTransactionStruct = v.strictObject({
  to: EthAddressStruct,
  value: EthUint256Struct,
  data: EthBytesStruct,
});

export const EthBaseUserOperationStruct = v.strictObject({
  nonce: EthUint256Struct,
  initCode: EthBytesStruct,
  callData: EthBytesStruct,
  gasLimits: v.exactOptional(v.strictObject(gasLimits)),
  dummyPaymasterAndData: EthBytesStruct,
  dummySignature: EthBytesStruct,
  bundlerUrl: v.pipe(v.string(), v.url()),
});

/**
 * Spreading the entries keeps `paymasterAndData` required while the gas limits may be absent.
 */
export const EthUserOperationPatchStruct = v.strictObject({
  paymasterAndData: EthBytesStruct,
  ...v.partial(v.strictObject(gasLimits)).entries,
});
