/*
 * Fills the shared switched-off screen with the texts for predictions; `PredictRoot` returns it
 * while basic functionality is disabled.
 */
import { SwitchedOffScreen } from '~/components/UI/NoticeScreen';
import { strings } from '~/locales/i18n';

export const PredictSwitchedOff = () => (
  <SwitchedOffScreen
    title={strings('predict.switched_off.title')}
    description={strings('predict.switched_off.text')}
    switchOnLabel={strings('predict.switched_off.switch_on')}
    testID="predict-switched-off"
  />
);
