import { useNavigation } from '@react-navigation/native';
import { useEffect } from 'react';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { SetCardPinSelectors as ids } from '../testIds';
import { PinScreen } from './PinScreen';
import { clearPinDraft, setPinDraft } from './pinDraft';
import { validateCardPin } from './pinRules';
import { usePinEntry } from './usePinEntry';

/** The first entry of a new PIN. */
export function SetCardPin() {
  const { navigate, goBack } = useNavigation<NavigationReference>();
  const { pin, error, change, refuse } = usePinEntry();
  useEffect(() => clearPinDraft, []);
  const goOn = () => {
    const check = validateCardPin(pin);
    if (!check.valid) return refuse(strings(`card.pin.${check.reason}`), { keepsPin: check.reason === 'length' });
    setPinDraft(pin);
    navigate(RouteNames.CARD.CONFIRM_PIN);
  };
  return (
    <PinScreen
      title={strings('card.pin.title')}
      description={strings('card.pin.description')}
      {...{ pin, error }}
      onChange={change}
      action={{ label: strings('card.pin.continue'), onPress: goOn, testID: ids.CONTINUE_BUTTON }}
      onBack={goBack}
      testID={ids.ROOT}
    />
  );
}
