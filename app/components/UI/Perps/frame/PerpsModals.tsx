import { useNavigation } from '@react-navigation/native';
import { type ReactNode, useEffect } from 'react';
import { RouteNames } from '~/navigation/routes';
import { ErrorBoundary } from '~/util/errorBoundary';
import { createStack } from '~/util/navigation/createStack';
import { addDeviceVerificationCodeScreenOptions as asSheet } from '~/util/navigation/nativeStackOptions';
import { PerpsModeSelectionView } from '../choices/PerpsModeSelectionView';
import { PerpsCrossMarginWarningBottomSheet } from '../market/PerpsCrossMarginWarningBottomSheet';
import { PerpsTooltipView } from '../tooltips/PerpsTooltipView';
import { PerpsGTMModal } from './PerpsGTMModal';

const { MODALS } = RouteNames.PERPS;

/** Sheets that can open above any perps screen. */
export const PerpsModalStack = createStack(
  {
    [MODALS.TOOLTIP]: { getComponent: () => PerpsTooltipView },
    [MODALS.ANNOUNCEMENT]: { getComponent: () => PerpsGTMModal },
    [MODALS.MODE_SELECTION]: { getComponent: () => PerpsModeSelectionView },
    [MODALS.CROSS_MARGIN_WARNING]: { getComponent: () => PerpsCrossMarginWarningBottomSheet },
  },
  asSheet,
);

export const PerpsModalStackWithErrorGate = Object.assign(
  function PerpsModalStackWithErrorGate() {
    return (
      <PerpsGlobalErrorGate>
        <PerpsModalStack />
      </PerpsGlobalErrorGate>
    );
  },
  { screens: PerpsModalStack.screens },
);

/** Closes a sheet that fails to render, without affecting the screen below. */
export function PerpsGlobalErrorGate({ children }: { children: ReactNode }) {
  return (
    <ErrorBoundary label="PerpsModalStack" fallback={() => <Leave />}>
      {children}
    </ErrorBoundary>
  );
}

function Leave() {
  const navigation = useNavigation();
  useEffect(() => {
    if (navigation.canGoBack()) navigation.goBack();
  }, [navigation]);
  return null;
}
