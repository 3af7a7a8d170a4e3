import { CommonActions, useNavigation } from '@react-navigation/native';
import { type ReactNode, useMemo } from 'react';
import { RouteNames } from '~/navigation/routes';

export type TooltipModalParams = {
  title: string;
  tooltip: ReactNode;
  footerText?: string;
  buttonText?: string;
  onButtonPress?: () => void;
  /** Whether the button also closes the sheet. */
  dismissOnButtonPress?: boolean;
};

/** Opens the sheet that explains something, from any screen. */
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
        navigation.dispatch(
          CommonActions.navigate(RouteNames.MODAL.ROOT_MODAL_FLOW, { screen: RouteNames.SHEET.TOOLTIP_MODAL, params }),
        );
      },
    }),
    [navigation],
  );
}
