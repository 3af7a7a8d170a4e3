import { SwitchedOffScreen } from '~/components/UI/NoticeScreen';
import { strings } from '~/locales/i18n';

export const PerpsSwitchedOff = () => (
  <SwitchedOffScreen
    title={strings('perps.basic_functionality_disabled_title')}
    description={strings('perps.basic_functionality_disabled_text')}
    switchOnLabel={strings('perps.switch_on')}
    testID="perps-switched-off"
  />
);
