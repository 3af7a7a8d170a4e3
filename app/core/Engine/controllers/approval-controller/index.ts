import { ApprovalController, type ApprovalControllerMessenger } from '@nembra/approval-controller';
import { Messenger, type RootMessenger } from '@nembra/controller-host';
import { ApprovalType, ApprovalTypes, DIALOG_APPROVAL_TYPES } from '@nembra/primitives';
import { guardQuestion } from '~/core/RequestGuard';

type InstanceOptions = {
  showApprovalRequest?: () => void;
  /** Replaces the whole default list. */
  typesExcludedFromRateLimiting?: readonly string[];
};

export const approvalController = {
  name: 'ApprovalController',
  getMessenger: (parent: RootMessenger): ApprovalControllerMessenger =>
    new Messenger({ namespace: 'ApprovalController', parent }),
  getInstanceOptions: getApprovalControllerInstanceOptions,
  init: ({ messenger, options }: { messenger: ApprovalControllerMessenger; options: InstanceOptions }) =>
    new ApprovalController({
      messenger,
      guardRequest: guardQuestion,
      typesExcludedFromRateLimiting: [
        ApprovalType.PersonalSign,
        ApprovalType.EthSignTypedData,
        ApprovalType.Transaction,
        ApprovalType.WatchAsset,
        ApprovalType.EthGetEncryptionPublicKey,
        ApprovalType.EthDecrypt,
      ],
      ...options,
    }),
} as const;

/** Signatures stay limited: a page may have one of each kind waiting. */
export function getApprovalControllerInstanceOptions(): InstanceOptions {
  return {
    typesExcludedFromRateLimiting: [
      ApprovalType.Transaction,
      ApprovalType.WatchAsset,
      ApprovalTypes.SMART_TRANSACTION_STATUS,
      DIALOG_APPROVAL_TYPES.default,
    ],
  };
}
