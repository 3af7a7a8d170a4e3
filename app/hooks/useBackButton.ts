import { useFocusEffect } from '@react-navigation/native';
import { useCallback } from 'react';
import { backButton } from '~/platform/back-button';

/** Calls `onBack` when the user goes back while this screen is focused. Return true to prevent the default action. */
export function useBackButton(onBack: (() => boolean) | undefined): void {
  useFocusEffect(useCallback(() => (onBack ? backButton.subscribe(onBack) : undefined), [onBack]));
}
