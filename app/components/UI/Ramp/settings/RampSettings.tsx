import {
  ActionListItem,
  Button,
  ButtonIcon,
  ListItem,
  Screen,
  SectionHeader,
  Switch,
  Text,
  TextColor,
  useTailwind,
} from '@nembra/design-system';
import { useState } from 'react';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { removeActivationKey, updateActivationKey } from '~/actions/fiatOrders';
import { useThunkDispatch } from '~/hooks/useThunkDispatch';
import { strings } from '~/locales/i18n';
import { RouteNames } from '~/navigation/routes';
import type { ActivationKey } from '~/reducers/fiatOrders/types';
import { getActivationKeys } from '~/selectors/fiatOrders';
import { isProduction } from '~/util/environment';
import { useRampNavigation } from '../flowNavigation';
import { useRampsUserRegion } from '../hooks/useRampsUserRegion';
import { ActivationKeySheet } from './ActivationKeySheet';

const { RAMP } = RouteNames;

/** The user's region, and the activation keys that some providers require. */
export function RampSettings() {
  const tw = useTailwind();
  const { navigate, goBack } = useRampNavigation();
  const dispatch = useThunkDispatch();
  const { userRegion } = useRampsUserRegion();
  const keys = useSelector(getActivationKeys);
  const [edited, setEdited] = useState<ActivationKey | 'new'>();

  const openRegions = () =>
    navigate(RAMP.TOKEN_SELECTION, {
      screen: RAMP.TOKEN_SELECTION_ROOT,
      params: { screen: RAMP.REGION_SELECTOR },
    });
  return (
    <View style={tw('flex-1')}>
      <Screen title={strings('app_settings.fiat_on_ramp.title')} onBack={goBack}>
        <ActionListItem
          iconName="Location"
          label={strings('fiat_on_ramp.region')}
          description={userRegion?.state?.name ?? userRegion?.country.name}
          onPress={openRegions}
        />
        {isProduction() ? null : (
          <ActionListItem
            iconName="Bug"
            label={strings('app_settings.fiat_on_ramp.headless_playground.title')}
            onPress={() => navigate(RAMP.HEADLESS_PLAYGROUND)}
          />
        )}
        <SectionHeader title={strings('app_settings.fiat_on_ramp.activation_keys')} />
        <Text color={TextColor.TextAlternative} twClassName="pb-2">
          {strings('app_settings.fiat_on_ramp.activation_keys_description')}
        </Text>
        {keys.map((entry) => {
          const { key, label = '', active } = entry;
          return (
            <ListItem
              key={key}
              title={label || key}
              description={label ? key : undefined}
              endAccessory={
                <View style={tw('flex-row items-center')}>
                  <Switch
                    isOn={active}
                    accessibilityLabel={label || key}
                    onValueChange={() => dispatch(updateActivationKey({ key, label, active: !active }))}
                  />
                  <ButtonIcon
                    iconName="Edit"
                    accessibilityLabel={strings('app_settings.fiat_on_ramp.edit_activation_key')}
                    onPress={() => setEdited(entry)}
                  />
                  <ButtonIcon
                    iconName="Trash"
                    accessibilityLabel={strings('app_settings.fiat_on_ramp.delete_activation_key')}
                    onPress={() => dispatch(removeActivationKey(key))}
                  />
                </View>
              }
            />
          );
        })}
        <Button variant="secondary" isFullWidth twClassName="mt-3" onPress={() => setEdited('new')}>
          {strings('app_settings.fiat_on_ramp.add_activation_key')}
        </Button>
      </Screen>
      {edited ? (
        <ActivationKeySheet edited={edited === 'new' ? undefined : edited} onClose={() => setEdited(undefined)} />
      ) : null}
    </View>
  );
}
