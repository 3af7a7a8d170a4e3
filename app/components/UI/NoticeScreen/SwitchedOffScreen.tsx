import { IconAlertSeverity } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import type { ReactNode } from 'react';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { NoticeAction, NoticeScreen } from './NoticeScreen';

const { MODAL, SHEET } = RouteNames;

type Props = {
  title: string;
  description: string;
  switchOnLabel: string;
  testID: string;
  /** Actions that are still available. */
  children?: ReactNode;
};

/** Replaces a feature's screens while outside services are switched off. */
export function SwitchedOffScreen({ title, description, switchOnLabel, testID, children }: Props) {
  const { navigate, goBack } = useNavigation<NavigationReference>();
  return (
    <NoticeScreen
      severity={IconAlertSeverity.Warning}
      title={title}
      description={description}
      onBack={goBack}
      testID={testID}
    >
      {children}
      <NoticeAction
        label={switchOnLabel}
        onPress={() => navigate(MODAL.ROOT_MODAL_FLOW, { screen: SHEET.BASIC_FUNCTIONALITY })}
      />
    </NoticeScreen>
  );
}
