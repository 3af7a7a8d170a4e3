import { ApprovalType } from '@nembra/primitives';
import type { SignatureRequest } from '@nembra/signature-controller';
import type { TransactionMeta } from '@nembra/transaction-controller';
import { SignTypedDataVersion } from './types';

export function makeInitCoverageCheckBody({ chainId, origin, txParams }: TransactionMeta) {
  const { authorizationList, from, to, value, data, nonce } = txParams;
  return { txParams: [{ authorizationList, from, to, value, data, nonce }], chainId, origin };
}

/** The method that a site calls for this type of signature. */
export function parseSignatureRequestMethod(signatureRequest: SignatureRequest): string {
  const { type } = signatureRequest;
  if (type !== ApprovalType.EthSignTypedData) return type;
  if (signatureRequest.version === SignTypedDataVersion.V3) return 'eth_signTypedData_v3';
  return signatureRequest.version === SignTypedDataVersion.V4 ? 'eth_signTypedData_v4' : type;
}

export function makeSignatureCoverageBody(signatureRequest: SignatureRequest) {
  const { chainId, messageParams } = signatureRequest;
  const { data, from, origin } = messageParams;
  return { chainId, data, from, method: parseSignatureRequestMethod(signatureRequest), origin };
}
