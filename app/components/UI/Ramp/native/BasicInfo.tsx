import {
  ButtonIcon,
  ButtonIconSize,
  Text,
  TextButton,
  TextColor,
  TextVariant,
  Touchable,
  useTailwind,
} from '@nembra/design-system';
import { getTransakApiMessage, isTransakPhoneRegisteredError, type RampsCountry } from '@nembra/ramps-controller';
import { useState } from 'react';
import { View } from 'react-native';
import { FieldButton } from '~/component-library/components/Form/FieldButton';
import { LabeledField } from '~/component-library/components/Form/LabeledField';
import { ChoiceSheet, TextField } from '~/components/UI/FormSteps';
import { EngineHolder } from '~/core/Engine/holder';
import { trackEvent } from '~/core/Ramps';
import { locale, strings } from '~/locales/i18n';
import { RouteNames } from '~/navigation/routes';
import { DateTimePicker } from '~/platform/date-time-picker';
import { dropTrunkZero } from '~/util/dropTrunkZero';
import { getIntlDateTimeFormatter } from '~/util/intl';
import { useParams } from '~/util/navigation/navUtils';
import { useRampsCountries } from '../hooks/useRampsCatalogue';
import { useRampsUserRegion } from '../hooks/useRampsUserRegion';
import { parseUserFacingError } from '../parseUserFacingError';
import {
  DEFAULT_PHONE_TEMPLATE,
  findCountryByPhonePrefix,
  formatNumberToTemplate,
  getLocalPhoneDigits,
  getPhonePrefixDigits,
} from './phone';
import { SsnInfoModal } from './SsnInfoModal';
import { StepScreen } from './StepScreen';
import { isHttpUnauthorized, signOutOfNativeProvider } from './signIn';
import { BASIC_INFO_TEST_IDS as ids } from './testIds';
import type { QuotedNativePurchase } from './types';
import { useHeadlessRampProps } from './useHeadlessRampProps';
import { useNativeStep } from './useNativeStep';
import { type BasicInfoForm, type FormErrors, timestampToTransakFormat, validateBasicInfo } from './validateForms';

const { RAMP } = RouteNames;
const EMPTY: BasicInfoForm = { firstName: '', lastName: '', mobileNumber: '', dob: '', ssn: '' };
const FIRST_PROPOSED_YEAR = 1990;

/** Asks for the buyer's personal data, which are only sent to the provider and never stored. */
export function BasicInfo() {
  const tw = useTailwind();
  const { purchase, quoteId } = useParams<QuotedNativePurchase>();
  const { headlessSessionId } = purchase;
  const { navigation, isBusy, error, run } = useNativeStep(headlessSessionId);
  const { headlessDepositRampProps } = useHeadlessRampProps(headlessSessionId);
  const { userRegion } = useRampsUserRegion();
  const { countries } = useRampsCountries();
  const [form, setForm] = useState(EMPTY);
  const [errors, setErrors] = useState<FormErrors<BasicInfoForm>>({});
  const [phoneCountry, setPhoneCountry] = useState<RampsCountry | undefined>(userRegion?.country);
  const [localNumber, setLocalNumber] = useState('');
  const [opened, setOpened] = useState<'phoneCountry' | 'dob' | 'ssn'>();
  const needsSsn = userRegion?.country.isoCode?.toUpperCase() === 'US';

  const change = (fields: Partial<BasicInfoForm>) => {
    setForm((before) => ({ ...before, ...fields }));
    setErrors((before) => ({ ...before, ...Object.fromEntries(Object.keys(fields).map((name) => [name, undefined])) }));
  };
  const changePhone = (text: string, country = phoneCountry) => {
    // The keyboard's autofill may insert a complete number with its country prefix.
    const named = text.trim().startsWith('+') ? findCountryByPhonePrefix(countries, text, country) : null;
    const owner = named ?? country;
    const digits = named ? getLocalPhoneDigits(text, named) : text.replace(/\D/g, '');
    setPhoneCountry(owner);
    setLocalNumber(digits);
    const prefix = getPhonePrefixDigits(owner);
    const number = prefix ? dropTrunkZero(digits, prefix) : digits;
    change({ mobileNumber: digits && `+${prefix}${number}` });
  };

  const submit = () => {
    const found = validateBasicInfo(form, needsSsn);
    setErrors(found);
    if (Object.keys(found).length > 0) return;
    trackEvent('RAMPS_BASIC_INFO_ENTERED', {
      region: userRegion?.regionCode,
      ...headlessDepositRampProps,
      kyc_type: 'SIMPLE',
    });
    void run(async () => {
      const { RampsController } = EngineHolder.context;
      const { ssn, ...personalDetails } = form;
      try {
        await RampsController.transakPatchUser({
          personalDetails: { ...personalDetails, dob: timestampToTransakFormat(form.dob) },
        });
        if (needsSsn && ssn) await RampsController.transakSubmitSsnDetails(ssn, quoteId);
      } catch (failure) {
        if (!isHttpUnauthorized(failure)) throw failure;
        navigation.advance(RAMP.ENTER_EMAIL, purchase);
        return;
      }
      navigation.navigate(RAMP.ENTER_ADDRESS, { purchase, quoteId });
    }, describeFailure);
  };
  const signOut = () =>
    run(async () => {
      await signOutOfNativeProvider();
      navigation.advance(RAMP.ENTER_EMAIL, purchase);
    });

  const fieldOf = (name: 'firstName' | 'lastName' | 'ssn') => ({
    value: form[name],
    error: errors[name],
    onChangeText: (text: string) => change({ [name]: text }),
  });

  return (
    <View style={tw('flex-1')}>
      <StepScreen
        step={3}
        onBack={navigation.goBack}
        title={strings('deposit.basic_info.title')}
        description={strings('deposit.basic_info.description')}
        error={error}
        action={{
          label: strings('deposit.basic_info.continue'),
          isLoading: isBusy,
          onPress: submit,
          testID: ids.CONTINUE_BUTTON,
        }}
      >
        <TextField
          {...fieldOf('firstName')}
          label={strings('deposit.basic_info.first_name')}
          autoComplete="given-name"
          testID={ids.FIRST_NAME_INPUT}
        />
        <TextField
          {...fieldOf('lastName')}
          label={strings('deposit.basic_info.last_name')}
          autoComplete="family-name"
          testID={ids.LAST_NAME_INPUT}
        />
        <TextField
          testID={ids.PHONE_INPUT}
          label={strings('deposit.basic_info.phone')}
          inputMode="tel"
          autoComplete="tel"
          value={formatNumberToTemplate(localNumber, phoneCountry?.phone?.template ?? templateOf(phoneCountry))}
          onChangeText={(text) => changePhone(text)}
          error={errors.mobileNumber}
          startAccessory={
            <Touchable
              testID={ids.PHONE_COUNTRY_SELECTOR}
              accessibilityLabel={strings('deposit.basic_info.phone_country', { country: phoneCountry?.name ?? '' })}
              onPress={() => setOpened('phoneCountry')}
              drawnSize={32}
            >
              <Text>{`${phoneCountry?.flag ?? ''} ${phoneCountry?.phone?.prefix ?? '+'}`}</Text>
            </Touchable>
          }
        />
        <LabeledField label={strings('deposit.basic_info.dob')} error={errors.dob}>
          <FieldButton
            testID={ids.DATE_OF_BIRTH_INPUT}
            label={strings('deposit.basic_info.dob')}
            value={
              form.dob ? getIntlDateTimeFormatter(locale, { dateStyle: 'long' }).format(Number(form.dob)) : undefined
            }
            placeholder={strings('deposit.basic_info.choose_day')}
            onPress={() => setOpened('dob')}
          />
          {opened === 'dob' ? (
            <DateTimePicker
              mode="date"
              accessibilityLabel={strings('deposit.basic_info.choose_day')}
              value={form.dob ? new Date(Number(form.dob)) : new Date(FIRST_PROPOSED_YEAR, 0, 1, 12)}
              minimumDate={new Date(1900, 0, 1)}
              maximumDate={new Date()}
              onChange={({ type }, date) => {
                setOpened(undefined);
                if (type === 'set' && date) change({ dob: String(date.getTime()) });
              }}
            />
          ) : null}
        </LabeledField>
        {needsSsn ? (
          <TextField
            {...fieldOf('ssn')}
            label={strings('deposit.basic_info.ssn')}
            labelEndAccessory={
              <ButtonIcon
                iconName="Info"
                size={ButtonIconSize.Sm}
                testID={ids.SSN_INFO_BUTTON}
                accessibilityLabel={strings('deposit.basic_info.ssn_why')}
                onPress={() => setOpened('ssn')}
              />
            }
            secureTextEntry
            inputMode="numeric"
            autoComplete="off"
            maxLength={11}
            testID={ids.SSN_INPUT}
          />
        ) : null}
        <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
          {strings('deposit.basic_info.privacy')}
        </Text>
        <View style={tw('flex-row')}>
          <TextButton testID={ids.LOGOUT_BUTTON} onPress={signOut}>
            {strings('fiat_on_ramp.sign_out')}
          </TextButton>
        </View>
      </StepScreen>
      {opened === 'phoneCountry' ? (
        <ChoiceSheet
          title={strings('deposit.basic_info.choose_phone_country')}
          choices={countries
            .filter((country) => getPhonePrefixDigits(country))
            .map((country) => ({
              key: country.isoCode ?? country.id ?? '',
              label: `${country.flag ?? ''} ${country.name ?? ''}`,
              detail: country.phone?.prefix,
              isSelected: country.isoCode === phoneCountry?.isoCode,
              choose: () => changePhone(localNumber, country),
            }))}
          onClose={() => setOpened(undefined)}
        />
      ) : null}
      {opened === 'ssn' ? <SsnInfoModal onClose={() => setOpened(undefined)} /> : null}
    </View>
  );
}

/** Other countries group their phone numbers differently. */
const templateOf = (country: RampsCountry | undefined): string =>
  getPhonePrefixDigits(country) === '1' ? DEFAULT_PHONE_TEMPLATE : '';

/** The provider's message names the existing account with this number, partly hidden. */
function describeFailure(failure: unknown): string {
  const fallback = strings('deposit.basic_info.unexpected_error');
  const message = getTransakApiMessage(failure) || parseUserFacingError(failure, fallback);
  const email = /[\w*]{1,64}@[\w*]{1,64}(\.[\w*]{1,64}){0,5}/.exec(message)?.[0];
  return isTransakPhoneRegisteredError(failure) && email
    ? strings('deposit.basic_info.phone_already_registered', { email })
    : message;
}
