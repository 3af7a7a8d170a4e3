/*
 * Shows a button for an in-app feature only while the store says that the feature is offered.
 */
import { Button } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useSelector, useStore } from 'react-redux';
import type { HomepageAction } from '~/components/UI/Homepage';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import type { RootState } from '~/store/types';
import { REWARDS_VIEW_SELECTORS as ids } from '../../testIds';

/**
 * Takes the place of a missing isOffered, so the hook below always has a selector and an action
 * without a condition is shown.
 */
const always = () => true;

/** Opens the feature in which the campaign is played. Hidden if that is not available. */
export function ActionButton({ action, label }: { action: HomepageAction; label: string }) {
  const { navigate } = useNavigation<NavigationReference>();
  // The store itself is kept so that a press reads the state of that moment, without a render on
  // each change of it.
  const store = useStore<RootState>();
  const isOffered = useSelector(action.isOffered ?? always);
  return isOffered ? (
    <Button isFullWidth onPress={() => action.open(navigate, store.getState())} testID={ids.CAMPAIGN_ACTION}>
      {label}
    </Button>
  ) : null;
}
