/*
 * Shows the current approval in a bottom sheet if its type has a template, and hands the answer
 * callbacks on to `TemplateConfirmationBody`. The same `onReject` serves the sheet's closing and
 * the body's cancel action.
 */
import { BottomSheet } from '@nembra/design-system';
import { useSelector } from 'react-redux';
import { strings } from '~/locales/i18n';
import { useCurrentApprovalRequest } from '../request/useCurrentApprovalRequest';
import { selectCanShowRequests } from '../routing/selectApprovalScreen';
import { ConfirmationSelectorsIDs } from '../testIds';
import { TemplateConfirmationBody } from './TemplateConfirmationBody';
import { TEMPLATED_CONFIRMATION_APPROVAL_TYPES } from './templates';

/** A result or a status that the user only has to read. Closing it from outside rejects the approval. */
export function TemplateConfirmationModal() {
  const { approvalRequest, onConfirm, onReject } = useCurrentApprovalRequest();
  const canShow = useSelector(selectCanShowRequests);
  // Approvals of other types render nothing here. This check also keeps `getTemplateValues` from
  // throwing for them.
  if (!approvalRequest || !canShow || !TEMPLATED_CONFIRMATION_APPROVAL_TYPES.includes(approvalRequest.type))
    return null;
  // The approval's id as key mounts a new sheet for each approval, so no state passes from one to
  // the next.
  return (
    <BottomSheet
      key={approvalRequest.id}
      onClose={onReject}
      accessibilityLabel={strings('template_confirmation.label')}
      testID={ConfirmationSelectorsIDs.TEMPLATE_MODAL}
    >
      <TemplateConfirmationBody approvalRequest={approvalRequest} onConfirm={onConfirm} onCancel={onReject} />
    </BottomSheet>
  );
}
