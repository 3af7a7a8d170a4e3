import { ApprovalType } from '@nembra/primitives';
import type { SignatureRequest, SignInMessage } from '@nembra/signature-controller';

export function getSignInMessage(request: SignatureRequest | undefined): SignInMessage | undefined {
  return request?.type === ApprovalType.PersonalSign ? request.messageParams.siwe : undefined;
}

export function isSIWESignatureRequest(request: SignatureRequest | undefined): boolean {
  return getSignInMessage(request) !== undefined;
}
