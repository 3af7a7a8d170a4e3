/*
 * Chooses one help text from the state of the policy query, and adds a retry button if the first
 * load has failed. The container is a polite live region, so a screen reader announces the new
 * text when the query settles.
 */
import { Box, Text, TextButton, TextColor, TextVariant } from '@nembra/design-system';
import { strings, type TextKey } from '~/locales/i18n';
import { InviterFieldSelectorsIDs as IDs } from './testIds';
import type { InviterPolicyResult } from './useVornInviterPolicy';

/** Says whether an inviter is required, or that this cannot be read now. */
export function InviterPolicyHelp({ policyResult }: { policyResult: InviterPolicyResult }) {
  return (
    <Box twClassName="items-start gap-3" accessibilityLiveRegion="polite">
      <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative} testID={IDs.INVITER_POLICY_HELP_TEXT_ID}>
        {strings(getHelpKey(policyResult))}
      </Text>
      {policyResult.isLoadingError ? (
        <TextButton onPress={() => policyResult.refetch()} testID={IDs.INVITER_POLICY_RETRY_BUTTON_ID}>
          {strings('choose_password.inviter_policy_retry')}
        </TextButton>
      ) : null}
    </Box>
  );
}

/**
 * Data is looked at before the error: if a later read fails, the policy known so far still decides
 * the text. A required invitation takes precedence over the mode.
 */
function getHelpKey({ data: policy, isError }: InviterPolicyResult): TextKey {
  if (!policy) return isError ? 'choose_password.inviter_policy_failed' : 'choose_password.inviter_policy_loading';
  if (policy.isInvitationRequired) return 'choose_password.inviter_wallet_required_help';
  return policy.mode === 'OPTIONAL_DEFAULT_ROOT'
    ? 'choose_password.inviter_wallet_default_root_help'
    : 'choose_password.inviter_wallet_optional_help';
}
