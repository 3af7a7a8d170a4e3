import { BottomSheet } from '@nembra/design-system';
import { strings } from '~/locales/i18n';
import { type ReconnectingApp, useCurrentApprovalRequest } from '~/screens/Confirmations';
import { AccountApproval } from './AccountApproval';
import { ConnectAccountBottomSheetSelectorsIDs as ids } from './testIds';

/** The request of a previously connected remote app to reconnect. */
export function ConnectApproval() {
  const { pageMeta, onConfirm, onReject } = useCurrentApprovalRequest();
  return (
    <BottomSheet
      onClose={onReject}
      accessibilityLabel={strings('permissions.connection_request')}
      testID={ids.CONTAINER}
    >
      <AccountApproval
        currentPageInformation={pageMeta as ReconnectingApp}
        onConfirm={() => void onConfirm()}
        onCancel={onReject}
      />
    </BottomSheet>
  );
}
