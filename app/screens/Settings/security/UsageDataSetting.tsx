/*
 * Shows whether usage data is shared and lets the user change it. The analytics service holds the
 * answer, and the component keeps a copy for drawing.
 */
import { toast } from '@nembra/design-system';
import { useState } from 'react';
import { strings } from '~/locales/i18n';
import { useAnalytics } from '~/util/analytics';
import { AppLogger } from '~/util/logger';
import { SecurityOptionToggle } from '../controls/Setting';
import { SecurityPrivacyViewSelectorsIDs as ids } from '../testIds';

/** The consent that was given, or not, when the wallet was set up. */
export function UsageDataSetting() {
  const { isEnabled, enable } = useAnalytics();
  // Passes the function itself, which React calls once for the first value.
  const [isShared, setIsShared] = useState(isEnabled);

  async function share(isOn: boolean): Promise<void> {
    await enable(isOn).catch((error) => {
      AppLogger.error(error, 'The choice about usage data could not be stored');
      toast({ title: strings('app_settings.change_failed'), severity: 'danger' });
    });
    // Asks again instead of trusting isOn: after a failed call the switch then shows what really
    // applies.
    setIsShared(isEnabled());
  }

  return (
    <SecurityOptionToggle
      switchTestID={ids.KESTLYTICS_SWITCH}
      title={strings('onboarding_success.usage_data')}
      description={strings('onboarding_success.usage_data_description')}
      value={isShared}
      onOptionUpdated={share}
    />
  );
}
