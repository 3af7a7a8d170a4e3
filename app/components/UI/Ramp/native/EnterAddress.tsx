import { type BottomSheetRef, Button, ButtonRow, Text, TextColor, useTailwind } from '@nembra/design-system';
import { getTransakApiMessage, type RampsCountryState } from '@nembra/ramps-controller';
import { useRef, useState } from 'react';
import { View } from 'react-native';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { FieldButton } from '~/component-library/components/Form/FieldButton';
import { LabeledField } from '~/component-library/components/Form/LabeledField';
import { ChoiceSheet, TextField } from '~/components/UI/FormSteps';
import { EngineHolder } from '~/core/Engine/holder';
import { strings } from '~/locales/i18n';
import { RouteNames } from '~/navigation/routes';
import { useParams } from '~/util/navigation/navUtils';
import { useRampsUserRegion } from '../hooks/useRampsUserRegion';
import { StepScreen } from './StepScreen';
import { isHttpUnauthorized } from './signIn';
import { ENTER_ADDRESS_TEST_IDS as ids } from './testIds';
import type { QuotedNativePurchase } from './types';
import { useNativeStep } from './useNativeStep';
import { type AddressForm, type FormErrors, validateAddress } from './validateForms';

const { RAMP } = RouteNames;

/** Asks for the buyer's address, which is only sent to the provider. */
export function EnterAddress() {
  const tw = useTailwind();
  const { purchase } = useParams<QuotedNativePurchase>();
  const { navigation, isBusy, error, run, resume } = useNativeStep(purchase.headlessSessionId);
  const { userRegion } = useRampsUserRegion();
  const { country, state: homeState } = userRegion ?? {};
  const states = country?.states ?? [];
  const [form, setForm] = useState<AddressForm>({
    addressLine1: '',
    addressLine2: '',
    city: '',
    state: homeState?.name ?? '',
    postCode: '',
  });
  const [errors, setErrors] = useState<FormErrors<AddressForm>>({});
  const [isChoosing, setIsChoosing] = useState(false);
  const [unserved, setUnserved] = useState<RampsCountryState>();

  const change = (name: keyof AddressForm, text: string) => {
    setForm((before) => ({ ...before, [name]: text }));
    setErrors((before) => ({ ...before, [name]: undefined }));
  };
  const submit = () => {
    const found = validateAddress(form);
    setErrors(found);
    if (Object.keys(found).length > 0) return;
    void run(
      async () => {
        try {
          const countryCode = country?.isoCode?.toUpperCase() ?? '';
          await EngineHolder.context.RampsController.transakPatchUser({ addressDetails: { ...form, countryCode } });
        } catch (failure) {
          if (!isHttpUnauthorized(failure)) throw failure;
          navigation.advance(RAMP.ENTER_EMAIL, purchase);
          return;
        }
        await resume(purchase);
      },
      (failure) => getTransakApiMessage(failure) || undefined,
    );
  };

  const fieldOf = (name: keyof AddressForm) => ({
    value: form[name],
    error: errors[name],
    onChangeText: (text: string) => change(name, text),
  });

  const stateLabel = strings('deposit.enter_address.state');
  return (
    <View style={tw('flex-1')}>
      <StepScreen
        step={4}
        onBack={navigation.goBack}
        title={strings('deposit.enter_address.title')}
        description={strings('deposit.enter_address.description')}
        error={error}
        action={{
          label: strings('deposit.basic_info.continue'),
          isLoading: isBusy,
          onPress: submit,
          testID: ids.CONTINUE_BUTTON,
        }}
      >
        <TextField
          {...fieldOf('addressLine1')}
          label={strings('deposit.enter_address.address_line_1')}
          autoComplete="address-line1"
          testID={ids.ADDRESS_LINE_1_INPUT}
        />
        <TextField
          {...fieldOf('addressLine2')}
          label={strings('deposit.enter_address.address_line_2')}
          autoComplete="address-line2"
          testID={ids.ADDRESS_LINE_2_INPUT}
        />
        <TextField {...fieldOf('city')} label={strings('deposit.enter_address.city')} testID={ids.CITY_INPUT} />
        {states.length > 0 ? (
          <LabeledField label={stateLabel} error={errors.state}>
            <FieldButton
              testID={ids.STATE_INPUT}
              label={stateLabel}
              value={form.state || undefined}
              placeholder={strings('deposit.enter_address.choose_state')}
              onPress={() => setIsChoosing(true)}
            />
          </LabeledField>
        ) : (
          <TextField {...fieldOf('state')} label={stateLabel} testID={ids.STATE_INPUT} />
        )}
        <TextField
          {...fieldOf('postCode')}
          label={strings('deposit.enter_address.postal_code')}
          autoComplete="postal-code"
          testID={ids.POSTAL_CODE_INPUT}
        />
        <LabeledField label={strings('deposit.enter_address.country')}>
          <FieldButton
            isDisabled
            testID={ids.COUNTRY_INPUT}
            label={strings('deposit.enter_address.country')}
            value={`${country?.flag ?? ''} ${country?.name ?? ''}`}
          />
        </LabeledField>
      </StepScreen>
      {isChoosing ? (
        <ChoiceSheet
          title={strings('deposit.enter_address.choose_state')}
          choices={states.map((state) => ({
            key: state.stateId ?? state.id ?? '',
            label: state.name ?? '',
            isSelected: state.name === form.state,
            choose: () => (state.supported?.buy === false ? setUnserved(state) : change('state', state.name ?? '')),
          }))}
          onClose={() => setIsChoosing(false)}
        />
      ) : null}
      {unserved ? (
        <UnsupportedStateModal
          state={unserved}
          onClose={() => setUnserved(undefined)}
          onChooseAnother={() => setIsChoosing(true)}
          onLeave={navigation.dismissFlow}
        />
      ) : null}
    </View>
  );
}

type UnsupportedStateModalProps = {
  state: RampsCountryState;
  onClose(): void;
  onChooseAnother(): void;
  onLeave(): void;
};

/** Shown if the provider does not serve the buyer's state. */
function UnsupportedStateModal({ state, onClose, onChooseAnother, onLeave }: UnsupportedStateModalProps) {
  const sheet = useRef<BottomSheetRef>(null);
  return (
    <TitledSheet
      ref={sheet}
      title={strings('deposit.unsupported_state.title', { state: state.name ?? '' })}
      onClose={onClose}
      footer={
        <ButtonRow>
          <Button isFullWidth variant="secondary" onPress={() => sheet.current?.onCloseBottomSheet(onLeave)}>
            {strings('deposit.unsupported_state.leave')}
          </Button>
          <Button isFullWidth onPress={() => sheet.current?.onCloseBottomSheet(onChooseAnother)}>
            {strings('deposit.unsupported_state.choose_another')}
          </Button>
        </ButtonRow>
      }
    >
      <Text color={TextColor.TextAlternative}>{strings('deposit.unsupported_state.description')}</Text>
    </TitledSheet>
  );
}
