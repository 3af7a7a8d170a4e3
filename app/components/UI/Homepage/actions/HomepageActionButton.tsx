import { MainActionButton } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useSelector, useStore } from 'react-redux';
import { ActionLocation, trackActionButtonClick } from '~/core/Analytics';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { selectIsOffline } from '~/selectors/connectivityController';
import type { RootState } from '~/store/types';
import { useAnalytics } from '~/util/analytics';
import { ACTION_POSITION_BY_INDEX, BUTTONS, type HomepageActionButtonId } from './buttons';

export type HomepageAction = {
  open(navigate: NavigationReference['navigate'], state: RootState): void;
  /** Replaces `open` while the account is empty, for an action that funds it. */
  openWhenEmpty?(): void;
  /** Without it the button is always shown. */
  isOffered?(state: RootState): boolean;
  /** Buttons without this flag are disabled while the phone is offline. */
  worksOffline?: boolean;
};

export type HomepageActionButtonProps = {
  id: HomepageActionButtonId;
  action: HomepageAction;
  /** Position among the visible buttons. */
  index: number;
};

export function HomepageActionButton({ id, action, index }: HomepageActionButtonProps) {
  const { navigate } = useNavigation<NavigationReference>();
  const { trackEvent, createEventBuilder } = useAnalytics();
  const store = useStore<RootState>();
  const isOffline = useSelector(selectIsOffline);
  const { iconName, actionName, testID } = BUTTONS[id];
  const label = strings(`homepage.actions.${id}`);

  const press = () => {
    trackActionButtonClick(trackEvent, createEventBuilder, {
      action_name: actionName,
      action_position: ACTION_POSITION_BY_INDEX[index],
      button_label: label,
      location: ActionLocation.HOME,
    });
    action.open(navigate, store.getState());
  };

  return (
    <MainActionButton
      iconName={iconName}
      label={label}
      onPress={press}
      isDisabled={isOffline && !action.worksOffline}
      testID={testID}
      twClassName="bg-transparent"
    />
  );
}
