/*
 * Shows a warning notice whose single action opens the app's store page. It holds no state:
 * `RewardsHome` renders it in place of both stacks while the version is blocked, and drops it once
 * the selector reports otherwise.
 */
import { IconAlertSeverity } from '@nembra/design-system';
import { NoticeAction, NoticeScreen } from '~/components/UI/NoticeScreen';
import { QX_PLAY_STORE_LINK } from '~/constants/urls';
import { strings } from '~/locales/i18n';
import { openHelpLink } from '~/util/openHelpLink';

/** Replaces the rewards if the programme no longer supports this version of the app. */
export function RewardsUpdateRequired() {
  return (
    <NoticeScreen
      severity={IconAlertSeverity.Warning}
      barTitle={strings('rewards.title')}
      title={strings('rewards.update_required.title')}
      description={strings('rewards.update_required.description')}
      testID="rewards-update-required"
    >
      <NoticeAction
        label={strings('rewards.update_required.update')}
        onPress={() => openHelpLink(QX_PLAY_STORE_LINK)}
      />
    </NoticeScreen>
  );
}
