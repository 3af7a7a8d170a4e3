import * as v from 'valibot';

export const ClaimStatus = {
  CREATED: 'created',
  SUBMITTED: 'submitted',
  IN_PROGRESS: 'in_progress',
  WAITING_FOR_CUSTOMER: 'waiting_for_customer',
  APPROVED: 'approved',
  REJECTED: 'rejected',
  UNKNOWN: 'unknown',
} as const;
export type ClaimStatus = (typeof ClaimStatus)[keyof typeof ClaimStatus];

const AttachmentStruct = v.looseObject({ publicUrl: v.string(), contentType: v.string(), originalname: v.string() });

export const ClaimStruct = v.looseObject({
  id: v.string(),
  shortId: v.string(),
  chainId: v.string(),
  email: v.string(),
  impactedWalletAddress: v.string(),
  impactedTxHash: v.string(),
  reimbursementWalletAddress: v.string(),
  description: v.string(),
  signature: v.string(),
  attachments: v.optional(v.array(AttachmentStruct)),
  status: v.enum(ClaimStatus),
  createdAt: v.string(),
  updatedAt: v.string(),
  intercomId: v.optional(v.string()),
});
/** Only the fields that the app reads, for storing. */
export type Claim = Pick<
  v.InferOutput<typeof ClaimStruct>,
  | 'id'
  | 'shortId'
  | 'chainId'
  | 'email'
  | 'impactedWalletAddress'
  | 'impactedTxHash'
  | 'reimbursementWalletAddress'
  | 'description'
  | 'signature'
  | 'status'
  | 'createdAt'
  | 'updatedAt'
  | 'intercomId'
> & { attachments?: { publicUrl: string; contentType: string; originalname: string }[] };

export const ClaimsConfigurationsResponseStruct = v.looseObject({
  validSubmissionWindowDays: v.pipe(v.number(), v.integer()),
  networks: v.array(v.pipe(v.number(), v.integer())),
});
export type ClaimsConfigurations = { validSubmissionWindowDays: number; networks: number[] };

export const GenerateSignatureMessageResponseStruct = v.looseObject({ message: v.string(), nonce: v.string() });
