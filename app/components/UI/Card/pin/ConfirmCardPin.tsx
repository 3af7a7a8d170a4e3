import { ToastSeverity, toast } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { useSelector } from 'react-redux';
import { EngineHolder } from '~/core/Engine/holder';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { selectCardHomeData } from '~/selectors/cardController';
import { useForgetOnLeave } from '../hooks/useForgetOnLeave';
import { SetCardPinSelectors as ids } from '../testIds';
import { PinScreen } from './PinScreen';
import { clearPinDraft, getPinDraft } from './pinDraft';
import { classifySetCardPinError } from './pinRules';
import { usePinEntry } from './usePinEntry';

const { CARD } = RouteNames;

/** The second entry of a new PIN, which is then sent to the issuer. */
export function ConfirmCardPin() {
  const navigation = useNavigation<NavigationReference>();
  const card = useSelector(selectCardHomeData)?.card;
  const { pin, error, change, refuse } = usePinEntry();
  const [isBusy, setIsBusy] = useState(false);
  useForgetOnLeave(clearPinDraft);

  async function submit(): Promise<void> {
    if (isBusy || !card) return;
    // If the wallet has locked, the first entry is forgotten.
    if (getPinDraft() === null) return navigation.goBack();
    if (pin !== getPinDraft()) return refuse(strings('card.pin.mismatch'));
    setIsBusy(true);
    const { CardController } = EngineHolder.context;
    try {
      await CardController.setCardPin(card.id, pin);
      clearPinDraft();
      toast({ title: strings('card.pin.saved'), severity: ToastSeverity.Success });
      void CardController.fetchCardHomeData({ force: true });
      navigation.navigate(CARD.HOME, undefined, { pop: true });
    } catch (failure) {
      const kind = classifySetCardPinError(failure);
      refuse(strings(`card.pin.errors.${kind}`), { keepsPin: kind !== 'invalid_pin' });
      if (kind === 'auth') navigation.navigate(CARD.AUTHENTICATION, { showAuthPrompt: true });
    }
    setIsBusy(false);
  }

  return (
    <PinScreen
      title={strings('card.pin.confirm_title')}
      description={strings('card.pin.confirm_description')}
      {...{ pin, error, isBusy }}
      onChange={change}
      action={{ label: strings('card.pin.save'), onPress: () => void submit(), testID: ids.SUBMIT_BUTTON }}
      onBack={navigation.goBack}
      testID={ids.CONFIRM_ROOT}
    />
  );
}
