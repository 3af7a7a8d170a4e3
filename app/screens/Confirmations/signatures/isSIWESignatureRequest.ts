import { ApprovalType } from '@nembra/primitives';
import type { SignatureRequest } from '@nembra/signature-controller';

export function isSIWESignatureRequest(request: SignatureRequest | undefined): boolean {
  return request?.type === ApprovalType.PersonalSign && request.messageParams.siwe !== undefined;
}
