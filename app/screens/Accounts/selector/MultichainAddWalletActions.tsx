import { ActionListItem } from '@nembra/design-system';
import { View } from 'react-native';
import { useStore } from 'react-redux';
import { strings } from '~/locales/i18n';
import type { RouteName } from '~/navigation/routes';
import type { RootState } from '~/store/types';
import { ADD_WALLET_ACTIONS, type AddWalletAction } from './addWalletActions';

export function MultichainAddWalletActions({
  onNavigate,
  actions = ADD_WALLET_ACTIONS,
}: {
  onNavigate: (route: RouteName) => void;
  actions?: readonly AddWalletAction[];
}) {
  const state = useStore<RootState>().getState();
  return (
    <View>
      {actions
        .filter(({ selectIsVisible }) => selectIsVisible?.(state) ?? true)
        .map(({ testID, label, iconName, route }) => (
          <ActionListItem
            key={testID}
            testID={testID}
            label={strings(label)}
            iconName={iconName}
            onPress={() => onNavigate(route)}
          />
        ))}
    </View>
  );
}
