import { useNavigation } from '@react-navigation/native';
import { type ReactNode, useMemo } from 'react';
import { RouteNames } from '~/navigation/routes';
import { createNavigationDetails, navigateWithDetails } from '~/util/navigation/navUtils';

export type TooltipModalParams = {
  title: string;
  tooltip: ReactNode;
  footerText?: string;
  buttonText?: string;
  onButtonPress?: () => void;
  dismissOnButtonPress?: boolean;
};

const createTooltipModalNavDetails = createNavigationDetails(
  RouteNames.MODAL.ROOT_MODAL_FLOW,
  RouteNames.SHEET.TOOLTIP_MODAL,
);

/** Opens a sheet with an explanation, from any screen. */
export function useTooltipModal() {
  const navigation = useNavigation();
  return useMemo(
    () => ({
      openTooltipModal(
        title: string,
        tooltip: ReactNode,
        footerText?: string,
        buttonText?: string,
        onButtonPress?: () => void,
        dismissOnButtonPress?: boolean,
      ) {
        const params: TooltipModalParams = {
          title,
          tooltip,
          footerText,
          buttonText,
          onButtonPress,
          dismissOnButtonPress,
        };
        navigateWithDetails(navigation, createTooltipModalNavDetails(params));
      },
    }),
    [navigation],
  );
}
