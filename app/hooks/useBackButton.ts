import { useFocusEffect } from '@react-navigation/native';
import { useCallback } from 'react';
import { backButton } from '~/platform/back-button';

/** Asks the screen on top first when the user goes back. True: it has been dealt with. */
export function useBackButton(onBack: (() => boolean) | undefined): void {
  useFocusEffect(useCallback(() => (onBack ? backButton.subscribe(onBack) : undefined), [onBack]));
}
