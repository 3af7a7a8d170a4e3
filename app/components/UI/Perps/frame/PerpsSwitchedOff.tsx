import { IconAlertSeverity } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { NoticeAction, NoticeScreen } from '~/components/UI/NoticeScreen';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';

const { MODAL, SHEET } = RouteNames;

/** Stands in the place of the perps screens while the wallet may ask nobody for anything. */
export function PerpsSwitchedOff() {
  const { navigate, goBack } = useNavigation<NavigationReference>();
  return (
    <NoticeScreen
      severity={IconAlertSeverity.Warning}
      title={strings('perps.basic_functionality_disabled_title')}
      description={strings('perps.basic_functionality_disabled_text')}
      onBack={goBack}
      testID="perps-switched-off"
    >
      <NoticeAction
        label={strings('perps.switch_on')}
        onPress={() => navigate(MODAL.ROOT_MODAL_FLOW, { screen: SHEET.BASIC_FUNCTIONALITY })}
      />
    </NoticeScreen>
  );
}
