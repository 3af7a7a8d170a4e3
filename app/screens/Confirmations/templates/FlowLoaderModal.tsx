/*
 * Covers the wait inside an open approval flow with a sheet that holds a spinner and, if the flow
 * has one, its loading text. The flow comes from `useApprovalFlow`, and the two selectors decide
 * whether the sheet may be drawn now.
 */
import { BottomSheet, Spinner, Text, TextColor, useTailwind } from '@nembra/design-system';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { strings } from '~/locales/i18n';
import { selectHasPendingApproval } from '~/selectors/approvalController';
import { selectCanShowRequests } from '../routing/selectApprovalScreen';
import { ConfirmationSelectorsIDs } from '../testIds';
import { useApprovalFlow } from './useApprovalFlow';

/** Shown between two approvals of one flow. Any waiting approval takes precedence. */
export function FlowLoaderModal() {
  const { approvalFlow } = useApprovalFlow();
  const hasApproval = useSelector(selectHasPendingApproval);
  const canShow = useSelector(selectCanShowRequests);
  // The flow stays open while one of its approvals is answered, so the sheet goes away for that
  // time and returns afterwards.
  if (!approvalFlow || hasApproval || !canShow) return null;
  return (
    <BottomSheet
      isInteractable={false}
      accessibilityLabel={strings('template_confirmation.loading')}
      testID={ConfirmationSelectorsIDs.FLOW_LOADER}
    >
      <FlowLoaderView loadingText={approvalFlow.loadingText} />
    </BottomSheet>
  );
}

/**
 * A null or empty text leaves the spinner alone. The `status` role lets screen readers announce a
 * changed text.
 */
function FlowLoaderView({ loadingText }: { loadingText: string | null }) {
  const tw = useTailwind();
  return (
    <View role="status" style={tw('items-center gap-4 px-6 py-10')}>
      <Spinner />
      {loadingText ? (
        <Text color={TextColor.TextAlternative} twClassName="text-center">
          {loadingText}
        </Text>
      ) : null}
    </View>
  );
}
